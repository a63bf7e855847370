#include "src/view/eventsystem/superTeaser.h"

#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/soundManager.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Slides in from the left edge, tells about an event and goes again.
class EventPanel : public SuperTeaser {
    Value config_, event_;
    bool autoHide_ = true, acting_ = false;
    double width_ = 0;  // known when its pictures are there
    long closing_ = 0;

    void init(const SuperTeaserVO& what) override {
        config_ = what.teaser["config"];
        event_ = eventManager->getEventBySlug(what.eventSlug);
        autoHide_ = what.autoHide;
        root()->visible = false;
        root()->swallowTouches();
        root()->onTap = [this] { hide(); };
        BulkRemoteImages::Options pictures{.images = {{"panel", teaserPicture(what.teaser, "super_bg")}},
                                           .onReady = [this](BulkRemoteImages& ready) { build(ready); }};
        if (config_["infobutton"]) pictures.images["button"] = teaserPicture(what.teaser, "super_infobutton");
        root()->add<BulkRemoteImages>({}, pictures);
    }

    void build(BulkRemoteImages& pictures) {
        width_ = root()->insert(pictures["panel"])->width();
        if (config_["infobutton"]) addButton(pictures["button"], config_["infobutton"]);
        if (Value look = config_["countdown"]) {
            root()->add<TeaserClock>({}, {.look = look, .end = event_["end"]});
            root()->add<TeaserClock>({}, {.look = config_["round_countdown"], .end = event_["countdown"]});
        }
        root()->x = shownX() - width_;
        root()->y = layoutManager->getActualSize().height / 2;
        showTeaser();
    }

    void addButton(const Ref<Object>& picture, const Value& button) {
        root()->add<TouchGroupButton>({.x = button["x"].number(0), .y = button["y"].number(0)},
                                      {.display = picture, .onTap = [this, button] { act(button); }});
        if (button["animated"] == "pulse") beat(picture);
    }

    void beat(const Ref<Object>& picture) {
        picture->filter = {Filter::brightness, 0.3};
        picture->xScale = picture->yScale = 1.1;
        to(picture, {.filter = 0}, {.time = 700ms});
        to(picture, {.xScale = 1, .yScale = 1},
           {.time = 1500ms, .delay = 300ms, .easing = outBack, .onComplete = [=, this] { beat(picture); }});
    }

    // What it opens hides the panels of the main bar, but this one stays until the player is back.
    void act(const Value& button) {
        acting_ = true;
        cancel(closing_);
        teaserAction(button)();
        acting_ = false;
    }

    double shownX() const { return (width_ - layoutManager->getWidth()) / 2; }

    void showTeaser() override {
        if (!width_) return;
        cancel(closing_);
        root()->visible = true;
        soundManager->playSFX("alert");
        to(root(), {.x = shownX()}, {.time = 500ms, .easing = outQuad, .onComplete = [this] {
                                         auto stay = Millis(config_["autoclosedelay"].whole(3000));
                                         if (autoHide_) closing_ = after(stay, [this] { hide(); });
                                     }});
    }

    void hide() override {
        if (acting_) return;
        if (!width_) return leave();
        cancel(closing_);
        to(root(), {.x = shownX() - width_}, {.time = 500ms, .easing = inQuad, .onComplete = [this] { leave(); }});
    }

    void leave() {
        root()->removeSelf();
        end();
    }
};
const ViewModule<EventPanel> module{"src.view.eventsystem.generic.superteaser"};
}  // namespace
