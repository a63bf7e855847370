#include "src/manager/localizationManager.h"

#include <algorithm>
#include <iterator>

#include "platform/device.h"
#include "platform/files.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/dataManager.h"
#include "src/manager/persistantManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"

namespace {
struct Language {
    std::string shortCode, longCode;
    const char* date;
};
const Language& languageOf(const std::string& code) {
    static const Language all[] = {
        {"en", "en_GB", "%d/%m/%Y"},
        {"de", "de_DE", "%d.%m.%Y"},
        {"pl", "pl_PL", "%d.%m.%Y"},
        {"tr", "tr_TR", "%d.%m.%Y"},
        {"es", "es_ES", "%d/%m/%Y"},
        {"ru", "ru_RU", "%d.%m.%Y"},
        {"fr", "fr_FR", "%d-%m-%Y"},
        {"it", "it_IT", "%d/%m/%Y"},
        {"nl", "nl_NL", "%d-%m-%Y"},
    };
    auto found = std::ranges::find(all, code, &Language::shortCode);
    return found == std::end(all) ? all[0] : *found;
}

const std::string mappingFile = "textmapping.ini";
std::string catalogueFile(const std::string& locale) { return locale + "/default.mo"; }

std::string addressOf(const std::string& file) { return appConfig->cdnFallbackUrl + "mobile/app/localization/" + file; }

using Reader = Texts (*)(std::string_view);
Texts read(const std::string& path, Reader reader) {
    return path.empty() ? Texts() : reader(readFile(path).value_or(""));
}

// The copy of an earlier time, or the one that the app was shipped with.
Texts readWithoutRequest(const std::string& file, Reader reader) {
    auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(addressOf(file));
    Texts texts = cached ? read(cached->file, reader) : Texts();
    return texts.empty() ? read(files->path("fallback/" + file, Folder::resources), reader) : texts;
}

// One that ends in its first section is only the beginning of a file.
Texts readMapping(std::string_view ini) {
    Texts mapping = readTextMapping(ini);
    auto section = [](auto& entry) { return entry.first.substr(0, entry.first.find('.')); };
    bool whole = std::ranges::any_of(mapping, [&](auto& entry) { return section(entry) != section(*mapping.begin()); });
    return whole ? mapping : Texts();
}
}  // namespace

std::string _S(const std::string& key, const Value& params) { return localizationManager->text(key, params); }

std::string _(const std::string& message, const Value& params) {
    auto& catalogue = localizationManager->catalogue_;
    auto found = catalogue.find(message);
    std::string text = found == catalogue.end() ? message : found->second;
    for (auto& [param, value] : params.fields()) text = replaceAll(std::move(text), "{{" + param + "}}", value.text());
    // With a Hebrew or Arabic name in it, it still begins at the left, as all languages of the app do.
    auto isOther = [](auto& letter) { return isLeftward(utf8Code(letter)); };
    constexpr auto fromTheLeft = "\u200e";
    return !params.empty() && std::ranges::any_of(utf8Chars(text), isOther) ? fromTheLeft + text : text;
}

std::string capitals(std::string text) {
    if (localizationManager->getLocaleShort() == "tr") text = replaceAll(std::move(text), "i", "İ");
    return utf8Upper(text);
}

std::string percentText(double value) { return _S("general.percent", {{"value", formatNumber(value)}}); }

const std::string* LocalizationManager::messageOf(std::string key) const {
    std::ranges::replace(key, '-', '_');
    auto parts = splitString(key, ".");  // what comes after the second one is for the reader of the code
    auto found = parts.size() < 2 ? mapping_.end() : mapping_.find(parts[0] + "." + parts[1]);
    return found == mapping_.end() ? nullptr : &found->second;
}

std::string LocalizationManager::text(const std::string& key, const Value& params) const {
    if (mapping_.empty()) return key;
    auto* message = messageOf(key);
    if (!message) {
        std::string name = key;
        std::ranges::replace(name, '-', '_');
        reports->add("missing", {{"text", name}});
        return name;
    }
    return _(*message, params);
}

void LocalizationManager::init(Callback<> onDone) {
    every(10min, [this] { reload(); });
    reload(std::move(onDone));
}

void LocalizationManager::reload(Callback<> onDone) {
    auto left = std::make_shared<int>(2);
    auto done = [=] {
        if (--*left == 0) onDone();
    };
    auto fetch = [](const std::string& file, Callback<const std::string&> arrived) {
        persistantManager->getPersistentFileASync(
            {.address = addressOf(file), .useRuntimeCache = true, .timeout = 5s}, std::move(arrived));
    };
    fetch(mappingFile, owned([=, this](const std::string& file) {
        takeMapping(file);
        done();
    }));
    std::string locale = getLocaleLong();
    fetch(catalogueFile(locale), owned([=, this](const std::string& file) {
        if (locale == getLocaleLong()) takeCatalogue(file, locale);
        done();
    }));
}

// What is no whole file changes nothing, unless there is nothing yet. Once out of the cache it is fetched anew.
void LocalizationManager::takeMapping(const std::string& file) {
    Texts mapping = read(file, readMapping);
    if (mapping.empty() && !file.empty()) persistantManager->deletePersistFile(addressOf(mappingFile));
    if (mapping.empty() && mapping_.empty()) mapping = readWithoutRequest(mappingFile, readMapping);
    if (!mapping.empty()) mapping_ = std::move(mapping);
}

void LocalizationManager::takeCatalogue(const std::string& file, const std::string& locale) {
    Texts catalogue = read(file, readCatalogue);
    if (catalogue.empty() && !file.empty()) persistantManager->deletePersistFile(addressOf(catalogueFile(locale)));
    if (catalogue.empty() && language_ != locale) catalogue = readWithoutRequest(catalogueFile(locale), readCatalogue);
    if (catalogue.empty()) return;
    catalogue_ = std::move(catalogue);
    language_ = locale;
}

std::string LocalizationManager::getLocaleShort() const { return languageOf(dataManager->getLocale()).shortCode; }
std::string LocalizationManager::getLocaleLong() const { return languageOf(dataManager->getLocale()).longCode; }

std::string LocalizationManager::getLocaleDate(double time) const {
    return localTime(time, languageOf(dataManager->getLocale()).date);
}

std::string LocalizationManager::localeLongToShort(const std::string& locale) const {
    std::string lower = utf8Lower(locale);
    if (lower == "de_at" || lower == "de_ch") return lower.substr(3);
    if (auto end = lower.find('_'); end != lower.npos) return lower.substr(0, end);
    bool known = lower == "at" || lower == "ch" || languageOf(lower).shortCode == lower;
    return known ? lower : locale;
}

std::string LocalizationManager::getCheckFallbackLocale(const std::string& locale) const {
    return dataManager->isPalvaneApp() && locale != "nl" ? "en" : locale;
}
