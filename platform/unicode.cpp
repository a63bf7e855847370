#include "platform/unicode.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>

namespace {
struct Char {
    uint32_t code;
    size_t bytes;
};

// A byte that begins no whole character stands for itself.
Char charAt(std::string_view text, size_t at) {
    auto byte = [&](size_t i) { return i < text.size() ? (unsigned char)text[i] : 0u; };
    unsigned first = byte(at);
    size_t bytes = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    if (bytes <= 1) return {first, 1};
    uint32_t code = first & (0x7f >> bytes);
    for (size_t i = 1; i < bytes; ++i) {
        if (byte(at + i) >> 6 != 2) return {first, 1};
        code = code << 6 | (byte(at + i) & 0x3f);
    }
    return {code, bytes};
}

bool isRegional(uint32_t code) { return code >= 0x1f1e6 && code <= 0x1f1ff; }  // two of them are a flag

// Of the alphabets that the app can show: accents and vowel signs, looks of emoji, and signs that nobody sees.
bool isMark(uint32_t code) {
    static constexpr std::pair<uint32_t, uint32_t> marks[] = {{0xad, 0xad}, {0x300, 0x36f}, {0x483, 0x489},
        {0x591, 0x5bd}, {0x5bf, 0x5bf}, {0x5c1, 0x5c2}, {0x5c4, 0x5c5}, {0x5c7, 0x5c7}, {0x610, 0x61a}, {0x61c, 0x61c},
        {0x64b, 0x65f}, {0x670, 0x670}, {0x6d6, 0x6dc}, {0x6df, 0x6e4}, {0x6e7, 0x6e8}, {0x6ea, 0x6ed},
        {0x1ab0, 0x1aff}, {0x1dc0, 0x1dff}, {0x200b, 0x200f}, {0x202a, 0x202e}, {0x2060, 0x206f}, {0x20d0, 0x20ff},
        {0x3099, 0x309a}, {0xfe00, 0xfe0f}, {0xfe20, 0xfe2f}, {0xfeff, 0xfeff}, {0x1f3fb, 0x1f3ff}, {0xe0000, 0xe0fff}};
    return std::ranges::any_of(marks, [=](auto& range) { return code >= range.first && code <= range.second; });
}

// How many bytes the letter takes that begins there.
size_t letterAt(std::string_view text, size_t at) {
    constexpr size_t mostParts = 12;  // a family of four has eleven; more would be a tower of accents
    constexpr uint32_t joint = 0x200d, firstPicture = 0x2190;
    auto [before, bytes] = charAt(text, at);
    size_t end = at + bytes;
    if (before < ' ' || (bytes == 1 && before >= 0x80)) return bytes;
    for (size_t parts = 1; end < text.size() && parts < mostParts; ++parts) {
        auto [code, size] = charAt(text, end);
        bool isFlag = parts == 1 && isRegional(before) && isRegional(code);
        bool isJoined = before == joint && code >= firstPicture;
        if (size == 1 || !(isFlag || isJoined || isMark(code))) break;
        end += size;
        before = code;
    }
    return end - at;
}

std::string encode(uint32_t code) {
    if (code < 0x80) return {char(code)};
    if (code < 0x800) return {char(0xc0 | code >> 6), char(0x80 | (code & 0x3f))};
    if (code < 0x10000) return {char(0xe0 | code >> 12), char(0x80 | (code >> 6 & 0x3f)), char(0x80 | (code & 0x3f))};
    return {char(0xf0 | code >> 18), char(0x80 | (code >> 12 & 0x3f)), char(0x80 | (code >> 6 & 0x3f)),
        char(0x80 | (code & 0x3f))};
}

// Latin with its accents, Greek and Cyrillic.
uint32_t upper(uint32_t c) {
    if ((c >= 'a' && c <= 'z') || (c >= 0xe0 && c <= 0xfe && c != 0xf7)) return c - 32;
    if (c == 0xff) return 0x178;
    if (c == 0x131) return 'I';
    if ((c >= 0x100 && c <= 0x137) || (c >= 0x14a && c <= 0x177)) return c & ~1u;
    if ((c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17e)) return c % 2 ? c : c - 1;
    if (c >= 0x3b1 && c <= 0x3c9 && c != 0x3c2) return c - 32;
    if (c >= 0x430 && c <= 0x44f) return c - 32;
    if (c >= 0x450 && c <= 0x45f) return c - 80;
    return c;
}

uint32_t lower(uint32_t c) {
    if (c == 0x130) return 'i';  // İ
    if (c == 0x178) return 0xff;
    for (uint32_t step : {32u, 1u, 80u})
        if (upper(c + step) == c && c + step != c && upper(c) == c) return c + step;
    return c;
}

template <class F>
std::string mapped(std::string_view text, F f) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        auto [code, bytes] = charAt(text, at);
        uint32_t other = bytes == 1 && code >= 0x80 ? code : f(code);
        result += other == code ? std::string(text.substr(at, bytes)) : encode(other);
        at += bytes;
    }
    return result;
}
}  // namespace

std::vector<std::string> utf8Chars(std::string_view text) {
    std::vector<std::string> chars;
    for (size_t at = 0; at < text.size(); at += chars.back().size())
        chars.emplace_back(text.substr(at, letterAt(text, at)));
    return chars;
}

size_t utf8Length(std::string_view text) {
    size_t length = 0;
    for (size_t at = 0; at < text.size(); at += letterAt(text, at)) ++length;
    return length;
}

std::string utf8Sub(std::string_view text, size_t from, size_t count) {
    std::string result;
    auto chars = utf8Chars(text);
    for (size_t i = from; i < chars.size() && i - from < count; ++i) result += chars[i];
    return result;
}

std::string utf8Beginning(std::string_view text, size_t most) {
    return utf8Length(text) > most ? utf8Sub(text, 0, most) + "..." : std::string(text);
}

std::string utf8Upper(std::string_view text) { return mapped(text, upper); }
std::string utf8Lower(std::string_view text) { return mapped(text, lower); }

std::string utf8Char(unsigned code) {
    return code == 0 || (code >= 0xd800 && code < 0xe000) || code > 0x10ffff ? "" : encode(code);
}

unsigned utf8Code(std::string_view letter) {
    auto [code, bytes] = charAt(letter, 0);
    return bytes == 1 && code >= 0x80 ? 0 : code;
}

bool isLeftward(unsigned code) { return code >= 0x590 && code < 0x900; }

std::string replaceAll(std::string text, std::string_view old, std::string_view with) {
    for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += with.size()) text.replace(at, old.size(), with);
    return text;
}

std::string priceText(double euros, std::string_view language) {
    auto text = fmt::format("{:.2f} €", euros);
    return language.starts_with("en") ? text : replaceAll(text, ".", ",");
}

std::string base64(std::string_view bytes) {
    static constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        unsigned group = 0;
        for (size_t k = 0; k < 3; ++k) group = group << 8 | (i + k < bytes.size() ? (unsigned char)bytes[i + k] : 0);
        for (size_t k = 0; k < 4; ++k) text += i + k <= bytes.size() ? digits[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string base64Decode(std::string_view text) {
    std::string bytes;
    unsigned bits = 0;
    int count = 0;
    for (char c : text) {
        int digit = c >= 'A' && c <= 'Z'   ? c - 'A'
                    : c >= 'a' && c <= 'z' ? c - 'a' + 26
                    : c >= '0' && c <= '9' ? c - '0' + 52
                    : c == '+'             ? 62
                    : c == '/'             ? 63
                                           : -1;
        if (digit < 0) continue;
        bits = bits << 6 | unsigned(digit);
        if ((count += 6) >= 8) bytes += char(bits >> (count -= 8) & 255);
    }
    return bytes;
}

std::string hexText(std::string_view bytes) {
    std::string text;
    for (unsigned char c : bytes) text += {"0123456789abcdef"[c >> 4], "0123456789abcdef"[c & 15]};
    return text;
}
