#pragma once
#include <map>
#include <string>
#include <vector>

namespace service {

std::string serviceFolder();                                          // where world/ and pages/ lie
std::string readFile(const std::string& path);                        // "" when there is none
bool writeFile(const std::string& path, const std::string& content);  // readable by its owner only

// A table of the service's folder: one record for each line, by the names in the first line.
std::vector<std::map<std::string, std::string>> readTable(const std::string& path);

}  // namespace service
