#pragma once
#include "platform/scope.h"

// What the lobby can do without at first is asked for over the next 20 seconds, as long as the player stays.
void startAsyncServerCalls(Scope& load);
