#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

// A function that may be missing: calling none does nothing. Copies share it, so it keeps its state, and one that
// removes itself while it runs stays whole until it returns.
template <class... A>
class Callback {
    std::shared_ptr<std::function<void(A...)>> function_;

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
    requires(std::is_invocable_v<F&, A...> && !std::is_same_v<std::decay_t<F>, Callback>) Callback(F f)
        : function_(std::make_shared<std::function<void(A...)>>(std::move(f))) {}
    explicit operator bool() const { return bool(function_); }
    bool operator==(const Callback&) const = default;  // the same function, not an equal one
    void operator()(A... a) const {
        if (auto keep = function_) (*keep)(std::forward<A>(a)...);
    }
};

// Named listeners; one may add, replace or remove any, itself too, while they are called.
template <class... A>
class Listeners {
    std::map<std::string, Callback<A...>> byName_;

public:
    void add(const std::string& name, std::type_identity_t<Callback<A...>> f) { byName_[name] = std::move(f); }
    void remove(const std::string& name) { byName_.erase(name); }
    void remove(const std::string& name, const Callback<A...>& own) {  // leaves a successor of the same name alone
        if (auto it = byName_.find(name); it != byName_.end() && it->second == own) byName_.erase(it);
    }
    bool has(const std::string& name) const { return byName_.contains(name); }
    size_t size() const { return byName_.size(); }
    void clear() { byName_.clear(); }
    void operator()(A... a) const {
        auto now = byName_;
        for (auto& [name, f] : now)
            if (auto it = byName_.find(name); it != byName_.end() && it->second == f) f(a...);
    }
};
