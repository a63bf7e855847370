#pragma once
#include "platform/value.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/remoteSourceImage.h"

// A picture of a teaser's own folder on the content network, in the player's language if it has one for each.
RemoteSourceImage::Options teaserPicture(const Value& teaser, const std::string& name);

// A tap on a teaser or on one of its buttons.
Callback<> teaserAction(const Value& action);  // {action, param}

// A picture that does what its teaser promises, or `onTap`. What lies upon it is added to its face when it has come.
void addTeaserButton(const Ref<Group>& to, const Value& teaser, const std::string& picture,
    const Callback<const Ref<Group>&, const Image&>& onLoaded, const Callback<>& onTap = {});

// The time that is left: "2 days 1 h", "24 hours", "01:01:01". Its place is given by the service.
class TeaserClock : public Widget {
public:
    struct Options {
        Value look = {};  // {x, y, color}; absent: there is no clock
        Value end = {};   // without one it stays empty
        double size = 12, fit = 0;
        Callback<> onEnd = {};
    };
    TeaserClock() = default;
    explicit TeaserClock(const Options& o);
    void start(const Value& end);

private:
    Ref<Text> text_;
    Callback<> onEnd_;
    Countdown countdown_;
};
