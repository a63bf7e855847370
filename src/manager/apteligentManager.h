#pragma once
#include <string>

#include "platform/service.h"

// What a crash report tells of the player's last steps. Never an address's query, a password or a token.
class ApteligentManager {
public:
    void logBreadcrump(const std::string& text) const;
    void loginComplete() const;
    void startUserFlow(const std::string& name) const;
    void endUserFlow(const std::string& name) const;
};
inline Service<ApteligentManager> apteligentManager;
