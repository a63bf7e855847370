#pragma once
#include <vector>

#include "src/view/ui/mainbar/components/backButtonComponent.h"
#include "src/view/ui/mainbar/components/shopComponent.h"
#include "src/view/ui/topbar/magicCoin.h"

// The main bar of earlier versions, made of the same pieces: it stands in place of the present one. The magic bonus is
// a coin at its right end unless the bottom bar has it; then a banner tells of it over a running game. No edition
// places it now.
class TopBar : public Widget {
public:
    struct Options {};
    TopBar() = default;
    explicit TopBar(const Options&);

    void show();  // slides in from above
    void hide(bool instant = false);
    void moveOut(bool out);
    void toFront();
    double getTopBarHeight() const { return background_->height() + 5; }
    Point coinsPosition() const { return {wallet_->x, wallet_->y}; }

    void setBackBtnBusy(bool busy) { back_->blockButton(busy); }  // a wait sign in its place
    void updateBackButton() { back_->update(); }

    void showOfferShopButton();  // for the hour that the present offer lasts
    void hideOfferShopButton() { shop_->replaceButton({}); }

private:
    template <class T>
    Ref<T> place(const typename T::Options& what = {});
    void layOut();
    void spread(const std::vector<Ref<BarComponent>>& icons, double begin, double end);
    void sparkle(const std::string& picture, Point from, double width, double part);
    void spinUpdate();
    void awaitMagicBonus();
    void tellMagicBonus();

    Ref<Image> background_;
    Ref<BarComponent> wallet_, album_, journey_, wheel_, profile_;
    Ref<BackButtonComponent> back_;
    Ref<ShopComponent> shop_;
    Ref<MagicCoin> coin_;
    std::vector<Ref<BarComponent>> all_;
    Countdown bonus_;
    Millis nextBanner_{0};
};
