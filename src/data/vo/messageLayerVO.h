#pragma once
#include <optional>
#include <string>

#include "platform/callback.h"

// A message to the player: uiManager->showMessageLayer({.type = "message", .title = …, .desc = …}).
struct MessageLayerVO {
    std::string type = "message";      // "coinpurchase", "coinbonus", "spins1500"; frames for others: "content", "shop"
    std::optional<std::string> title;  // a message without one has none, a coin bonus the usual one
    std::string desc = {};
    double amount = 0;        // chips
    bool animate = false;     // the amount counts up
    std::string button = {};  // its label; none: the usual one
    Callback<> onButton = {};
    Callback<> onClose = {};     // only with this there is a close button
    bool autoClose = true;       // by the action button
    std::string titleType = {};  // other art at the head of a message: "locked", "premium"
    double height = 0;           // of a message's middle; 0: the usual one
    double titleYOffset = 0, descYOffset = 0;
    double contentHeight = 0;  // of what a view draws into its frame
    bool darkener = true;      // behind a frame
};
