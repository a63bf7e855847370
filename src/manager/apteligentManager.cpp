#include "src/manager/apteligentManager.h"

#include "platform/plugins.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

bool ApteligentManager::logBreadcrump(const std::string& text) const {
    return !crashReporter || guarded("APTELLIGENT ERROR LOG BREADCRUMP", [&] { crashReporter->logBreadcrump(text); });
}

bool ApteligentManager::loginComplete() const {
    if (!crashReporter || dataManager->userId.empty()) return true;
    bool isKnown = guarded("APTELLIGENT ERROR LOG USER ID", [] { crashReporter->logUserId(dataManager->userId); });
    return logBreadcrump("Login Complete!") && isKnown;
}

bool ApteligentManager::startUserFlow(const std::string& name) const {
    return !crashReporter ||
           guarded("APTELLIGENT ERROR LOG START USER FLOW", [&] { crashReporter->beginUserflow(name); });
}

bool ApteligentManager::endUserFlow(const std::string& name) const {
    return !crashReporter || guarded("APTELLIGENT ERROR LOG END FLOW", [&] { crashReporter->endUserFlow(name); });
}
