#include "src/manager/localizationManager.h"

#include <algorithm>

#include "platform/device.h"

std::string _S(const std::string& key, const Value& params) { return localizationManager->text(key, params); }

std::string LocalizationManager::text(const std::string& key, const Value& params) const {
    if (mapping_.empty()) return key;
    std::string name = key;
    std::replace(name.begin(), name.end(), '-', '_');
    auto message = mapping_.find(name);
    if (message == mapping_.end()) {
        reports->add("missing", {{"text", name}});
        return name;
    }
    auto found = catalogue_.find(message->second);
    std::string text = found == catalogue_.end() ? message->second : found->second;
    for (auto& [param, value] : params.fields()) {
        std::string place = "{{" + param + "}}", filling = value.text();
        for (size_t at = 0; (at = text.find(place, at)) != text.npos; at += filling.size())
            text.replace(at, place.size(), filling);
    }
    return text;
}

void LocalizationManager::init(Callback<> onDone) { after(0ms, onDone); }
void LocalizationManager::reload(Callback<> onDone) { after(0ms, onDone); }

std::string LocalizationManager::getLocaleShort() const { return "en"; }
std::string LocalizationManager::getLocaleLong() const { return "en_GB"; }
std::string LocalizationManager::getLocaleDate(double) const { return ""; }
std::string LocalizationManager::localeLongToShort(const std::string& locale) const { return locale.substr(0, 2); }
std::string LocalizationManager::getCheckFallbackLocale(const std::string& locale) const { return locale; }
