#include "src/view/eventsystem/eventPanel.h"

#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr struct {
    const char* name;
    Millis rest;  // between two beats
} buttons[] = {{"infobutton", 300ms}, {"additionalbutton", 500ms}};
}  // namespace

void EventPanel::init(const SuperTeaserVO& what) {
    teaser_ = what.teaser;
    config_ = teaser_["config"];
    event_ = eventManager->getEventBySlug(what.eventSlug);
    autoHide_ = what.autoHide;
    root()->visible = false;
    root()->swallowTouches();
    root()->onTap = [this] { hide(); };
    Callback<BulkRemoteImages&> ready = [this](BulkRemoteImages& pictures) { build(pictures); };
    if (!autoHide_) ready = awaited(ready);  // the player has tapped for it
    BulkRemoteImages::Options pictures{
        .images = {{"panel", teaserPicture(teaser_, "super_bg")}}, .onReady = ready, .onFailed = [this] {
            if (!autoHide_) uiManager->showBadConnectionLayer();
            leave();
        }};
    for (auto& [button, rest] : buttons)
        if (Value look = config_[button]) {
            auto& picture = pictures.images[button] = teaserPicture(teaser_, std::string("super_") + button);
            picture.width = look["width"].number(0), picture.height = look["height"].number(0);
        }
    root()->add<BulkRemoteImages>({}, pictures);
    listen(eventManager->updates, [this, slug = what.eventSlug] {
        if (!eventManager->isEventActive(slug)) hide();
    });
}

void EventPanel::build(BulkRemoteImages& pictures) {
    width_ = root()->insert(pictures["panel"])->width();
    addArt();
    for (auto& [button, rest] : buttons)
        if (config_[button]) addButton(pictures[button], config_[button], rest);
    if (Value look = config_["countdown"]) {
        auto end = root()->add<TeaserClock>({}, {.look = look, .end = event_["end"]});
        auto round = root()->add<TeaserClock>({}, {.look = config_["round_countdown"], .end = event_["countdown"]});
        listen(eventManager->updates, [=, slug = event_["slug"].text()] {
            Value event = eventManager->getEventBySlug(slug);
            end->start(event["end"]);
            round->start(event["countdown"]);
        });
    }
    addMore();
    root()->x = shownX() - width_;
    root()->y = layoutManager->getActualSize().height / 2;
    showTeaser();
}

void EventPanel::addButton(const Ref<Object>& picture, const Value& button, Millis rest) {
    root()->add<TouchGroupButton>({.x = button["x"].number(0), .y = button["y"].number(0)},
        {.display = picture, .onTap = [this, button] { act(button); }});
    if (button["animated"] == "pulse") beating_.emplace_back(picture, rest);
}

void EventPanel::beat(const Ref<Object>& picture, Millis rest) {
    picture->filter = {Filter::brightness, 0.3};
    picture->xScale = picture->yScale = 1.1;
    to(picture, {.filter = 0}, {.time = 700ms});
    to(picture, {.xScale = 1, .yScale = 1},
        {.time = 1500ms, .delay = rest, .easing = outBack, .onComplete = [=, this] { beat(picture, rest); }});
}

Callback<> EventPanel::target(const Value& button) const { return teaserAction(button); }

// What it opens hides the panels of the main bar, but most stay until the player is back.
void EventPanel::act(const Value& button) {
    acting_ = staysBehind_;
    cancel(closing_);
    target(button)();
    acting_ = false;
}

double EventPanel::shownX() const { return (width_ - layoutManager->getWidth()) / 2; }

void EventPanel::showTeaser() {
    if (!width_) return;
    cancel(closing_);
    isOpen_ = true;
    root()->visible = true;
    soundManager->playSFX(sound());
    to(root(), {.x = shownX()}, {.time = 500ms, .easing = outQuad, .onComplete = [this] {
                                     for (auto& [picture, rest] : beating_) beat(picture, rest);
                                     auto stay = Millis(config_["autoclosedelay"].whole(3000));
                                     if (autoHide_) closing_ = after(stay, [this] { hide(); });
                                 }});
}

void EventPanel::hide() {
    if (acting_) return;
    isOpen_ = false;
    if (!width_) return leave();
    cancel(closing_);
    to(root(), {.x = shownX() - width_}, {.time = 500ms, .easing = inQuad, .onComplete = [this] { leave(); }});
}

void EventPanel::leave() {
    root()->removeSelf();
    end();
}

namespace {
const ViewModule<EventPanel> module{"src.view.eventsystem.generic.superteaser"};
}
