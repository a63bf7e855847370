#include "src/manager/apteligentManager.h"

#include "platform/plugins.h"
#include "src/utils/log.h"

namespace {
bool send(const char* failure, void (CrashReporter::*call)(const std::string&), const std::string& text) {
    return !crashReporter || text.empty() || guarded(failure, [&] { ((*crashReporter).*call)(text); });
}
}  // namespace

bool ApteligentManager::logBreadcrump(const std::string& text) const {
    return send("APTELLIGENT ERROR LOG BREADCRUMP", &CrashReporter::logBreadcrump, text);
}

bool ApteligentManager::logBreadcrumpTable(const Value&) const { return true; }

bool ApteligentManager::logUserId(const std::string& id) const {
    return send("APTELLIGENT ERROR LOG USER ID", &CrashReporter::logUserId, id);
}

bool ApteligentManager::processlogUserId(const std::string& id) const {
    return send("APTELLIGENT ERROR LOG USER-ID", &CrashReporter::logUserId, id);
}

bool ApteligentManager::loginComplete(const std::string& userId) const {
    if (userId.empty()) return true;
    bool isKnown = logUserId(userId);
    return logBreadcrump("Login Complete!") && isKnown;
}

bool ApteligentManager::startUserFlow(const std::string& name) const {
    return send("APTELLIGENT ERROR LOG START USER FLOW", &CrashReporter::beginUserflow, name);
}

bool ApteligentManager::startUserFlowWidthValue(const std::string& name, const Value& number) const {
    return !number.isNumber() ||
           send("APTELLIGENT ERROR LOG START FLOW WIDTH VALUE", &CrashReporter::beginUserflowWidthValue, name);
}

bool ApteligentManager::setValueForUserFlow(const std::string& name, const Value& number) const {
    return !crashReporter || !number.isNumber() || guarded("APTELLIGENT ERROR LOG SET VALUE FOR USERFLOW", [&] {
        crashReporter->valueForUserflow(name, *number.number());
    });
}

bool ApteligentManager::endUserFlow(const std::string& name) const {
    return send("APTELLIGENT ERROR LOG END FLOW", &CrashReporter::endUserFlow, name);
}

bool ApteligentManager::cancelUserFlow(const std::string& name) const {
    return send("APTELLIGENT ERROR LOG CANCEL FLOW", &CrashReporter::cancelUserFlow, name);
}
