#pragma once
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"

// A piece of the main bar. It stands for the whole run, reads what it shows from the services, and moves by itself only
// while the bar can be seen and nothing lies over it.
class BarComponent : public Widget {
public:
    using Widget::Widget;
    Callback<> onResize;  // it has come, gone or changed its width: the bar lays itself out again

    void resumeAnimations() {
        if (!std::exchange(running_, true)) start();
    }
    void stopAnimations() {
        if (std::exchange(running_, false)) stop();
    }
    bool isRunning() const { return running_; }

    // What moves slowly does so in few steps: an icon at rest must not keep the whole screen busy.
    virtual void drift(double /*seconds*/) {}

protected:
    Ref<Image> picture(const std::string& name, const Place& where = {}) {
        auto image = insert(assetManager->getImageRect(name));
        static_cast<Place&>(*image) = where;
        return image;
    }
    // Two bars may stand at a time, and each of them hears the news.
    using Scope::listen;
    template <class... A>
    void listen(Listeners<A...>& to, const std::string& name, std::type_identity_t<Callback<A...>> f) {
        Scope::listen(to, name + " " + std::to_string(id_), std::move(f));
    }
    virtual void start() {}  // what goes on by itself
    virtual void stop() {}   // everything that moves

private:
    const long id_ = loop->newId();
    bool running_ = false;
};

// What a bar lies on, from edge to edge of a long phone too.
inline Ref<Image> barGround() {
    auto ground = assetManager->getImageRect("topbar4/topbar_bg");
    ground->anchorY = 0;
    ground->resize(std::max(ground->width(), layoutManager->getWidth()), ground->height());
    return ground;
}
