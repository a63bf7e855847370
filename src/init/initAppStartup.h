#pragma once
#include "platform/value.h"
#include "src/init/sequence.h"

// From an empty screen to the point where a login can begin. Runs once.
class InitAppStartup : public Sequence {
public:
    void start(Callback<> done);
    // What the last push notification that the player has opened brought along; whoever has used it empties it.
    Value notiAddData;
};
inline Service<InitAppStartup> initAppStartup;
