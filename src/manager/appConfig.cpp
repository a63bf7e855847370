#include "src/manager/appConfig.h"

#include "platform/device.h"
#include "platform/files.h"
#include "src/utils/log.h"

namespace {
struct Row {
    const char *serviceUrl, *bundleId;
    bool release, permitLog, sandbox;
};
constexpr auto orlisk = "app.casino.orlisk", palvane = "group.casino.palvane",
               live = "https://service.kelvaro.example/", livePalvane = "https://service.palvane.example/";
constexpr Row rows[] = {
    {"https://staging.kelvaro.example/", orlisk, false, true, true},
    {live, orlisk, true, true, false},
    {live, orlisk, true, false, false},  // the store's
    {"http://127.0.0.1:8080/service/", orlisk, false, true, true},
    {livePalvane, AppConfig::universalPalvaneId, true, false, false},  // the store's
    {livePalvane, AppConfig::universalPalvaneId, false, true, false},
    {livePalvane, palvane, false, true, false},
    {"https://staging2.kelvaro.example/", orlisk, false, true, true},
};
}  // namespace

AppConfig::AppConfig() { initAppSettings(device->info.buildNumber); }

void AppConfig::initAppSettings(int number) {
    auto& info = device->info;
    auto& row = rows[std::clamp(number, 1, int(std::size(rows))) - 1];
    build = number;
    isReleaseBuild = row.release;
    permit_log = row.permitLog;
    paymentSandbox = row.sandbox;
    serviceUrl = info.serviceUrl.empty() ? row.serviceUrl : info.serviceUrl;
    cdnFallbackUrl = info.contentUrl.empty() ? "http://127.0.0.1:8080/" : info.contentUrl;
    currentVersion = info.isSimulator() ? "3.7.22" : info.appVersion;
    defaultBundleId = row.bundleId;
    isSilenced_ |= !permit_log;
    *logRules = {.permitted = !isSilenced_, .withPlace = !isReleaseBuild};
}

std::vector<AppConfig::BuildRow> AppConfig::buildRows() {
    std::vector<BuildRow> all;
    for (auto& row : rows) all.push_back({row.serviceUrl, row.sandbox});
    return all;
}

Value AppConfig::getSetting(std::string_view path) const {
    return loadTable("settings.json", Folder::resources).at(path);
}
