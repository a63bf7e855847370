#pragma once
#include <map>
#include <string>
#include <vector>

#include "platform/value.h"

namespace service {

std::string serviceFolder();                // where world/ and pages/ lie
Value readRecord(const std::string& path);  // of a JSON file there
// A table there: one record for each line, by the names in the first line.
std::vector<std::map<std::string, std::string>> readTable(const std::string& path);

}  // namespace service
