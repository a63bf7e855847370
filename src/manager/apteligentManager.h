#pragma once
#include <string>

#include "platform/service.h"
#include "platform/value.h"

// What a crash report tells of the player's last steps. Never an address's query, a password or a token.
class ApteligentManager {
public:
    // Each gives false when the crash reporter has failed. Without the text or number that it needs it sends nothing.
    bool logBreadcrump(const std::string& text) const;
    bool logBreadcrumpTable(const Value& table) const;  // too much for a report, so nothing is sent
    bool logUserId(const std::string& id) const;
    bool processlogUserId(const std::string& id) const;
    bool loginComplete(const std::string& userId) const;

    bool startUserFlow(const std::string& name) const;
    bool startUserFlowWidthValue(const std::string& name, const Value& number) const;
    bool setValueForUserFlow(const std::string& name, const Value& number) const;
    bool endUserFlow(const std::string& name) const;
    bool cancelUserFlow(const std::string& name) const;
};
inline Service<ApteligentManager> apteligentManager;
