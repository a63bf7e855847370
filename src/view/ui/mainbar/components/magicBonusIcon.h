#pragma once
#include "src/view/ui/mainbar/barComponent.h"
#include "src/view/ui/topbar/magicCoin.h"

// The magic bonus as a piece of the main bar. No edition places it now: the bottom bar has it.
class MagicBonusIcon : public BarComponent {
public:
    MagicBonusIcon() = default;
    explicit MagicBonusIcon(const Options&) { add<MagicCoin>({}, {.sendsOthers = true}); }
};
