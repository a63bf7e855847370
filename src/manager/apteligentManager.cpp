#include "src/manager/apteligentManager.h"

#include "platform/plugins.h"
#include "src/manager/dataManager.h"

void ApteligentManager::logBreadcrump(const std::string& text) const {
    if (crashReporter) crashReporter->logBreadcrump(text);
}

void ApteligentManager::loginComplete() const {
    if (!crashReporter || dataManager->userId.empty()) return;
    crashReporter->logUserId(dataManager->userId);
    logBreadcrump("Login Complete!");
}

void ApteligentManager::startUserFlow(const std::string& name) const {
    if (crashReporter) crashReporter->beginUserflow(name);
}

void ApteligentManager::endUserFlow(const std::string& name) const {
    if (crashReporter) crashReporter->endUserFlow(name);
}
