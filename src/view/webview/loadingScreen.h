#pragma once
#include "platform/display.h"
#include "platform/value.h"

// What the player sees until the page of a game is there.
class LoadingScreen : public Widget {
public:
    struct Options {
        Value game = {};
    };
    LoadingScreen() = default;
    explicit LoadingScreen(const Options& o);
    void showConnected();
    Millis addedDelay() const { return addedDelay_; }  // so that there is time to read

private:
    void addTeaser();

    Ref<Text> status_;
    Millis addedDelay_{0};
};
