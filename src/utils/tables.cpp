#include "src/utils/tables.h"

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    if (text.starts_with(separator)) text.remove_prefix(separator.size());
    while (!text.empty()) {
        auto end = std::min(text.find(separator), text.size());
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + separator.size(), text.size()));
    }
    return parts;
}

std::vector<std::string> splitString(std::string_view text, std::string_view separators) {
    std::vector<std::string> parts;
    for (size_t from = text.find_first_not_of(separators); from != text.npos;) {
        auto end = std::min(text.find_first_of(separators, from), text.size());
        parts.emplace_back(text.substr(from, end - from));
        from = text.find_first_not_of(separators, end);
    }
    return parts;
}

int versionNumber(std::string_view version) {
    auto parts = splitString(version, "._");
    parts.resize(3);
    return int(Value(parts[0]).whole() * 1'000'000 + Value(parts[1]).whole() * 1'000 + Value(parts[2]).whole());
}

void sortTableBy(std::vector<Value>& records, std::string_view field, bool descending) {
    std::stable_sort(records.begin(), records.end(), [&](const Value& a, const Value& b) {
        double first = a[field].number(0), second = b[field].number(0);
        return descending ? first > second : first < second;
    });
}
