// Files: the content network, texts, player pictures and the pages of web views.
#include <sys/stat.h>

#include <filesystem>
#include <optional>

#include "service/files.h"
#include "service/world.h"

namespace service {

namespace {
std::string typeOf(const std::string& path) {
    static const std::map<std::string, std::string> types = {{".png", "image/png"},
                                                             {".jpg", "image/jpeg"},
                                                             {".json", "application/json"},
                                                             {".zip", "application/zip"},
                                                             {".css", "text/css"},
                                                             {".js", "text/javascript"},
                                                             {".html", "text/html; charset=UTF-8"},
                                                             {".ini", "text/plain"},
                                                             {".mo", "application/octet-stream"},
                                                             {".svg", "image/svg+xml"}};
    auto found = types.find(std::filesystem::path(path).extension());
    return found == types.end() ? "application/octet-stream" : found->second;
}

// Changes whenever the file does; "" when there is none.
std::string tagOf(const std::string& path) {
    struct stat info;
    if (stat(path.c_str(), &info) != 0 || !S_ISREG(info.st_mode)) return "";
    char tag[40];
    std::snprintf(tag, sizeof tag, "%llx-%llx", (unsigned long long)info.st_size,
                  (unsigned long long)(info.st_mtim.tv_sec * 1'000'000 + info.st_mtim.tv_nsec / 1'000));
    return tag;
}

GameService::HttpAnswer good(const std::string& method, std::string type, std::string tag, std::string body) {
    GameService::HttpAnswer answer;
    answer.headers = {{"Content-Type", std::move(type)}, {"Content-Length", std::to_string(body.size())}};
    if (!tag.empty()) answer.headers["ETag"] = '"' + tag + '"';
    if (method != "HEAD") answer.body = std::move(body);
    return answer;
}
}  // namespace

// Where a file of the content network, a text or a page lies on this machine.
std::string World::placeOf(const std::string& path) const {
    auto below = [&path](const std::string& root) {
        return path.starts_with(root) ? std::optional(path.substr(root.size())) : std::nullopt;
    };
    if (auto name = below("/production/")) return options.content + "/art/content/" + *name;
    if (auto name = below("/mobile/app/localization/")) return options.content + "/texts/" + *name;
    if (below("/pages/game/")) return serviceFolder() + "/pages/game.html";
    return below("/pages/") ? serviceFolder() + path : "";
}

GameService::HttpAnswer World::file(const std::string& method, const std::string& path) {
    if (path.find("..") != path.npos) return {.status = 404};
    auto place = placeOf(path);
    auto tag = tagOf(place);
    if (tag.empty()) return {.status = 404};
    return good(method, typeOf(place), tag, readFile(place));
}

Value World::contentInfo() { return {{"cdn", options.address}}; }

}  // namespace service
