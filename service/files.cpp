#include "service/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

namespace service {

std::string serviceFolder() { return SERVICE_FOLDER; }

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::stringstream content;
    content << file.rdbuf();
    return content.str();
}

bool writeFile(const std::string& path, const std::string& content) {
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    size_t done = 0;
    while (done < content.size()) {
        auto step = write(file, content.data() + done, content.size() - done);
        if (step <= 0) break;
        done += size_t(step);
    }
    return close(file) == 0 && done == content.size();
}

std::vector<std::map<std::string, std::string>> readTable(const std::string& path) {
    std::istringstream lines(readFile(serviceFolder() + "/" + path));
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
