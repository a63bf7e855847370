#include "src/view/ui/mainbar/mainBar.h"

#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/ui/lend.h"
#include "src/view/ui/mainbar/components/dailyChallengesIcon.h"
#include "src/view/ui/mainbar/components/fortuneWheelIcon.h"
#include "src/view/ui/mainbar/components/journeyIcon.h"

namespace {
constexpr Point walletHome{-150, 20};
}

void CasinoMainBar::init() {
    if (!bar_) build();
    layOut();
}

template <class T>
Ref<T> CasinoMainBar::place(const typename T::Options& what) {
    Ref<T> component = std::make_shared<T>(what);
    body_->insert(component);
    component->onResize = owned([this] { layOut(); });
    all_.push_back(component);
    return component;
}

// What comes later lies over what came before.
void CasinoMainBar::build() {
    bar_ = stage->root()->add<Group>();
    body_ = bar_->add<Group>();
    body_->swallowTouches();
    background_ = body_->insert(barGround());
    wallet_ = place<WalletComponent>();
    shop_ = place<ShopComponent>();
    if (dataManager->isJourneyEnabled()) icons_.push_back(place<JourneyIcon>());
    icons_.push_back(place<FortuneWheelIcon>());
    icons_.push_back(place<DailyChallengesIcon>());
    profile_ = place<ProfilIcon>();
    back_ = place<BackButtonComponent>();
    rain_ = place<ChipRainEffect>({.width = background_->width(),
        .height = background_->height(),
        .ground = background_,
        .onBegin = [this] { wallet_->enableAnimation(false); },
        .onEnd = [this] { wallet_->enableAnimation(true); }});
    bar_->insert(rain_);  // what lies below the chips is felt through them
    bringWalletHome();
    listen(localizationManager->languageChange, [this] { superTeasers_.takeNewTexts(); });
}

void CasinoMainBar::layOut() {
    if (!rain_) return;
    auto put = [](const Ref<Object>& object, double x, double y) { object->x = x, object->y = y; };
    double half = layoutManager->getWidth() / 2;
    put(bar_, layoutManager->getCenterX(), layoutManager->getTop());
    put(profile_, 64 - half, 19);
    put(back_, 10 - half, 18);

    std::vector<Ref<BarComponent>> shown;
    for (auto& icon : icons_)
        if (icon->visible) shown.push_back(icon);
    double begin = shop_->isDual() ? 100 : 80, room = half - 20 - begin;
    bool isWide = room > 150;
    const std::vector<double> shares[] = {
        {}, {0.8}, {isWide ? 0.2 : 0.15, isWide ? 0.8 : 0.85}, {0.05, isWide ? 0.55 : 0.58, isWide ? 0.95 : 1}};
    for (size_t i = 0; i < shown.size(); ++i) put(shown[i], begin + room * shares[shown.size()][i], 20);
}

void CasinoMainBar::toFront() {
    bar_->toFront();
    layOut();
    back_->update();
    ingameNotificationManager->toFront();  // banners lie over everything
}

void CasinoMainBar::showWaitState(bool busy) {
    if (back_) back_->blockButton(busy);
}

void CasinoMainBar::updateTeaser(bool) {
    if (shop_) shop_->update();
}

void CasinoMainBar::showChatPanel(bool show) {
    if (show && profile_) profile_->activateChat();
}

void CasinoMainBar::bigChipRain(const ChipRainOptionsVO& options) {
    if (rain_) rain_->rain(options);
}

// ---- the wallet, which counts up in front of an overlay too

Ref<Group> CasinoMainBar::lendWallet(const Ref<Group>& to, double x, double y) {
    lend(wallet_, to, owned([this] { bringWalletHome(); }));
    wallet_->setForceChipRainAnimation(true);
    wallet_->x = x;
    wallet_->y = y;
    return wallet_;
}

void CasinoMainBar::bringWalletHome() {
    body_->insert(wallet_, 2);  // over the ground and its glow
    wallet_->setForceChipRainAnimation(false);
    static_cast<Place&>(*wallet_) = {.x = walletHome.x, .y = walletHome.y};  // the loan may have ended in a motion
}

Point CasinoMainBar::coinTargetPos() { return {walletHome.x + wallet_->width() / 3, walletHome.y}; }

// ---- what moves by itself

void CasinoMainBar::setVisible(bool visible) {
    bar_->visible = visible;
    moveOrRest();
}

void CasinoMainBar::animate(bool on) {
    animated_ = on;
    moveOrRest();
}

void CasinoMainBar::moveOrRest() {
    bool moves = animated_ && bar_ && bar_->visible;
    for (auto& component : all_) moves ? component->resumeAnimations() : component->stopAnimations();
    if (moves == bool(drifting_)) return;
    cancel(drifting_);
    if (moves)
        drifting_ = every(66ms, [this] {
            for (auto& component : all_) component->drift(0.066);
        });
}

void CasinoMainBar::checkLoginSuperTeaser() {
    if (dataManager->isUserEmailSet()) deleteLoginSuperTeaser();
}
