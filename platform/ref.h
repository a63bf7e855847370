#pragma once
#include <memory>
#include <type_traits>

// A handle that stays safe: false once its object has left the display or was never set, and writing through it then
// changes nothing that anybody sees. The object's memory lives as long as a handle does.
template <class T>
class Ref {
    mutable std::shared_ptr<T> object_;

public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(std::shared_ptr<T> o) : object_(std::move(o)) {}
    template <class U>
    requires std::is_base_of_v<T, U> Ref(const Ref<U>& o) : object_(o.shared()) {}
    explicit operator bool() const { return object_ && !object_->gone(); }
    T* operator->() const {
        if (!object_) {
            object_ = std::make_shared<T>();
            object_->removeSelf();
        }
        return object_.get();
    }
    T& operator*() const { return *operator->(); }
    const std::shared_ptr<T>& shared() const { return object_; }
    bool operator==(const Ref& o) const { return object_ == o.object_; }
};
