#include "src/utils/catalogue.h"

#include <algorithm>
#include <cctype>
#include <cstdint>

#include "src/utils/log.h"

namespace {
Texts refuse(const char* reason) {
    __w(reason);
    return {};
}

bool isKeySign(unsigned char sign) { return std::isalnum(sign) || sign == '_' || sign == '|'; }

// The name in "[name]"; "" when the line is no such header.
std::string_view sectionName(std::string_view line) {
    if (line.size() < 3 || line.front() != '[' || line.back() != ']') return "";
    auto name = line.substr(1, line.size() - 2);
    return name.find_first_of("[]") == name.npos ? name : "";
}
}  // namespace

Texts readTextMapping(std::string_view ini) {
    Texts texts;
    std::string section;
    while (!ini.empty()) {
        auto line = ini.substr(0, ini.find('\n'));
        ini.remove_prefix(std::min(line.size() + 1, ini.size()));
        if (auto name = sectionName(line); !name.empty()) {
            section = name;
            continue;
        }
        auto keyEnd = std::ranges::find_if_not(line, isKeySign);
        auto equals = std::find_if_not(keyEnd, line.end(), [](unsigned char sign) { return std::isspace(sign); });
        if (keyEnd == line.begin() || line.end() - equals < 2 || *equals != '=') continue;
        if (section.empty()) return refuse("text mapping: an entry without a section");
        texts[section + "." + std::string(line.begin(), keyEnd)] = std::string(equals + 1, line.end());
    }
    return texts;
}

Texts readCatalogue(std::string_view mo) {
    bool little = mo.starts_with("\xde\x12\x04\x95"), big = mo.starts_with("\x95\x04\x12\xde");
    if (!little && !big) return refuse("no valid mo-file");
    auto number = [&](size_t at) {
        uint32_t n = 0;
        for (size_t i = 0; i < 4; ++i) n = n << 8 | uint8_t(mo[at + (little ? 3 - i : i)]);
        return size_t(n);
    };
    if (mo.size() < 20) return refuse("mo-file: cut off");
    if (number(4) != 0) return refuse("unsupported version");
    size_t count = number(8), messages = number(12), translations = number(16);
    if (std::max(messages, translations) + 8 * count > mo.size()) return refuse("mo-file: cut off");
    bool isWhole = true;
    auto text = [&](size_t entry) {
        size_t length = number(entry), at = number(entry + 4);
        isWhole = isWhole && at + length <= mo.size();
        return std::string(mo.substr(std::min(at, mo.size()), length));
    };
    Texts texts;
    for (size_t i = 0; i < count; ++i) texts[text(messages + 8 * i)] = text(translations + 8 * i);
    return isWhole ? texts : refuse("mo-file: cut off");
}
