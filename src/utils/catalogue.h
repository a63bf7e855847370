#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

using Texts = std::unordered_map<std::string, std::string>;

// The text mapping: "[games]", then "locked_desc=message" gives "games.locked_desc" → "message". Empty when it is none.
Texts readTextMapping(std::string_view ini);

// A message catalogue (gettext MO, either byte order): message → text. Empty when it is none.
Texts readCatalogue(std::string_view mo);
