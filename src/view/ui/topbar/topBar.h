#pragma once
#include <vector>

#include "src/view/ui/mainbar/components/shopComponent.h"
#include "src/view/ui/topbar/magicCoin.h"

// The main bar of earlier versions, made of the same pieces: it stands in place of the present one, never beside it.
// The magic bonus is a coin at its right end unless the bottom bar has it. No edition places it now.
class TopBar : public Widget {
public:
    struct Options {};
    TopBar() = default;
    explicit TopBar(const Options&);

    void show();  // slides in from above
    void hide(bool instant = false);
    double getTopBarHeight() const { return background_->height() + 5; }

private:
    template <class T>
    Ref<T> place();
    void layOut();

    Ref<Image> background_;
    Ref<BarComponent> wallet_, journey_, wheel_, profile_, back_;
    Ref<ShopComponent> shop_;
    Ref<MagicCoin> coin_;
    std::vector<Ref<BarComponent>> all_;
};
