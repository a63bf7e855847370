#include "service/files.h"

#include <sstream>

#include "platform/files.h"

namespace service {

std::string serviceFolder() { return SERVICE_FOLDER; }

Value readRecord(const std::string& path) { return Value::parse(readFile(serviceFolder() + "/" + path).value_or("")); }

std::vector<std::map<std::string, std::string>> readTable(const std::string& path) {
    std::istringstream lines(readFile(serviceFolder() + "/" + path).value_or(""));
    auto cells = [](const std::string& line) {
        std::vector<std::string> cells;
        std::istringstream rest(line);
        for (std::string cell; std::getline(rest, cell, '\t');) cells.push_back(cell);
        return cells;
    };
    std::string line;
    std::getline(lines, line);
    auto names = cells(line);
    std::vector<std::map<std::string, std::string>> rows;
    while (std::getline(lines, line)) {
        auto row = cells(line);
        row.resize(names.size());
        auto& record = rows.emplace_back();
        for (size_t i = 0; i < names.size(); i++) record[names[i]] = row[i];
    }
    return rows;
}

}  // namespace service
