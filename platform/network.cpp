#include "platform/network.h"

#include "platform/unicode.h"

std::string HttpReply::header(std::string_view name) const {
    for (auto& [key, value] : headers)
        if (utf8Lower(key) == utf8Lower(name)) return value;
    return "";
}
