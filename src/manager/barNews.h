#pragma once
#include "platform/scope.h"
#include "src/data/vo/changeEventVO.h"

// What the bars, icons and badges hear of. Who celebrates holds them, so that no news shows a win before its chips
// arrive: what changes meanwhile shows at the end of the last hold, all at once.
class BarNews {
public:
    // Wallet, level and what belongs to them: listen(connectionManager->updates, "walletComponent", …)
    Listeners<const ChangeEventVO&> updates;
    // Whoever has changed what the bars show says so here.
    void _dispatchChangeEvent(bool isSpinUpdate = false);

    void holdBars(Scope& view);         // until it ends
    std::shared_ptr<Scope> holdBars();  // for as long as somebody keeps this, at most 10 s
    void holdBars(Millis time);         // also at most 10 s
    void chipsArrive();                 // in the wallet, or none will: all holds end
    bool areBarsHeld() const { return holders_ > 0; }

protected:
    void avatarChanged();
    void forgetNews();  // the next player's bars wait for nothing

private:
    void releaseBars();
    void tell();

    Scope holds_;  // all holds end with it
    int holders_ = 0;
    std::optional<bool> change_;  // yet to be told: whether a game round without a win is among it
    bool avatarChange_ = false;   // yet to be told
};
