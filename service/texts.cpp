// What the service says, in the language of whoever reads it. Pages load the same table.
#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
using Row = std::map<std::string, std::string>;

const std::map<std::string, Row>& table() {
    static const auto rows = [] {
        std::map<std::string, Row> rows;
        for (auto& row : readTable("pages/texts.tsv")) rows[row["key"]] = row;
        return rows;
    }();
    return rows;
}

std::string spaced(double number) {  // "1 000 000"
    auto text = numberText(std::floor(number));
    for (size_t at = text.size(); at > 3;) text.insert(at -= 3, " ");
    return text;
}
}  // namespace

std::string say(const Player& reader, const std::string& key, const Value& values) {
    auto row = table().find(key);
    if (row == table().end()) return key;
    auto column = row->second.find(reader.locale.substr(0, 2));
    std::string text = column == row->second.end() ? row->second.at("en") : column->second;
    for (auto& [name, value] : values.fields()) {
        std::string filling = value.isRecord()   ? say(reader, value["say"].text())
                              : value.isNumber() ? spaced(value.number(0))
                                                 : value.text();
        text = replaceAll(std::move(text), "{{" + name + "}}", filling);
    }
    return text;
}

std::string titleOf(const Player& reader, const Player& player) {
    int reached = 1;
    for (int level : {10, 20, 30, 45, 70})
        if (player.level >= level) reached = level;
    return say(reader, "title." + std::to_string(reached));
}

std::string pageFor(const World& world, const Player& reader, const std::string& page) {
    return world.url("/pages/" + page + (page.find('?') == page.npos ? "?" : "&") + "locale=" + reader.locale);
}

}  // namespace service
