#include "service/content.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>

#include "platform/files.h"
#include "service/files.h"
#include "service/world.h"
#include "service/zip.h"

namespace service {

namespace {
std::string typeOf(const std::string& path) {
    static const std::map<std::string, std::string> types = {{".png", "image/png"}, {".jpg", "image/jpeg"},
        {".json", "application/json"}, {".css", "text/css"}, {".js", "text/javascript"},
        {".html", "text/html; charset=UTF-8"}, {".ini", "text/plain"}, {".zip", "application/zip"},
        {".svg", "image/svg+xml"}, {".mp3", "audio/mpeg"}, {".tsv", "text/tab-separated-values; charset=UTF-8"}};
    auto found = types.find(std::filesystem::path(path).extension());
    return found == types.end() ? "application/octet-stream" : found->second;
}

// Changes whenever the file does; "" when there is none.
std::string tagOf(const std::string& path) {
    struct stat info;
    if (stat(path.c_str(), &info) != 0 || !S_ISREG(info.st_mode)) return "";
    char tag[40];
    std::snprintf(tag, sizeof tag, "%llx-%llx", (unsigned long long)(info.st_size),
        (unsigned long long)(info.st_mtim.tv_sec * 1'000'000 + info.st_mtim.tv_nsec / 1'000));
    return tag;
}

// All pictures below a folder, by their names there.
std::vector<std::string> picturesIn(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code none;
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder, none))
        if (entry.path().extension() == ".png") names.push_back(entry.path().string().substr(folder.size() + 1));
    std::sort(names.begin(), names.end());
    return names;
}

// Zip packages hold the pictures of one density: "multiwheel2x" those of multiwheel/ whose names end in "@2x".
std::map<std::string, std::string> packed(const std::string& art, std::string feature) {
    std::string suffix;
    if (feature.ends_with("2x") || feature.ends_with("4x")) {
        suffix = "@" + feature.substr(feature.size() - 2);
        feature.resize(feature.size() - 2);
    }
    std::map<std::string, std::string> files;
    for (auto& name : picturesIn(art + "/" + feature)) {
        auto stem = name.substr(0, name.size() - 4);
        bool fits = suffix.empty() ? !stem.ends_with("@2x") && !stem.ends_with("@4x") : stem.ends_with(suffix);
        if (fits) files[feature + "/" + name] = art + "/" + feature + "/" + name;
    }
    return files;
}

// What the app was shipped with, for screens that can show more; without what it has in that density already or gets in
// the package of a feature.
std::map<std::string, std::string> highResolution(const std::string& art) {
    constexpr const char* elsewhere[] = {"content/", "assets/", "advpaylayer/", "bigwinner/", "multiwheel/",
        "roadtovegas", "scrapbook/", "magiccard1pack/", "magiccard2pack/"};
    std::map<std::string, std::string> files;
    for (auto& name : picturesIn(art)) {
        bool comesElsewhere = name.find("splashscreen/") != name.npos ||  // also those of the editions
                              std::ranges::any_of(elsewhere, [&](auto folder) { return name.starts_with(folder); });
        if (name.ends_with("@4x.png") && !comesElsewhere) files["hd_assets/" + name] = art + "/" + name;
    }
    return files;
}

// The first word names the page, which reads the rest by itself: "game/moonhowl" is game.html.
std::string pageFile(const std::string& name) {
    auto word = name.substr(0, name.find('/'));
    return word.find('.') == word.npos ? word + ".html" : word;
}

// Of the app that the configuration speaks of: "3_7_22" is 3007022.
std::string versionNumber() {
    Value config = readRecord("world/config.json");
    int main = 0, minor = 0, patch = 0;
    std::sscanf(config["config"]["currentVersion"].text().c_str(), "%d_%d_%d", &main, &minor, &patch);
    return std::to_string(main * 1'000'000 + minor * 1'000 + patch);
}
}  // namespace

GameService::HttpAnswer fileAnswer(
    const std::string& method, const std::string& type, const std::string& tag, const std::string& body) {
    return {
        .headers = {{"Content-Type", type}, {"Content-Length", std::to_string(body.size())}, {"ETag", '"' + tag + '"'}},
        .body = method == "HEAD" ? "" : body};
}

GameService::HttpAnswer Content::answer(const std::string& method, const std::string& path) {
    if (path.find("..") != path.npos) return {.status = 404};
    auto after = [&path](const std::string& root) { return path.starts_with(root) ? path.substr(root.size()) : ""; };
    auto art = folder_ + "/art";

    if (auto name = after("/production/assetfeatures/"); name.ends_with(".zip"))
        return package(method, packed(art, name.substr(0, name.size() - 4)));
    if (path.starts_with("/production/asset4x/") && path.ends_with("_" + versionNumber() + ".zip"))
        return package(method, highResolution(art));

    std::string place;
    if (auto name = after("/production/"); !name.empty()) place = art + "/content/" + name;
    if (path == "/production/cv.json") place = folder_ + "/cv.json";
    if (auto name = after("/mobile/app/localization/"); !name.empty()) place = folder_ + "/texts/" + name;
    if (auto name = after("/pages/"); !name.empty()) place = serviceFolder() + "/pages/" + pageFile(name);
    if (auto name = after("/sounds/"); !name.empty()) place = folder_ + "/sounds/pages/" + name;
    if (auto name = after("/img/"); !name.empty()) place = art + "/content/img/" + name;
    if (place.ends_with(".jpg")) place.replace(place.size() - 3, 3, "png");  // all pictures are drawn as PNG
    if (tagOf(place).empty() && !after("/img/avatars/").empty()) place = art + "/content/img/avatars/big/5.png";
    auto tag = tagOf(place);
    return tag.empty() ? GameService::HttpAnswer{.status = 404}
                       : fileAnswer(method, typeOf(place), tag, readFile(place).value_or(""));
}

// Packages are made when somebody asks for them, and again when one of their pictures has changed.
GameService::HttpAnswer Content::package(const std::string& method, const std::map<std::string, std::string>& files) {
    if (files.empty()) return {.status = 404};
    std::string tags;
    for (auto& [name, place] : files) tags += name + tagOf(place);
    auto tag = digest(tags);
    auto& [madeOf, zip] = packages_[files.begin()->first];
    if (madeOf != tag) zip = makeZip(files), madeOf = tag;
    return fileAnswer(method, "application/zip", tag, zip);
}

std::string Content::tag() const { return digest(readFile(folder_ + "/cv.json").value_or("")).substr(0, 12); }

}  // namespace service
