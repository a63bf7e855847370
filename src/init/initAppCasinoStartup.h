#pragma once
#include "src/init/sequence.h"

// Loads the casino after each login: from whatever was on the screen to the lobby with its bars. A new load, an
// automatic login or a logout ends the one that runs.
class InitAppCasinoStartup : public Sequence {
public:
    void hide();  // both bars, before the first login
    // Who has just been signed up as a guest is shown the ways to register.
    void loadCasino(bool signedUp, Callback<> reachedLobby = {});
    bool signedUp = false;
    double begunAt = 0;  // the last one, in the service's time
};
inline Service<InitAppCasinoStartup> initAppCasinoStartup;
