#include "src/manager/deviceConfig.h"

#include "platform/device.h"
#include "platform/plugins.h"
#include "platform/random.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/cdnManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/log.h"

namespace {
// Kept for good: by it the service knows this installation again.
std::string newDeviceId() {
    return std::to_string(10000 + secureNumber(90000)) + std::to_string(static_cast<long long>(loop->epoch()));
}
}  // namespace

void DeviceConfig::initDevice(Callback<> done) {
    Value about = getDeviceInfo();
    about.set("store", getDeviceLocale());
    connectionManager->initDeviceData(about, [this, done](const Value& answer) {
        registration_ = answer;
        if (auto country = answer["countryCode"]) dataManager->setCountryCode(utf8Lower(country.text()));
        dataManager->setConfig(answer);
        cdnManager->onSuccessCDNInformation(answer, [=] { connectionManager->_handleUpdate(answer, done); });
    });
}

Value DeviceConfig::getDeviceInfo() const {
    return {{"uniqueId", deviceId()}, {"bundleId", dataManager->getBundleId()}, {"version", appConfig->currentVersion},
        {"type", device->info.isAndroid() ? "android" : "ios"}, {"locale", localizationManager->getLocaleLong()},
        {"oneSignalId", dataManager->getLocalConfigValue("onesignaluserid")}};
}

std::string DeviceConfig::deviceId() const {
    if (bridge) {
        if (bridge->getDeviceId().empty()) bridge->setDeviceId(newDeviceId());
        return bridge->getDeviceId();
    }
    Value kept = dataManager->loadTable("______deviceId");
    if (!kept["uUId"]) {
        kept = {{"uUId", newDeviceId()}};
        dataManager->storeTable("______deviceId", kept);
    }
    return kept["uUId"].text();
}

std::string DeviceConfig::getDeviceLocale() const {
    return localizationManager->localeLongToShort(bridge ? bridge->getSpecialLocale() : appConfig->simulatorCountry);
}

double DeviceConfig::totalDeviceMemory() {
    if (!bridge) return appConfig->simulatorMinDeviceMemory;
    if (memory_ != -1) return memory_;
    auto known = dataManager->getLocalConfigValue("totalDeviceMemory").number();
    if (known) return memory_ = *known;
    memory_ = bridge->getTotalDeviceMemory();
    std::string label = memory_ == -1 ? "unkonwn" : Value(memory_).text();  // spelled as the reports have it
    googleAnalyticsManager->trackEvent("User Status", "Total Device-Memory", label, 0);
    dataManager->setLocalConfigValue("totalDeviceMemory", memory_);
    return memory_;
}

int DeviceConfig::getConnectionType() const {
    int type = bridge ? bridge->getConnectionType() : device->info.connectionType;
    __d("getConnectionType", type);
    return type;
}

void DeviceConfig::hideSystemStatusBarUI() const {
    device->statusBar = false;
    if (device->info.isAndroid() && !device->immersive && bridge)
        guarded("hideSystemUI", [] { bridge->hideSystemUI(); });
}
