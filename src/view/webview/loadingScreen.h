#pragma once
#include "platform/display.h"
#include "platform/value.h"

// What the player sees until the page of a game is there. Before a page that is no game it is a mere sign that it
// loads.
class LoadingScreen : public Widget {
public:
    struct Options {
        Value game = {};
        bool isPlain = false;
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
