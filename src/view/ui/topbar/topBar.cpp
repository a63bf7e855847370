#include "src/view/ui/topbar/topBar.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/view/ui/magicBonus.h"
#include "src/view/ui/mainbar/components/fortuneWheelIcon.h"
#include "src/view/ui/mainbar/components/journeyIcon.h"
#include "src/view/ui/mainbar/components/profilIcon.h"
#include "src/view/ui/mainbar/components/walletComponent.h"
#include "src/view/ui/topbar/albumCounter.h"
#include "src/view/ui/topbar/barSparkles.h"
#include "src/view/ui/topbar/offerButton.h"
#include "src/view/ui/topbar/profileBadges.h"

template <class T>
Ref<T> TopBar::place(const typename T::Options& what) {
    Ref<T> component = std::make_shared<T>(what);
    component->onResize = owned([this] { layOut(); });
    all_.push_back(component);
    return insert(component);
}

TopBar::TopBar(const Options&) {
    swallowTouches();
    background_ = insert(barGround());
    wallet_ = place<WalletComponent>({.plain = true});
    shop_ = place<ShopComponent>();
    album_ = place<AlbumCounter>();
    journey_ = place<JourneyIcon>({.plain = true});
    wheel_ = place<FortuneWheelIcon>({.plain = true});
    profile_ = place<ProfilIcon>();
    profile_->add<ProfileBadges>();
    back_ = place<BackButtonComponent>({.hasLabel = false});
    if (dataManager->magicBonusBottomBarEnabled())
        awaitMagicBonus();
    else
        coin_ = add<MagicCoin>();
    listen(connectionManager->updates, [this](const ChangeEventVO& change) {
        if (change.isSpinUpdate) spinUpdate();
    });
    layOut();
}

// ---- where everything stands

void TopBar::layOut() {
    if (!back_) return;
    double width = layoutManager->getWidth(), half = width / 2;
    auto put = [](const Ref<Object>& object, double at, double y = 20) { object->x = at, object->y = y; };
    put(wallet_, -150);
    put(profile_, 0.14 * width - half, 19);
    put(back_, 10 - half, 18);
    put(coin_, half - 28);
    std::vector<Ref<BarComponent>> shown;
    for (auto& icon : {album_, journey_, wheel_})
        if (icon->visible) shown.push_back(icon);
    bool isDual = shop_->isDual();
    if (!coin_ || shown.size() > 2) return spread(shown, isDual ? 100 : 90, half - (coin_ ? 75 : 30));
    for (auto& icon : {album_, journey_}) put(icon, (isDual ? 0.71 : 0.68) * width - half);
    put(wheel_, (isDual ? 0.85 : 0.83) * width - half);
}

void TopBar::spread(const std::vector<Ref<BarComponent>>& icons, double begin, double end) {
    double room = end - begin;
    bool isWide = room > 150;
    const std::vector<double> shares[] = {
        {}, {0.9}, {isWide ? 0.2 : 0.1, isWide ? 0.8 : 0.9}, {isWide ? 0.05 : 0, 0.45, isWide ? 0.95 : 1}};
    for (size_t i = 0; i < icons.size(); ++i) {
        icons[i]->x = begin + room * shares[icons.size()][i];
        icons[i]->y = 20;
    }
}

void TopBar::show() {
    x = layoutManager->getCenterX();
    y = layoutManager->getTop() - 200;
    for (auto& component : all_) component->resumeAnimations();
    to(self(), {.alpha = 1}, {.time = 100ms});
    to(self(), {.y = layoutManager->getTop()}, {.time = 500ms});
}

void TopBar::hide(bool instant) {
    for (auto& component : all_) component->stopAnimations();
    to(self(), {.alpha = 0}, {.time = instant ? 0ms : 1500ms});
}

void TopBar::moveOut(bool out) {
    to(self(), {.y = layoutManager->getTop() - (out ? background_->height() : 0)}, {.time = 500ms});
}

void TopBar::toFront() {
    Widget::toFront();
    layOut();
}

// ---- an offer in place of the buy button

void TopBar::showOfferShopButton() {
    Value offer = dataManager->getTimeOffer();
    if (!OfferButton::lasts(offer)) return;
    shop_->replaceButton(Ref<OfferButton>(std::make_shared<OfferButton>(
        OfferButton::Options{.offer = offer, .onEnd = owned([this] { hideOfferShopButton(); })})));
}

// ---- what a round brings

void TopBar::spinUpdate() {
    if (!barIsFree() || !back_->isRunning()) return;
    sparkle("topbar4/sparkle3", {profile_->x - 19, profile_->y + 13}, 38, winManager->knownProgress().value_or(0));
    sparkle("topbar4/sparkle3", {wheel_->x - 26, wheel_->y + 10}, 52, dataManager->getFortuneWheelCharge() / 100);
    if (journey_->visible && journeyManager->getCurrentProgress())
        sparkle("topbar4/sparkle4", {journey_->x - 26, journey_->y + 10}, 52, journeyManager->getCurrentStarProgress());
}

// Along the filled part of a bar.
void TopBar::sparkle(const std::string& picture, Point from, double width, double part) {
    double half = std::clamp(part, 0.0, 1.0) * width / 2;
    if (half > 0) add<BarSparkles>({.x = from.x + half, .y = from.y}, {.picture = picture, .radius = half});
}

// ---- the magic bonus, when the bottom bar has it

void TopBar::awaitMagicBonus() {
    auto wait = [this] {
        bonus_.start(dataManager->magicWheelBonus["nextBookIn"].number(0), [this](double left) {
            if (left <= 0) tellMagicBonus();
        });
    };
    listen(connectionManager->updates, [wait](const ChangeEventVO&) { wait(); });
    wait();
}

void TopBar::tellMagicBonus() {
    if (!uiManager->isGameWebViewOnTop() || loop->now() < nextBanner_) return;
    if (showMagicBonusBanner()) nextBanner_ = loop->now() + 300s;
}
