#pragma once
#include "platform/display.h"

// Free chips: the three kinds of adverts, with what each pays and whether it can be watched now. It lies over the shop.
class AdLayer : public Widget {
public:
    struct Options {};
    explicit AdLayer(const Options& = {});

private:
    class Button;
    void update();

    Ref<Button> quiz_, game_, video_;
};
