#pragma once
#include <map>
#include <string>

namespace service {

std::string makeZip(const std::map<std::string, std::string>& files);  // name in the archive → file

}  // namespace service
