#include "src/view/ui/mainbar/components/shopComponent.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Without this its pictures would still come, to nobody.
void close(std::shared_ptr<TopTeaser>& teaser) {
    if (auto old = std::exchange(teaser, nullptr)) old->close(old);
}
}  // namespace

ShopComponent::ShopComponent(const Options&) {
    wide_ = picture("topbar4/topbar_middle", {.anchorY = 0, .visible = false});
    narrow_ = picture("topbar4/topbar_middle_single", {.anchorY = 0});
    button_ = add<Group>({.y = 20});
    buildButton();
    listen(eventManager->updates, "shopMainBarComponent", [this] {
        if (next_) event_ = "";  // on a bad line its pictures may have been given up: they are asked for again
        update();
    });
    listen(eventManager->rotations, "shopMainBarRotateComponent", [this] { update(); });
    listen(connectionManager->updates, "shopMainBarComponent", [this](const ChangeEventVO&) { update(); });
    listen(localizationManager->languageChange, [this] {
        buildButton();
        showBadge();  // its percent stand where the language has them
    });
    onEnd([this] { removeTeaser(); });
    update();
}

// The picture carries the word for buy.
void ShopComponent::buildButton() {
    if (otherButton_) return;
    button_->clear();
    auto face = assetManager->getImageRectFailSave("topbar4/buy_" + localizationManager->getLocaleShort());
    button_->add<TouchGroupButton>({}, {.display = face ? face : assetManager->getImageRect("topbar4/buy_en"),
                                           .onTap = [] { uiManager->openShop(); }});
}

void ShopComponent::replaceButton(const Ref<Object>& other) {
    button_->clear();
    otherButton_ = other;
    other ? void(button_->insert(other)) : buildButton();
}

void ShopComponent::update() {
    Value entry = eventManager->getTopBarTeaser();
    if (!entry)
        removeTeaser();
    else if (entry["slug"].text() != event_ || termsOf(entry) != terms_)
        load(entry);
    layOut();
}

// The middle is wide while a teaser stands there.
void ShopComponent::layOut() {
    bool isResized = std::exchange(isDual_, bool(teaser_)) != isDual_;
    wide_->visible = isDual_;
    narrow_->visible = !isDual_;
    button_->x = isDual_ ? -35 : 0;
    double multiplier = dataManager->isFeatureEnabled("200PercentShop") ? dataManager->getPaymentMulti() : 1;
    if (std::exchange(multiplier_, multiplier) != multiplier || isResized) showBadge();
    if (isResized) onResize();
}

// ---- the teaser beside the button

// What a teaser counts to or promises: a new round of the same event needs a new one.
std::string ShopComponent::termsOf(const Value& entry) {
    Value event = eventManager->getEventBySlug(entry["slug"].text());
    std::string terms = localizationManager->getLocaleShort();
    for (auto* term : {"countdown", "end", "multiplier"}) terms += " " + event[term].text();
    return terms;
}

void ShopComponent::load(const Value& entry) {
    event_ = entry["slug"].text();
    terms_ = termsOf(entry);
    turnLater();
    Value teaser = entry["actions"];
    close(next_);
    next_ = makeTeaserView<TopTeaser>(teaser, "topteaser");
    if (!next_) return;
    next_->init({teaser, event_, owned([this, event = event_, end = teaser["countdown"].text()] {
                     if (event == event_ && next_) showTeaser(std::exchange(next_, nullptr), end);
                 })});
}

void ShopComponent::showTeaser(const std::shared_ptr<TopTeaser>& teaser, const std::string& end) {
    close(teaser_);
    teaser_ = teaser;
    auto view = insert(teaser->root());
    view->x = 37.5;
    view->y = 21;
    end_ = end.empty() ? std::nullopt : datetotime(end);
    timeLeft_ = {};
    if (end_) timeLeft_ = view->add<Text>({.x = -10, .y = 9}, {.font = boldFont, .size = 13, .shadow = 0.5});
    badge_->toFront();
    layOut();
    countDown();
    turnLater();
}

void ShopComponent::removeTeaser() {
    cancel(turning_);
    countdown_.stop();
    event_ = "";
    close(next_);
    close(teaser_);
}

void ShopComponent::countDown() {
    countdown_.stop();
    if (timeLeft_ && isRunning())
        countdown_.start(
            *end_, [this](double left) { timeLeft_->text = left > 0 ? timeToClock(left, true) : "00:00"; });
}

// Whether or not the present one has become ready: its picture may never come. What a finger is on stays until its tap
// has been answered.
void ShopComponent::turnLater(Millis time) {
    cancel(turning_);
    if (event_.empty() || !isRunning()) return;
    turning_ = after(time, [this] {
        if (stage->isTouched()) return turnLater(200ms);
        turnLater();
        eventManager->rotateTopBarTeaser();
    });
}

void ShopComponent::start() {
    countDown();
    turnLater();
}

void ShopComponent::stop() {
    countdown_.stop();
    cancel(turning_);
}

// ---- more chips for the money

void ShopComponent::showBadge() {
    badge_->removeSelf();
    if (multiplier_ <= 1) return;
    double size = isDual_ ? 0.45 : 0.65;  // between the amount and the word, and over neither
    badge_ = add<Group>({.x = isDual_ ? -57.5 : -42.0, .y = isDual_ ? 0.7 : 0.0, .xScale = size, .yScale = size});
    if (isDual_) badge_->rotation = 20;
    badge_->onTap = clicking([] { uiManager->openShop(); });  // it lies on the button
    assetManager->getImageRectAdd(badge_, "topbar4/topbar_badge", {.anchorY = 0});
    badge_->add<Text>({.x = -5.5, .y = 27, .rotation = -30},
        {.text = "+" + percentText((multiplier_ - 1) * 100), .font = boldFont, .size = 12, .shadow = 0.7});
}
