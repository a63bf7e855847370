#include "src/view/ui/topbar/topBar.h"

#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/view/ui/mainbar/components/backButtonComponent.h"
#include "src/view/ui/mainbar/components/fortuneWheelIcon.h"
#include "src/view/ui/mainbar/components/journeyIcon.h"
#include "src/view/ui/mainbar/components/profilIcon.h"
#include "src/view/ui/mainbar/components/walletComponent.h"

template <class T>
Ref<T> TopBar::place() {
    Ref<T> component = std::make_shared<T>(typename T::Options{});
    component->onResize = owned([this] { layOut(); });
    all_.push_back(component);
    return insert(component);
}

TopBar::TopBar(const Options&) {
    swallowTouches();
    background_ = insert(assetManager->getImageRect("topbar4/topbar_bg"));
    background_->anchorY = 0;
    wallet_ = place<WalletComponent>();
    shop_ = place<ShopComponent>();
    journey_ = place<JourneyIcon>();
    wheel_ = place<FortuneWheelIcon>();
    profile_ = place<ProfilIcon>();
    back_ = place<BackButtonComponent>();
    if (!dataManager->magicBonusBottomBarEnabled()) coin_ = add<MagicCoin>();
    layOut();
}

void TopBar::layOut() {
    if (!back_) return;
    double width = layoutManager->getWidth(), half = width / 2;
    auto put = [](const Ref<Object>& object, double at, double y = 20) { object->x = at, object->y = y; };
    put(wallet_, -150);
    put(profile_, 0.14 * width - half, 19);
    put(back_, 10 - half, 18);
    put(coin_, half - 28);
    if (coin_) {
        put(journey_, (shop_->isDual() ? 0.71 : 0.68) * width - half);
        put(wheel_, (shop_->isDual() ? 0.85 : 0.83) * width - half);
        return;
    }
    double begin = shop_->isDual() ? 100 : 90, room = half - 30 - begin, edge = room > 150 ? 0.2 : 0.1;
    put(journey_, begin + room * edge);
    put(wheel_, begin + room * (journey_->visible ? 1 - edge : 0.9));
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
