#pragma once
#include "platform/loop.h"
#include "platform/motion.h"

// Everything that a view, widget or service starts. When it ends, all of it ends, and late callbacks find nobody.
class Scope {
    LifeRef life_ = std::make_shared<Life>();
    std::vector<Callback<>> endings_;

public:
    Scope() = default;
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;
    ~Scope() { end(); }

    bool ended() const { return life_->over; }
    bool hasEndings() const { return !endings_.empty(); }
    void end() {
        if (std::exchange(life_->over, true)) return;
        auto endings = std::exchange(endings_, {});
        for (auto ending = endings.rbegin(); ending != endings.rend(); ++ending) (*ending)();
    }
    // A fresh start for what lives on after its end, such as a scene that is shown again.
    void begin() {
        end();
        life_ = std::make_shared<Life>();
    }
    void onEnd(Callback<> f) {  // what must happen however it ends
        if (ended())
            f();
        else
            endings_.push_back(std::move(f));
    }

    // For callbacks that others keep: does nothing any more once this scope has ended.
    template <class F>
    auto owned(F f) {
        return [life = life_, f = std::move(f)](auto&&... a) mutable {
            if (!life->over) f(std::forward<decltype(a)>(a)...);
        };
    }

    long after(Millis time, Callback<> f) { return ended() ? 0 : loop->after(time, std::move(f), life_); }
    long every(Millis time, Callback<> f, int times = 0) {
        return ended() ? 0 : loop->after(time, std::move(f), life_, time, times);
    }
    long eachFrame(Callback<double> f) { return ended() ? 0 : loop->eachFrame(std::move(f), life_); }

    // to(coin, {.x = 20, .alpha = 0}, {.time = 300ms, .easing = outQuad}): first where to, then how.
    long to(const Ref<Object>& object, const Target& goal, const Motion& how = {}) {
        return ended() ? 0 : motions->to(object, goal, how, life_);
    }
    // The object takes the given values at once and runs from them to those it had.
    long from(const Ref<Object>& object, const Target& start, const Motion& how = {}) {
        return ended() ? 0 : motions->from(object, start, how, life_);
    }
    // For what is no number of a display object: step gets the eased part, 0 to 1.
    long progress(const Motion& how, Callback<double> step) {
        return ended() ? 0 : motions->progress(how, std::move(step), life_);
    }

    void cancel(long& id) {
        long old = std::exchange(id, 0);
        if (!old) return;
        loop->cancel(old);
        motions->cancel(old);
    }

    template <class... A>
    void listen(Listeners<A...>& to, std::type_identity_t<Callback<A...>> f) {
        listen(to, "", std::move(f));
    }
    template <class... A>
    void listen(Listeners<A...>& to, const std::string& name, std::type_identity_t<Callback<A...>> f) {
        if (ended()) return;
        Callback<A...> own = owned(std::move(f));
        name.empty() ? to.add(own) : to.add(name, own);
        onEnd([&to, own] { to.remove(own); });
    }
};
