#pragma once
#include <optional>
#include <set>
#include <string>

#include "platform/display.h"
#include "platform/value.h"

// ---- numbers and times as the player reads them

struct NumberStyle {
    int decimals = 0;
    std::string prefix = {};
    std::string negative = "-";  // "()" puts the whole between them
};
std::string formatNumber(const Value& number, const NumberStyle& how = {});  // 1234567.5 gives "1 234 568", absent "0"
std::string comma_value(std::string digits);                                 // "-1234" gives "-1 234"
std::string timeToClock(double seconds, bool minutesOnly = false);           // "25:00:00", "62:05"
std::string timeToClockSmall(double seconds);                                // "59:59", from an hour on "01:00"
std::string localTime(double seconds, const char* format);  // as strftime writes it, in the device's time zone

// "24.12.2026 18:00:00" in the device's time zone, as seconds since 1970. The year 0000 is the present one. What is no
// such date gives nothing, and the player is told once.
std::optional<double> datetotime(const std::string& text);
struct UnreadableDates {
    std::set<std::string> told;
};
inline Service<UnreadableDates> unreadableDates;

// ---- texts from and for the web

std::string unescape(std::string text);   // "&lt;" gives "<"
std::string urlEncode(std::string text);  // all but letters and digits
std::string cleanHTML(std::string text);  // without tags, a line for each paragraph
std::string randomString(int length = 1);

// ---- texts on the screen

// Changes the size of the letters until the text is about as wide as the limit; it never grows beyond size 14.
void scaleText(const Ref<Text>& text, double limit, bool noGrow = false);
void setTextWithScale(const Ref<Text>& text, const std::string& content, double limit);

// Counts a text up by an amount. Whoever writes the text or counts it anew ends the count.
void showScore(const Ref<Text>& text, double amount, Millis time, double base = 0, double fitWidth = 0);
void stopScore();  // all of these show their total

struct CountUp {
    std::optional<double> start = {};  // none: from the number that the text shows
    double fitWidth = 0;
    Easing easing = inExpo;
    Ref<Text> mirror = {};  // shows the same, such as a shadow
    std::string prefix = {}, suffix = {};
};
void showScore2(const Ref<Text>& text, double target, Millis time, const CountUp& how = {});

// The content runs through the text, so many letters at a time, until somebody else writes it.
void labelTicker(const Ref<Text>& text, const std::string& content, int letters);
void clearLabelTicker(const Ref<Text>& text);
