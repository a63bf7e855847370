#pragma once
#include "platform/service.h"

// Tells the support messenger who writes.
class IntercomManager {
public:
    void registerUser() const;
};
inline Service<IntercomManager> intercomManager;
