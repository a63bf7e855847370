#pragma once
#include "platform/textField.h"
#include "src/manager/localizationManager.h"
#include "tests/casino.h"

// Fills the form that asks where to send a prize; its country is there already.
inline void typeAddress(Casino& casino) {
    casino.tap(_S("fortunewheel.first_name"));
    for (int field = 0; field < 12; ++field) {
        constexpr int country = 7;  // behind the state
        if (field != country) casino.type("11");
        keyboard->press("tab");
    }
}
