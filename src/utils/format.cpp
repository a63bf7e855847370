#include "src/utils/format.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>

#include "platform/alert.h"
#include "platform/random.h"
#include "platform/unicode.h"

std::string comma_value(std::string digits) {
    int sign = digits.starts_with('-');
    for (int at = int(digits.size()) - 3; at > sign; at -= 3) digits.insert(size_t(at), " ");
    return digits;
}

std::string formatNumber(const Value& number, const NumberStyle& how) {
    if (!number) return "0";
    auto value = number.number();
    if (!value) return number.text();
    double rounded = std::floor(*value * std::pow(10, how.decimals) + 0.5);
    auto digits = fmt::format("{:0{}.0f}", std::abs(rounded), how.decimals + 1);
    size_t whole = digits.size() - size_t(how.decimals);
    auto text = how.prefix + comma_value(digits.substr(0, whole));
    if (how.decimals > 0) text += "." + digits.substr(whole);
    if (rounded >= 0) return text;
    return how.negative == "()" ? "(" + text + ")" : how.negative + text;
}

std::string timeToClock(double seconds, bool minutesOnly) {
    if (!(seconds > 0)) return "00:00:00";
    auto whole = (long long)(seconds);
    if (minutesOnly) return fmt::format("{:02}:{:02}", whole / 60, whole % 60);
    return fmt::format("{:02}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

std::string timeToClockSmall(double seconds) {
    auto whole = (long long)(std::max(seconds, 0.0));
    return whole < 3600 ? fmt::format("{:02}:{:02}", whole / 60, whole % 60)
                        : fmt::format("{:02}:{:02}", whole / 3600, whole / 60 % 60);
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
    if (!time && unreadableDates->told.insert(text).second)
        alert("Opps something goes wrong!", "Time string not correct:" + text, {"OK"});
    return time;
}

std::string urlEncode(std::string text) {
    std::string result;
    for (unsigned char c : text)
        if (c == '\n')
            result += "%0D%0A";
        else if (c < 128 && std::isalnum(c))
            result += char(c);
        else
            result += fmt::format("%{:02X}", c);
    return result;
}

namespace {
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
    text = replaceAll(std::move(text), "&lt;", "<");
    text = replaceAll(std::move(text), "&gt;", ">");
    text = replaceAll(std::move(text), "&quot;", "\"");
    text = replaceAll(std::move(text), "&apos;", "'");
    replaceCodes(text);
    text = replaceAll(std::move(text), "&amp;", "&");
    return text;
}

std::string cleanHTML(std::string text) {
    constexpr std::pair<std::string_view, std::string_view> signs[] = {{"&amp;", "&"}, {"&#151;", "-"}, {"&#146;", "'"},
        {"&#147;", "\""}, {"&#148;", "\""}, {"&#150;", "-"}, {"&#160;", " "}, {"<br>", "\n"}, {"<br/>", "\n"},
        {"<br />", "\n"}, {"</p>", "\n"}, {"\r", "\n"}};
    for (auto [from, to] : signs) text = replaceAll(std::move(text), from, to);
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at) {
        size_t end = text[at] == '<' ? text.find('>', at) : text.npos;
        if (end != text.npos)
            at = end;
        else if (text[at] != '\n' || (!plain.empty() && plain.back() != '\n'))
            plain += text[at];
    }
    if (plain.ends_with('\n')) plain.pop_back();
    return plain;
}

std::string randomString(int length) {
    std::string text;
    while (int(text.size()) < length) text += char(randomly->whole(' ', '~'));
    return text;
}
