#pragma once
#include <memory>
#include <type_traits>
#include <utility>

// What an opener hands over: a struct of src/data/vo/, a Value as the service sent it, or nothing.
class Params {
    struct Held {
        virtual ~Held() = default;
        virtual bool equals(const Held& other) const = 0;
    };
    template <class T>
    struct Holder : Held {
        T value;
        explicit Holder(T v) : value(std::move(v)) {}
        bool equals(const Held& other) const override {
            auto* same = dynamic_cast<const Holder*>(&other);
            if constexpr (requires { value == value; })
                return same && same->value == value;
            else
                return same == this;
        }
    };
    std::shared_ptr<const Held> held_;

public:
    Params() = default;
    template <class T>
    requires(!std::is_same_v<std::decay_t<T>, Params>) Params(T value)
        : held_(std::make_shared<Holder<T>>(std::move(value))) {}
    template <class T>
    const T& as() const {
        static const T none{};
        auto* holder = dynamic_cast<const Holder<T>*>(held_.get());
        return holder ? holder->value : none;
    }
    explicit operator bool() const { return bool(held_); }
    bool operator==(const Params& other) const {
        return held_ == other.held_ || (held_ && other.held_ && held_->equals(*other.held_));
    }
};
