#pragma once
#include <string>

#include "platform/service.h"

// What a crash report tells of the player's last steps. Never an address's query, a password or a token.
class ApteligentManager {
public:
    // Each gives false when the crash reporter has failed.
    bool logBreadcrump(const std::string& text) const;
    bool loginComplete() const;
    bool startUserFlow(const std::string& name) const;
    bool endUserFlow(const std::string& name) const;
};
inline Service<ApteligentManager> apteligentManager;
