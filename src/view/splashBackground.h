#pragma once
#include "src/manager/bars.h"

// The wall behind every screen: a picture, that of the season when there is one, and soft lights that come and go near
// its corners. They rest while something else covers them.
class SplashBackground : public AppBackground, Scope {
public:
    SplashBackground();
    void enableLowProfile() override;
    void disableLowProfile() override;

private:
    void onSeasonEventChanged();
    void addLight();

    Ref<Group> group_, effects_;
    Ref<Object> picture_;
    long lights_ = 0;
};
