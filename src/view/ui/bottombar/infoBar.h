#pragma once
#include "platform/display.h"

// The casino's news, on one line that runs through a strip.
class InfoBar : public Widget {
public:
    struct Options {};
    explicit InfoBar(const Options& = {});

private:
    void run();

    Ref<Text> line_;
};
