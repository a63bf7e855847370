#pragma once
#include <functional>
#include <memory>

#include "platform/geometry.h"
#include "platform/loop.h"
#include "platform/ref.h"

class Object;

struct Touch {
    enum Phase { began, moved, ended, cancelled };
    Phase phase = began;
    int id = 0;
    double x = 0, y = 0, xStart = 0, yStart = 0;  // content units
    Millis time = 0ms;
    Ref<Object> target = {};
};

// Answers whether a touch is handled; one that answers nothing handles it.
class TouchListener {
    std::shared_ptr<std::function<bool(const Touch&)>> function_;

public:
    TouchListener() = default;
    TouchListener(std::nullptr_t) {}
    template <class F>
    requires(std::is_invocable_v<F&, const Touch&> && !std::is_same_v<std::decay_t<F>, TouchListener>)
        TouchListener(F f) {
        if constexpr (std::is_same_v<std::invoke_result_t<F&, const Touch&>, bool>)
            function_ = std::make_shared<std::function<bool(const Touch&)>>(std::move(f));
        else
            function_ = std::make_shared<std::function<bool(const Touch&)>>(
                [f = std::move(f)](const Touch& touch) mutable { return f(touch), true; });
    }
    explicit operator bool() const { return bool(function_); }
    bool operator()(const Touch& touch) const {
        auto keep = function_;
        return keep && (*keep)(touch);
    }
};
