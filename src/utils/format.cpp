#include "src/utils/format.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>

#include "platform/native.h"
#include "platform/network.h"
#include "platform/unicode.h"

std::string formatNumber(const Value& number) {
    if (!number) return "0";
    auto value = number.number();
    if (!value) return number.text();
    auto rounded = std::floor(*value + 0.5);
    auto text = fmt::format("{:.0f}", std::abs(rounded));
    for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(size_t(at), " ");
    return rounded < 0 ? "-" + text : text;
}

std::string timeToClock(double seconds, bool minutesOnly) {
    if (!(seconds > 0)) return "00:00:00";
    auto whole = (long long)(seconds);
    if (minutesOnly) return fmt::format("{:02}:{:02}", whole / 60, whole % 60);
    return fmt::format("{:02}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

namespace {
std::tm dateOf(double seconds) {
    auto time = std::time_t(seconds);
    std::tm date{};
    localtime_r(&time, &date);
    return date;
}

std::optional<double> readDate(const char* text) {
    int day, month, year, hour, minute, second;
    for (; *text; ++text) {
        if (!std::isdigit((unsigned char)*text)) continue;
        if (std::sscanf(text, "%2d.%2d%*c%4d %2d:%2d:%2d", &day, &month, &year, &hour, &minute, &second) != 6) continue;
        std::tm date{.tm_sec = second, .tm_min = minute, .tm_hour = hour, .tm_mday = day, .tm_mon = month - 1};
        date.tm_year = year ? year - 1900 : dateOf(loop->epoch()).tm_year;
        date.tm_isdst = -1;
        return double(std::mktime(&date));
    }
    return {};
}
}  // namespace

std::string localTime(double seconds, const char* format) {
    char text[40];
    auto date = dateOf(seconds);
    return {text, std::strftime(text, sizeof text, format, &date)};
}

std::optional<double> datetotime(const std::string& text) {
    auto time = readDate(text.c_str());
    if (!time && unreadableDates && unreadableDates->told.insert(text).second)
        alert("Opps something goes wrong!", "Time string not correct:" + text, {"OK"});
    return time;
}

std::string urlEncode(std::string text) {
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos; at += 2) text.insert(at, "\r");
    return percentEncode(text);
}

namespace {
void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}

// "&#65;" or "&#x41;": the character of that code.
void replaceCodes(std::string& text) {
    for (size_t at = 0; (at = text.find("&#", at)) != text.npos; ++at) {
        bool isHex = text.compare(at + 2, 1, "x") == 0;
        size_t from = at + (isHex ? 3 : 2);
        size_t end = text.find_first_not_of(isHex ? "0123456789abcdefABCDEF" : "0123456789", from);
        if (end == from || end - from > 8 || end == text.npos || text[end] != ';') continue;
        auto character = utf8Char(unsigned(std::stoul(text.substr(from, end - from), nullptr, isHex ? 16 : 10)));
        if (!character.empty()) text.replace(at, end + 1 - at, character);
    }
}
}  // namespace

std::string unescape(std::string text) {
    replaceAll(text, "&lt;", "<");
    replaceAll(text, "&gt;", ">");
    replaceAll(text, "&quot;", "\"");
    replaceAll(text, "&apos;", "'");
    replaceCodes(text);
    replaceAll(text, "&amp;", "&");
    return text;
}
