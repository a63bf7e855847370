#pragma once
#include <string>
#include <vector>

#include "platform/stage.h"

// A question above the app. Never blocks. It can only be left by a button, "OK" when none is given; several wait for
// one another. chosen counts from 1.
void alert(const std::string& title, const std::string& message = "", const std::vector<std::string>& buttons = {},
    Callback<int> chosen = {});
// One that stays until it is answered or closed by whoever has opened it.
Ref<Object> openAlert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
    Callback<int> chosen);
void closeAlert(const Ref<Object>& one);  // without an answer
void closeAlerts(bool all = true);        // as well; false: those that stay stay
bool alertIsOpen();
