#pragma once
#include <map>
#include <string>

#include "platform/stage.h"
#include "src/manager/params.h"

// A screen, overlay or layer, known to the rest of the app by its name only. It builds its objects in its root and need
// not clean up: when it ends, all that it started ends and its objects go.
class View : protected Scope {
public:
    virtual ~View() = default;
    const Ref<Group>& root() const { return root_; }
    virtual void toFront() { root_->toFront(); }
    // Its scope and its objects end at once, the C++ object when the running callback has returned.
    void close(const std::shared_ptr<View>& self);

protected:
    // Nobody can touch anything until the answer is there and uiManager->hideWaitBlocker() is called, or this view
    // ends.
    void showWaitBlocker(Millis atMost = 30s);
    // For an answer that the player waits for: the same until it is there. It goes with this view.
    template <class F>
    auto awaited(F f, Millis atMost = 30s) {
        showWaitBlocker(atMost);
        return owned([f = std::move(f)](auto&&... a) mutable {
            hideWaitBlocker();
            f(std::forward<decltype(a)>(a)...);
        });
    }

    Ref<Group> root_ = std::make_shared<Group>();

private:
    static void hideWaitBlocker();
};

// One object for one showing.
class Overlay : public View {
public:
    virtual void init(const Params& params) = 0;
};

// Something over everything that is no overlay: a message, a reward. Several may be open, and what waits in the queue
// of overlays waits for all of them. uiManager->showLayer opens one by its name.
class Layer : public View {
public:
    virtual void init(const Params& params) = 0;
    void close(Millis fade = 0ms);  // once is enough; no longer counted while it fades
    virtual void onBackKey() {}     // what its close button does, if it has one
};

// Kept while the scene manager keeps it, but what it started ends each time it hides.
class Scene : public View {
public:
    virtual void create() {}             // once
    virtual void show(const Params&) {}  // before it appears
    virtual void shown() {}              // the effect is over
    virtual void willHide() {}           // before the next scene appears
    virtual void hidden() {}             // the effect is over; its scope ends right after

private:
    friend class Scenes;
    void renew();
};

// What a lower floor may ask of the screen that is open, if that screen can do it:
//     if (auto* splash = uiManager->overlay<ShowsProgress>()) splash->updateProgressBar(part);
struct Role {
    virtual ~Role() = default;
};

struct ViewEntry {
    std::function<std::shared_ptr<View>()> make;
    std::function<void(Callback<> ready)> preload;  // asked before there is a view
};
std::map<std::string, ViewEntry>& views();

// A view's file ends with: const ViewModule<ShopLayer> module{"src.view.shop.layer"};
// A static `preload(Callback<> ready)` of the class is called first by openers that wait for its pictures.
template <class V>
struct ViewModule {
    explicit ViewModule(const std::string& name) {
        views()[name] = {[] { return std::make_shared<V>(); },
            [](Callback<> ready) {
                if constexpr (requires { V::preload(ready); })
                    V::preload(ready);
                else
                    ready();
            }};
    }
};

// A new view of that name, or none when there is none or it is of another kind.
template <class V>
std::shared_ptr<V> makeView(const std::string& name) {
    auto found = views().find(name);
    return found == views().end() ? nullptr : std::dynamic_pointer_cast<V>(found->second.make());
}
