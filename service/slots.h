#pragma once
#include <array>
#include <functional>
#include <vector>

#include "platform/value.h"

namespace service::slots {

// The machine that all games share: five reels of three symbols, ten lines. Symbols 1 to 4 are the game's own, 5 to 9
// come from its set; a wild one stands for all of them, and three free-spin signs anywhere bring free spins.
constexpr int wild = 0, sign = 10;

struct Win {
    int line = 0, symbol = 0, count = 0;  // line -1: free-spin signs, which pay wherever they lie
    double chips = 0;
};
struct Spin {
    std::array<std::array<int, 3>, 5> reels = {};
    std::vector<Win> wins;
    double chips = 0;
    int freeSpins = 0;
};
// `chance` gives 0 to 1. Free spins pay double.
Spin spin(double bet, bool free, const std::function<double()>& chance);

Value payTable();  // lines, and what each symbol pays in line bets: for the page

}  // namespace service::slots
