#pragma once
#include <vector>

#include "src/manager/bars.h"
#include "src/view/ui/mainbar/components/backButtonComponent.h"
#include "src/view/ui/mainbar/components/profilIcon.h"
#include "src/view/ui/mainbar/components/shopComponent.h"
#include "src/view/ui/mainbar/components/walletComponent.h"
#include "src/view/ui/mainbar/effects/chipRainEffect.h"
#include "src/view/ui/mainbar/superTeasers.h"

// The strip along the top of the lobby and of a running game. It is built at the first login and stands for the rest of
// the run; its origin is the middle of the screen's top edge.
class CasinoMainBar : public MainBar, Scope {
public:
    void init() override;
    void show() override { setVisible(true); }
    void hide() override { setVisible(false); }
    void toFront() override;
    void showWaitState(bool busy) override;
    void stopAnimations() override { animate(false); }
    void resumeAnimations() override { animate(true); }
    double getTopBarHeight() override { return bar_ ? background_->height() + 5 : 0; }
    double getTopBarHeightWithoutSpacing() override { return background_->height(); }
    void updateTeaser(bool) override;
    void showChatPanel(bool show) override;
    void bigChipRain(const ChipRainOptionsVO& options) override;
    bool isRaining() override { return rain_ && rain_->isRaining(); }
    Ref<Group> lendWallet(const Ref<Group>& to, double x, double y) override;
    Point coinTargetPos() override;

    bool showSuperTeaser(const std::string& slug, bool autoHide, bool viaEvents) override {
        return superTeasers_.show(slug, autoHide, viaEvents);
    }
    void openSuperTeaser() override { superTeasers_.open(); }
    void hideSuperTeaser() override { superTeasers_.hide(); }
    bool leaveSuperTeaser() override { return superTeasers_.leave(); }
    bool isSuperTeaserOpen() override { return bool(superTeasers_.openOne()); }
    void superTeaserVisible(bool visible) override { superTeasers_.setVisible(visible); }
    void superTeaserToFront() override { superTeasers_.toFront(); }
    void deleteLoginSuperTeaser() override { superTeasers_.deleteLogin(); }
    void checkLoginSuperTeaser() override;

private:
    template <class T>
    Ref<T> place(const typename T::Options& what = {});
    void build();
    void layOut();
    void bringWalletHome();
    void setVisible(bool visible);
    void animate(bool on);
    void moveOrRest();

    Ref<Group> bar_, body_;  // all of it; what fingers feel
    Ref<Image> background_;
    Ref<WalletComponent> wallet_;
    Ref<ShopComponent> shop_;
    Ref<ProfilIcon> profile_;
    Ref<BackButtonComponent> back_;
    Ref<ChipRainEffect> rain_;
    std::vector<Ref<BarComponent>> icons_, all_;  // at the right; everything
    SuperTeasers superTeasers_;
    bool animated_ = false;
    long drifting_ = 0;
};
