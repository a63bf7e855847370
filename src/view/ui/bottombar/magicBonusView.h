#pragma once
#include "src/view/ui/countdown.h"
#include "src/view/ui/infoBubble.h"

// Free chips every so often: a coin that peeks out of its slot while the player waits, and springs up when it can be
// collected. While a game runs, a banner tells of it instead.
class MagicBonusView : public Widget {
public:
    struct Options {};
    MagicBonusView() = default;
    explicit MagicBonusView(const Options&);

    void show();
    void hide();
    void updateMagicWheel();  // the service may have named another time
    void forceShowCollectNotification();

private:
    enum class State { undrawn, waiting, ready };
    void tick(double secondsLeft);
    void enterWaiting(double secondsLeft);
    void enterReady();

    void tapped();
    void collect();
    void flyCoins();
    void flyCoin(Millis delay, bool isLast);
    void finish();

    void startAfresh();  // nothing moves any more
    void spin();
    void blink(int fromPercent, int toPercent);
    void hop(double y, Millis pause, Millis delay);
    void shine();

    State state_ = State::undrawn;
    bool isShown_ = false, isCollecting_ = false, hasWinSound_ = false;
    Countdown countdown_;
    Scope moves_;  // of the coin

    Ref<Group> coin_, gloss_, flying_;
    Ref<Image> flat_, light_;
    Ref<Text> label_;
    Ref<InfoBubble> bubble_;
};
