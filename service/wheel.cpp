#include "service/operations.h"

namespace service {

namespace {
// The twenty fields; the prize lies on the second one.
Value layout() {
    static constexpr double chips[] = {5'000, 0, 25'000, 2'500, 5'000, 10'000, 25'000, 2'500, 5'000, 10'000};
    auto fields = Value::list();
    for (int i = 0; i < 20; i++) {
        if (i == 1)
            fields.add({{"fieldId", 2}, {"type", "prize"}});
        else
            fields.add({{"fieldId", i + 1}, {"type", "chips"}, {"amount", i == 11 ? 50'000 : chips[i % 10]}});
    }
    return fields;
}

Value all(const Call& call) {
    auto& player = call.player;
    return {{"fortune",
             {{"config", {{"slots", Value::record()}, {"slugs", Value::list()}}},
              {"user",
               {{"charge", player.wheelCharge},
                {"megaCharge", player.megaCharge},
                {"wheel", layout()},
                {"prizes", Value::record()},
                {"winnings", Value::list()}}},
              {"winners", Value::list()},
              {"prizeGroups", Value::record()}}}};
}
}  // namespace

void wheelOperations(Operations& on) { on.players["fortune/all"] = all; }

}  // namespace service
