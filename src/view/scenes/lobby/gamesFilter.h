#pragma once
#include <string>
#include <vector>

#include "platform/value.h"

// The games that the lobby shows for one of its filters, "popular", "jackpot", "new", "all" or "last", in their order.
std::vector<Value> filterGames(const std::string& filter);
