#pragma once
#include "src/manager/localizationManager.h"
#include "tests/casino.h"

// Fills the form that asks where to send a prize; its country is there already.
inline void typeAddress(Casino& casino) {
    for (auto* field : {"first_name", "last_name", "street", "number", "city", "zip_code", "state", "sample_e_mail",
             "birth_dd", "birth_mm", "birth_yyyy"}) {
        casino.tap(_S(std::string("fortunewheel.") + field));
        casino.type("11");
    }
}
