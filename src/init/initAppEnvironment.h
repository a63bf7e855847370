#pragma once
#include <functional>
#include <vector>

#include "platform/scope.h"

// All services of the app, bound in a fixed order and released in reverse. While it is made, a service may use only
// those above it.
class AppEnvironment : Scope {
public:
    AppEnvironment();
    ~AppEnvironment();

private:
    template <class T>
    void add(Service<T>& service, std::unique_ptr<T> made = std::make_unique<T>()) {
        service.bind(std::move(made));
        releases_.push_back([&service] { service.release(); });
    }
    void plugIn();

    std::vector<std::function<void()>> releases_;
};
inline Service<AppEnvironment> appEnvironment;
