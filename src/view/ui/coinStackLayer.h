#pragma once
#include <optional>

#include "src/view/ui/coinHeap.h"

struct CoinStackLayerOptionsVO {
    enum Look { usual, dailyChallenge, christmas };
    Ref<Object> header = {};  // the caller's art over the amount
    double bonusChips = 0;
    Millis scoreDuration = 1500ms, delay = 1s;  // of the count; before the amount comes in
    double phase2YShift = 0, phase1EndY = 128;  // of everything; of the amount while it counts
    bool headerBelowScore = false;
    bool darkener = true;             // false where the screen is dark already
    bool buttomDimOut = false;        // a dark panel behind the amount
    Callback<> onFacebookShare = {};  // only with this there is a share badge
    Look look = usual;
    // Not in the usual look: what is won stands over the amount, which reads "+5 000 chips" unless it is "chipsprize".
    std::string prizeTitle = {}, prizeSlug = {};
    bool smallFont = false;
    Millis preDelay = 0ms;  // before the heap comes
    // Instead of the flight, which then begins with moveStackToWallet(): the place to claim the reward.
    Callback<> onBeforeMoveStackToWallet = {};
    Callback<> onChipStackIsMovingToWallet = {};  // while the wallet counts up
    Callback<> onStackMovedToWallet = {};         // the place to close; otherwise the screen just becomes light again
};

// A chip reward: a heap of chips grows, the amount counts up, and when the player collects it the stacks fly into the
// wallet. It stands in the middle of the screen. The reward itself is the caller's business.
//     root()->add<AnimatedCoinStackLayer>({…}, {.header = title, .bonusChips = 5000, .onStackMovedToWallet = close});
class AnimatedCoinStackLayer : public Widget {
public:
    using Options = CoinStackLayerOptionsVO;
    AnimatedCoinStackLayer() = default;
    explicit AnimatedCoinStackLayer(const Options& o);
    const Ref<Group>& getAmountGroup() const { return amountGroup_; }  // decoration goes here
    void moveStackToWallet();
    void fadeOut(Callback<> onComplete = {}, Millis time = 300ms);  // of the darkness only

private:
    void buildRays();
    void buildAmount();
    void addPrizeTitle();
    void showAmount();
    void countUp();
    void showCollectButton();
    void collect();
    void flyToWallet(const Ref<CoinStack>& stack);

    Options options_;
    Ref<Object> darkener_;
    Ref<Group> wallet_, win_, amountGroup_, share_, wait_;
    Ref<Image> rays_, highlighter_;
    Ref<Shape> dim_;
    Ref<Text> amount_;
    Ref<CoinHeap> heap_;
    bool collected_ = false;
};
