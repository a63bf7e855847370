#include "platform/address.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "platform/unicode.h"

namespace {
std::string lower(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), [](unsigned char c) { return std::tolower(c); });
    return result;
}

// An address in its pieces: scheme "https", authority "host:8080", path "/a/b", the rest from "?" or "#" on.
struct Address {
    std::string_view scheme, authority, path, rest;
    explicit Address(std::string_view url) {
        size_t end = url.find_first_of("?#");
        if (end != url.npos) rest = url.substr(end), url = url.substr(0, end);
        size_t colon = url.find(':');
        if (colon != url.npos && colon > 0 && std::isalpha(static_cast<unsigned char>(url[0])) &&
            std::all_of(url.begin(), url.begin() + long(colon), isSchemeLetter))
            scheme = url.substr(0, colon), url.remove_prefix(colon + 1);
        if (url.starts_with("//")) {
            size_t slash = std::min(url.find('/', 2), url.size());
            authority = url.substr(2, slash - 2), url.remove_prefix(slash);
        }
        path = url;
    }
    static bool isSchemeLetter(char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || c == '+' || c == '-' || c == '.';
    }
};

std::string withoutDots(std::string_view path) {
    std::vector<std::string_view> kept;
    for (size_t at = 0; at <= path.size();) {
        size_t slash = std::min(path.find('/', at), path.size());
        std::string_view part = path.substr(at, slash - at);
        bool last = slash == path.size();
        if (part == "..") {
            if (kept.size() > 1) kept.pop_back();
            if (last) kept.push_back("");
        } else if (part != "." || last) {
            kept.push_back(part == "." ? "" : part);
        }
        at = slash + 1;
    }
    std::string result;
    for (size_t i = 0; i < kept.size(); ++i) result.append(i ? "/" : "").append(kept[i]);
    return result;
}

int hexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c = char(std::tolower(static_cast<unsigned char>(c)));
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}
}  // namespace

std::string percentEncode(std::string_view text) {
    std::string result;
    for (unsigned char c : text) {
        if (std::isalnum(c) || std::string_view("-_.~").find(char(c)) != std::string_view::npos)
            result += char(c);
        else
            (result += '%') += {"0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
    }
    return result;
}

std::string percentDecode(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        int high = text[i] == '%' && i + 2 < text.size() ? hexDigit(text[i + 1]) : -1;
        int low = high >= 0 ? hexDigit(text[i + 2]) : -1;
        if (low >= 0) i += 2;
        result += low >= 0 ? char(high << 4 | low) : text[i];
    }
    return result;
}

Value fieldsOf(std::string_view query) {
    auto decode = [](std::string_view text) { return percentDecode(replaceAll(std::string(text), "+", " ")); };
    Value all = Value::record();
    while (!query.empty()) {
        std::string_view field = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(field.size() + 1, query.size()));
        size_t sign = field.find('=');
        if (sign == field.npos || sign == 0 || sign + 1 == field.size()) continue;
        std::string name = decode(field.substr(0, sign)), text = decode(field.substr(sign + 1));
        size_t bracket = name.find('[');
        if (bracket == name.npos || !name.ends_with(']')) {
            all.set(name, text);
            continue;
        }
        std::string index = name.substr(bracket + 1, name.size() - bracket - 2);
        name.resize(bracket);
        if (!all[name].isRecord()) all.set(name, Value::record());
        Value list = all[name];
        list.set(index.empty() ? std::to_string(list.size() + 1) : index, text);
    }
    return all;
}

std::string withoutQuery(std::string_view url) { return std::string(url.substr(0, url.find_first_of("?#"))); }

std::string resolveUrl(std::string_view base, std::string_view relative) {
    Address from(base), to(relative);
    if (!to.scheme.empty() || from.scheme.empty()) return std::string(relative);
    std::string start = std::string(from.scheme) + ":";
    if (!to.authority.empty()) return start + std::string(relative);
    start += "//" + std::string(from.authority);
    if (to.path.empty()) {
        std::string_view query = from.rest.substr(0, from.rest.find('#'));
        return start + std::string(from.path).append(to.rest.starts_with('?') ? "" : query).append(to.rest);
    }
    std::string path(to.path);
    if (!path.starts_with('/')) path = std::string(from.path.substr(0, from.path.rfind('/') + 1)) + path;
    if (!path.starts_with('/')) path = "/" + path;
    return start + withoutDots(path).append(to.rest);
}

std::string originOf(std::string_view url) {
    Address address(url);
    std::string scheme = lower(address.scheme);
    bool secure = scheme == "https" || scheme == "wss";
    if (!secure && scheme != "http" && scheme != "ws") return "";
    std::string host = lower(address.authority.substr(address.authority.rfind('@') + 1));
    std::string usual = secure ? ":443" : ":80";
    if (host.ends_with(usual)) host.resize(host.size() - usual.size());
    // A backslash ends the host for some readers and not for others: such an address is nobody's.
    bool strange = std::any_of(
        address.authority.begin(), address.authority.end(), [](unsigned char c) { return c <= ' ' || c == '\\'; });
    return host.empty() || host.starts_with(':') || strange ? "" : scheme + "://" + host;
}
