#pragma once
#include "src/view/ui/countdown.h"
#include "src/view/ui/infoBubble.h"

// Free chips every so often: a coin that counts down, and glitters when it can be collected.
class MagicCoin : public Widget {
public:
    struct Options {};
    MagicCoin() = default;
    explicit MagicCoin(const Options&);

private:
    void buildReady();
    void update();
    void show(double secondsLeft);
    void glitter();
    void collect();
    void flyToWallet();

    Ref<Group> waiting_, ready_;
    Ref<Image> bursts_[2], coin_, shine_;
    Ref<Text> time_;
    Ref<InfoBubble> bubble_;
    Countdown countdown_;
    Scope moves_;
    bool isCollecting_ = false;
};
