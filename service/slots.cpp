#include "service/slots.h"

namespace service::slots {

namespace {
constexpr int lines[10][5] = {{1, 1, 1, 1, 1}, {0, 0, 0, 0, 0}, {2, 2, 2, 2, 2}, {0, 1, 2, 1, 0}, {2, 1, 0, 1, 2},
    {0, 0, 1, 2, 2}, {2, 2, 1, 0, 0}, {1, 0, 0, 0, 1}, {1, 2, 2, 2, 1}, {1, 0, 1, 2, 1}};

// How often a symbol lies on the outer reels and on the three inner ones, and what 1 to 5 of it pay in line bets.
struct Symbol {
    double outer, inner;
    int pays[5];
} constexpr symbols[11] = {
    {0, 4, {}},
    {3, 3, {0, 10, 100, 400, 2000}},
    {4, 4, {0, 5, 50, 150, 500}},
    {5, 5, {0, 0, 40, 125, 400}},
    {6, 6, {0, 0, 25, 100, 300}},
    {8, 8, {0, 0, 15, 50, 200}},
    {8, 8, {0, 0, 15, 50, 200}},
    {10, 9, {0, 0, 10, 35, 100}},
    {10, 9, {0, 0, 10, 35, 100}},
    {10, 9, {0, 0, 10, 35, 100}},
    {2, 2, {}},
};
constexpr int signPays[6] = {0, 0, 0, 2, 10, 50};  // in whole bets
constexpr int signSpins[6] = {0, 0, 0, 10, 15, 20};

int draw(bool outer, double chance) {
    auto share = [outer](const Symbol& symbol) { return outer ? symbol.outer : symbol.inner; };
    double rest = 0;
    for (auto& symbol : symbols) rest += share(symbol);
    rest *= chance;
    for (int i = 0; i < 10; i++)
        if ((rest -= share(symbols[i])) < 0) return i;
    return sign;
}
}  // namespace

Spin spin(double bet, bool free, const std::function<double()>& chance) {
    Spin spin;
    int signs = 0;
    for (int reel = 0; reel < 5; reel++) {
        bool hasSign = false;  // at most one on each reel
        for (int& symbol : spin.reels[reel]) {
            do symbol = draw(reel == 0 || reel == 4, chance());
            while (symbol == sign && hasSign);
            hasSign |= symbol == sign;
        }
        signs += hasSign;
    }
    double times = free ? 2 : 1;
    for (int line = 0; line < 10; line++) {
        int first = spin.reels[0][lines[line][0]], count = 1;  // the first reel has no wild symbol
        auto follows = [&](int symbol) { return symbol == first || symbol == wild; };
        while (count < 5 && follows(spin.reels[count][lines[line][count]])) count++;
        if (int pays = symbols[first].pays[count - 1])
            spin.wins.push_back({line, first, count, pays * bet / 10 * times});
    }
    if (signPays[signs]) spin.wins.push_back({-1, sign, signs, signPays[signs] * bet * times});
    for (auto& win : spin.wins) spin.chips += win.chips;
    spin.freeSpins = signSpins[signs];
    return spin;
}

Value payTable() {
    auto rows = Value::list(), pays = Value::list();
    for (auto& line : lines) {
        auto row = Value::list();
        for (int place : line) row.add(place);
        rows.add(row);
    }
    for (int symbol = wild; symbol <= sign; symbol++) {
        auto row = Value::list();
        for (int count = 1; count <= 5; count++)
            row.add(symbol == sign ? 10 * signPays[count] : symbols[symbol].pays[count - 1]);
        pays.add(row);
    }
    return {{"lines", rows}, {"pays", pays}};
}

}  // namespace service::slots
