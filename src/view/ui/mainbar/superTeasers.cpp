#include "src/view/ui/mainbar/superTeasers.h"

#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/eventsystem/teaserView.h"

SuperTeasers::~SuperTeasers() {
    remove(event_);
    remove(login_);
}

bool SuperTeasers::show(const std::string& slug, bool autoHide, bool viaEvents) {
    if (!viaEvents)
        return add(
            login_, makeView<SuperTeaser>("src.view.eventsystem." + slug + ".superteaser"), {.autoHide = autoHide});
    remove(event_);
    Value found = eventManager->getSuperTeaser(slug);
    if (!found || !uiManager->isInLobby()) return false;
    return add(event_, makeTeaserView<SuperTeaser>(found["teaser"], "superteaser"),
        {found["teaser"], found["eventId"].text(), autoHide});
}

bool SuperTeasers::add(Panel& place, const Panel& panel, const SuperTeaserVO& what) {
    if (!panel) return false;
    remove(place);
    if (!group_) {
        group_ = stage->root()->add<Group>({.x = layoutManager->getCenterX(), .y = layoutManager->getTop()});
        if (!uiManager->isInLobby()) group_->visible = false, group_->alpha = 0;
        if (uiManager->isAnyOverlayShown()) group_->toBack();  // it comes forward with the bottom bar
    }
    place = panel;
    current_ = panel;
    group_->insert(panel->root());
    panel->init(what);
    return true;
}

void SuperTeasers::remove(Panel& place) {
    if (auto panel = std::exchange(place, nullptr)) panel->close(panel);
}

void SuperTeasers::open() {
    if (auto panel = current_.lock()) panel->showTeaser();
}

void SuperTeasers::hide() {
    for (auto& panel : {event_, login_})
        if (panel) panel->hide();
}

std::shared_ptr<SuperTeaser> SuperTeasers::openOne() const {
    for (auto& panel : {event_, login_})
        if (panel && panel->isOpen()) return panel;
    return {};
}

bool SuperTeasers::leave() {
    auto panel = openOne();
    if (panel) panel->hide();
    return bool(panel);
}

// They are gone at once, and come back softly.
void SuperTeasers::setVisible(bool visible) {
    if (!group_ || group_->visible == visible) return;
    group_->visible = visible;
    if (!visible) hide();
    to(group_, {.alpha = visible ? 1 : 0}, {.time = 500ms, .easing = outCirc});
}

void SuperTeasers::takeNewTexts() {
    if (login_) show("login", false, false);
}

void SuperTeasers::deleteLogin() { remove(login_); }
