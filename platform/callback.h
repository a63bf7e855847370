#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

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

// Called in the order in which they came; one may add or remove any, itself too, while they are called. A name is for
// those of which only one may listen: the next one of that name takes its place.
template <class... A>
class Listeners {
    using Listener = Callback<A...>;
    std::vector<std::pair<std::string, Listener>> all_;

    bool has(const Listener& f) const {
        return std::any_of(all_.begin(), all_.end(), [&](auto& one) { return one.second == f; });
    }

public:
    void add(std::type_identity_t<Listener> f) { all_.emplace_back("", std::move(f)); }
    void add(const std::string& name, std::type_identity_t<Listener> f) {
        remove(name);
        all_.emplace_back(name, std::move(f));
    }
    void remove(const std::string& name) {
        std::erase_if(all_, [&](auto& one) { return one.first == name; });
    }
    void remove(const Listener& f) {
        std::erase_if(all_, [&](auto& one) { return one.second == f; });
    }
    size_t size() const { return all_.size(); }
    void clear() { all_.clear(); }
    void operator()(A... a) const {
        auto now = all_;
        for (auto& [name, f] : now)
            if (has(f)) f(a...);
    }
};
