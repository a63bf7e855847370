#pragma once
#include <string>
#include <string_view>

#include "platform/value.h"

std::string percentEncode(std::string_view text);
std::string percentDecode(std::string_view text);
// Of a query or a form: "name=a+b&to[0]=17&to[]=4" gives {"name": "a b", "to": {"0": 17, "2": 4}}.
Value fieldsOf(std::string_view query);
// Without what may hold secrets: everything from "?" or "#" on. For logs and reports.
std::string withoutQuery(std::string_view url);
std::string resolveUrl(std::string_view base, std::string_view relative);
// Scheme, host and port; "" when it is no such address.
std::string originOf(std::string_view url);
