#pragma once
#include <string>

#include "platform/display.h"

// The padlock over a game that the player's level does not open yet, or has just opened: then a tap breaks it.
class Lock : public Widget {
public:
    struct Options {
        std::string slug = {};  // of the game
        double level = 0;       // that opens it
        bool unlockable = false;
        bool premiumSkip = false;  // premium players need not wait
        double height = 110;       // of what it darkens
        double padlock = -6;       // above the middle, so that the name below it can be read
    };
    Lock() = default;
    explicit Lock(const Options& o);
    void unPauseEffect();
    void pauseEffect();
    void breakLock();

private:
    Ref<Image> addPicture(const Ref<Group>& to, const std::string& name);
    void addCheck();
    void addLevel();
    void teaseLater(int from, int to);
    void tease();
    void offer();
    void invite();
    void wobble(const Ref<Group>& face);
    void throwChain();

    Options options_;
    Ref<Image> ground_, gloss_;
    Ref<Group> front_, back_;  // of the padlock
    Ref<Image> closed_, rear_;
    Ref<Group> plate_, coin_;
    bool isSeen_ = false, isBroken_ = false;
    Scope effects_;  // while it is in view
};
