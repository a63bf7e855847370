#pragma once
#include "src/init/sequence.h"

// From an empty screen to the point where a login can begin. Runs once.
class InitAppStartup : public Sequence {
public:
    void start(Callback<> done);
};
inline Service<InitAppStartup> initAppStartup;
