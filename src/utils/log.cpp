#include "src/utils/log.h"

#include <fmt/format.h>

#include "platform/plugins.h"

namespace {
constexpr LogLevel threshold = LOG_DEBUG;

bool mayPrint() { return logRules && logRules->permitted; }
void print(const std::string& line) { std::puts(line.c_str()); }

std::string textOf(const Value& value) {
    if (!value) return "nil";
    if (value.kind() == Value::Kind::boolean) return value.isTrue() ? "true" : "false";
    return value.isList() ? "list" : value.isRecord() ? "record" : value.text();
}

void dumpTable(const Value& table, const std::string& indent, int depth) {
    auto dump = [&](const std::string& key, const Value& value) {
        if (!value.isList() && !value.isRecord()) return print(indent + key + " = " + textOf(value));
        print(indent + "[" + key + "]: " + textOf(value));
        if (depth > 0) dumpTable(value, indent + "---", depth - 1);
    };
    for (auto& [key, value] : table.fields()) dump(key, value);
    if (table.isList())
        for (size_t i = 0; i < table.size(); ++i) dump(std::to_string(i), table[i]);
}
}  // namespace

void __log(const Logged& message, LogLevel level) {
    if (!mayPrint() || level > threshold) return;
    std::string text = textOf(message.value);
    if (!logRules->withPlace) return print(text);
    std::string_view file = message.where.file_name();
    file.remove_prefix(file.rfind('/') + 1);
    print(fmt::format("[{}]:{} > {}", file, message.where.line(), text));
    if (message.value.isList() || message.value.isRecord()) __dumpTable(message.value);
}

void logAlways(std::initializer_list<Value> values) {
    std::string line;
    for (auto& value : values) line += (&value == values.begin() ? "" : "\t") + textOf(value);
    print(line);
}

void __dumpTable(const Value& table, const std::string& indent, int depth) {
    if (!mayPrint()) return;
    table ? dumpTable(table, indent, depth) : __log("data parameter is nil");
}

void __list(const Value& table, const std::string& indent) {
    if (!mayPrint()) return;
    auto line = [&](const std::string& key, const Value& value) {
        print(indent + key + "\t" + textOf(value));
        if (value.isList() || value.isRecord()) __list(value, indent + "\t");
    };
    for (auto& [key, value] : table.fields()) line(key, value);
    if (table.isList())
        for (size_t i = 0; i < table.size(); ++i) line(std::to_string(i), table[i]);
}

bool __logPCall(const std::string& label, bool ok, const Value& error) {
    if (!ok) __e("PCALL ERROR", label, error);
    return ok;
}

void __logError(const std::string& text) {
    print("__logError:\n" + text);
    if (!bridge) return print("logError " + text);
    guarded("logErrorReport", [&] { bridge->logErrorReport(text); });
}

bool guarded(const char* label, const std::function<void()>& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) { return __logPCall(label, false, error.what()); } catch (...) {
        return __logPCall(label, false, "unknown error");
    }
}
