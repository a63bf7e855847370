#pragma once
#include <functional>
#include <source_location>

#include "platform/service.h"
#include "platform/value.h"

enum LogLevel { LOG_ERROR = 1, LOG_WARN, LOG_INFO, LOG_DEBUG };

// What this build may print. Errors always appear.
struct LogRules {
    bool permitted = false;
    bool withPlace = true;  // "[shopLayer.cpp]:12 > …" instead of the message alone
};
inline Service<LogRules> logRules;

// A value together with the line of code that logs it.
struct Logged {
    Value value;
    std::source_location where;
    template <class T>
    requires std::is_constructible_v<Value, T> Logged(
        const T& value, std::source_location where = std::source_location::current())
        : value(value), where(where) {}
};

// Lists and records are printed with all that they hold. Never log a password, a token or the query of an address.
void __log(const Logged& message, LogLevel level = LOG_INFO);

// Each value on a line of its own, up to the first absent one.
template <LogLevel level, class... More>
void logEach(const Logged& first, const More&... more) {
    bool go = bool(first.value);
    if (go) __log(first, level);
    ((go = go && Value(more), go ? __log({Value(more), first.where}, level) : void()), ...);
}
template <class... More>
void __d(const Logged& first, const More&... more) {
    logEach<LOG_DEBUG>(first, more...);
}
template <class... More>
void __i(const Logged& first, const More&... more) {
    logEach<LOG_INFO>(first, more...);
}
template <class... More>
void __w(const Logged& first, const More&... more) {
    logEach<LOG_WARN>(first, more...);
}

// Printed in every build, all on one line.
void logAlways(std::initializer_list<Value> values);
template <class... Values>
void __e(const Values&... values) {
    logAlways({Value(values)...});
}

template <class... Values>
void __ERROR(const Values&... values) {
    __e(values...);
}

void __dumpTable(const Value& table, const std::string& indent = "-", int depth = 5);

void __list(const Value& table, const std::string& indent = "");  // with all that it holds, a tab for each level

// What came of a call that may fail: an error is printed with the label. Gives whether it went well.
bool __logPCall(const std::string& label, bool ok, const Value& error);

// Also goes to the device's own error log.
void __logError(const std::string& text);

// What the app tells a plug-in of the device. An error in there is logged with the label and costs nobody anything:
// false.
bool guarded(const char* label, const std::function<void()>& call);
