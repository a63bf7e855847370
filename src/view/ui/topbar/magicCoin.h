#pragma once
#include "src/view/ui/countdown.h"
#include "src/view/ui/infoBubble.h"

// Free chips every so often: a coin that counts down, and glitters when it can be collected.
class MagicCoin : public Widget {
public:
    struct Options {
        bool sendsOthers = false;  // twelve small coins fly to the wallet in its place
    };
    explicit MagicCoin(const Options&);

private:
    void buildReady();
    void update();
    void show(double secondsLeft);
    void glitter();
    void collect();
    void flyToWallet();
    void burst();
    void landed();
    void rained();

    Ref<Group> waiting_, ready_;
    Ref<Image> bursts_[2], coin_, shine_;
    Ref<Text> time_;
    Ref<InfoBubble> bubble_;
    Countdown countdown_;
    Scope moves_;
    bool sendsOthers_ = false, isCollecting_ = false, hasWinSound_ = false;
};
