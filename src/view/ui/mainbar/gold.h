#pragma once
#include "platform/geometry.h"

inline const Fill walletGold{{0.996, 0.996, 0.612}, {0.843, 0.659, 0.165}};  // of amounts in the main bar
