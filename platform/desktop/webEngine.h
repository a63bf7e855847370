#pragma once

#include "platform/webView.h"

// Pages of the web on this machine; what they want to find again is kept in the folder. Without a display there is no
// engine for them: then they only report that they have loaded.
std::unique_ptr<WebEngine> openWebEngine(const std::string& folder);
