#pragma once
#include "src/view/shop/components/balance.h"

// Free chips: the three kinds of adverts, with what each pays and whether it can be watched now. It lies over the shop.
class AdLayer : public Widget {
public:
    struct Options {};
    explicit AdLayer(const Options& = {});

private:
    class Button;
    void update();

    Ref<Balance> balance_;
    Ref<Button> quiz_, game_, video_;
};
