#pragma once
#include <list>
#include <set>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// What rounds have won, until the player has been told. Each piece of news is told once, whatever becomes of the line,
// and what a page of its own tells shows in the bars only then.
class WinManager : Scope {
public:
    WinManager();

    // The service keeps such news until it knows that it has arrived, and gives it to who asks what he has missed.
    bool isNew(const Value& message);    // false: it was told before
    void loadMissed(Millis wait = 0ms);  // which is then told as if it came now

    struct Gain {
        double chips = 0;
        std::optional<double> levelBefore = {}, progressBefore = {};  // as the bars say until then
    };
    // For as long as somebody keeps it: who waits for the reels, then the page itself, in whose record it was won.
    std::shared_ptr<Scope> keepBack(const Value& page, const Gain& gain);
    Callback<> untilClosed(const Value& page) const;  // does nothing but keep it
    bool isAnythingUntold() const { return !untold_.empty(); }

    // The player as he knows himself: what every wallet and bar shows.
    std::optional<double> knownChips() const, knownLevel() const, knownProgress() const;

private:
    struct Untold {
        Value page;
        Gain gain;
        std::weak_ptr<Scope> kept;
    };
    const Gain* firstLevel() const;
    std::optional<double> toldChips() const;

    std::list<Untold> untold_;          // the oldest first
    std::optional<double> shownChips_;  // by the bars, since they last heard of a change
    std::set<double> heard_;            // news, in this run
    std::set<double> unsaid_;           // of which the service does not know yet that they have arrived
    long loading_ = 0;
};
inline Service<WinManager> winManager;
