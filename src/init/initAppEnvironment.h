#pragma once
#include "platform/scope.h"
#include "platform/serviceStack.h"

// All services of the app, bound in a fixed order and released in reverse. While it is made, a service may use only
// those above it.
class AppEnvironment : ServiceStack, Scope {
public:
    AppEnvironment();
    ~AppEnvironment();

private:
    void plugIn();
};
inline Service<AppEnvironment> appEnvironment;
