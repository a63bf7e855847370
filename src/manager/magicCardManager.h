#pragma once
#include "platform/scope.h"
#include "platform/value.h"

// The scratch cards that the player holds.
class MagicCardManager : Scope {
public:
    MagicCardManager();
    int getCardCount() const;  // of both sets, and the one that is being scratched

private:
    Value inventory_;
};
inline Service<MagicCardManager> magicCardManager;
