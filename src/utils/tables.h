#pragma once
#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/random.h"
#include "platform/value.h"

// "a::b" at "::" gives "a", "b". Empty parts count, but not the one at the very start or end.
std::vector<std::string> split(std::string_view text, std::string_view separator);
// The runs between any of these characters: "1.2..3" at "." gives "1", "2", "3".
std::vector<std::string> splitString(std::string_view text, std::string_view separators = " \t\r\n\v\f");
// "3.7.22" and "3_7_22" give 3007022, so that versions can be compared.
int versionNumber(std::string_view version);

inline size_t charCount(std::string_view text, char character) {
    return size_t(std::count(text.begin(), text.end(), character));
}

inline bool checkBetweenNumbers(double low, double value, double high) { return low <= value && value <= high; }

// Absent in an empty list.
inline std::optional<double> getTableMinValue(std::span<const double> list) {
    return list.empty() ? std::nullopt : std::optional(std::ranges::min(list));
}
inline std::optional<double> getTableMaxValue(std::span<const double> list) {
    return list.empty() ? std::nullopt : std::optional(std::ranges::max(list));
}
// Where the first one stands that has this value.
inline std::optional<size_t> getTableFieldNumberByValue(std::span<const double> list, double value) {
    auto found = std::ranges::find(list, value);
    return found == list.end() ? std::nullopt : std::optional(size_t(found - list.begin()));
}

// By a number that each record holds; equal ones stay in their order.
void sortTableBy(std::vector<Value>& records, std::string_view field, bool descending = false);

template <class T>
std::vector<T> shuffleTable(std::vector<T> items) {
    for (size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[size_t(randomly->whole(0, int(i) - 1))]);
    return items;
}

// Takes the last one that is equal out of the list.
template <class T>
std::optional<T> removeFromTable(std::vector<T>& items, const std::type_identity_t<T>& value) {
    auto last = std::find(items.rbegin(), items.rend(), value);
    if (last == items.rend()) return {};
    T found = std::move(*last);
    items.erase(std::next(last).base());
    return found;
}
