#pragma once
#include <cassert>
#include <memory>

// One object for the whole run, reached through a global of its name. Bound in a fixed order, released in reverse;
// tests bind a fresh set for every case.
template <class T>
class Service {
    std::unique_ptr<T> service_;

public:
    T& bind(std::unique_ptr<T> service) {
        service_ = std::move(service);
        return *service_;
    }
    void release() { service_.reset(); }
    explicit operator bool() const { return bool(service_); }
    T* operator->() const {
        assert(service_);
        return service_.get();
    }
    T& operator*() const { return *operator->(); }
};
