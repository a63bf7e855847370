#pragma once
#include <string>
#include <vector>

#include "platform/stage.h"

// A question above the app. Never blocks. It can only be left by a button, "OK" when none is given; several wait for
// one another. chosen counts from 1.
void alert(const std::string& title, const std::string& message = "", const std::vector<std::string>& buttons = {},
    Callback<int> chosen = {});
Ref<Object> openAlert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
    Callback<int> chosen);                // one that may be closed again
void closeAlert(const Ref<Object>& one);  // without an answer
void closeAlerts();                       // all of them
bool alertIsOpen();
