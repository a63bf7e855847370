#pragma once
#include <string>
#include <string_view>
#include <vector>

// UTF-8 texts, counted in letters as readers do, accents and joined emoji included. Bytes that are no UTF-8 count each.
size_t utf8Length(std::string_view text);
std::string utf8Sub(std::string_view text, size_t from, size_t count = std::string::npos);
std::string utf8Beginning(std::string_view text, size_t most);  // "..." stands for what is left out
std::string utf8Upper(std::string_view text);                   // in all languages of the app
std::string utf8Lower(std::string_view text);
std::vector<std::string> utf8Chars(std::string_view text);
std::string utf8Char(unsigned codePoint);       // "" for what is no character
unsigned utf8Code(std::string_view character);  // its first code point; 0 for a byte that is none
bool isLeftward(unsigned codePoint);            // a letter of Hebrew, Arabic and their like

std::string replaceAll(std::string text, std::string_view old, std::string_view with);
std::string priceText(double euros, std::string_view language);  // "4.99 €"

std::string base64(std::string_view bytes);  // without line breaks
std::string base64Decode(std::string_view text);
std::string hexText(std::string_view bytes);
