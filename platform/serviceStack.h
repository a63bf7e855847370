#pragma once
#include <functional>
#include <vector>

#include "platform/service.h"

// Services that live together: bound one after another, released in reverse.
class ServiceStack {
    std::vector<std::function<void()>> releases_;

public:
    ServiceStack() = default;
    ServiceStack(const ServiceStack&) = delete;
    ServiceStack& operator=(const ServiceStack&) = delete;
    ~ServiceStack() {
        while (!releases_.empty()) {
            releases_.back()();
            releases_.pop_back();
        }
    }
    template <class T, class Made = T>
    Made& add(Service<T>& service, std::unique_ptr<Made> made = std::make_unique<Made>()) {
        releases_.push_back([&service] { service.release(); });
        return static_cast<Made&>(service.bind(std::move(made)));
    }
};
