#pragma once
#include <string>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"
#include "src/utils/catalogue.h"

// The text of a key in the player's language: _S("games.locked_desc", {{"level", 12}}) fills "{{level}}". A key without
// a text gives the key itself.
std::string _S(const std::string& key, const Value& params = {});
// The same for a message, which the keys stand for. One that is not in the catalogue is its own text.
std::string _(const std::string& message, const Value& params = {});

std::string capitals(std::string text);  // as the player's language writes them: "i" becomes "İ" in Turkish
std::string percentText(double value);   // "45%", "45 %" or "%45"

// The texts of the app and what follows from the player's language.
class LocalizationManager : Scope {
public:
    void init(Callback<> onDone);         // once, at the start of the app; the texts are there when it calls back
    void reload(Callback<> onDone = {});  // what has changed since, or another language
    Listeners<> languageChange;           // for what shows other pictures in another language
    void dispatchLanguageChangeEvent() { languageChange(); }

    std::string getLocaleShort() const;  // "de"; "en" for a language that the app does not speak
    std::string getLocaleLong() const;   // "de_DE"
    std::string getLocaleDate(double time) const;
    // "de_AT" gives "at": the country editions for German count as languages of their own.
    std::string localeLongToShort(const std::string& locale) const;
    std::string getCheckFallbackLocale(const std::string& locale) const;  // not every edition speaks every language

    std::string text(const std::string& key, const Value& params) const;
    bool hasText(const std::string& key) const { return messageOf(key); }

private:
    friend std::string _(const std::string& message, const Value& params);
    const std::string* messageOf(std::string key) const;  // none for a key without a text
    void takeMapping(const std::string& file);
    void takeCatalogue(const std::string& file, const std::string& locale);

    Texts mapping_;         // key → message
    Texts catalogue_;       // message → text
    std::string language_;  // of the catalogue
};
inline Service<LocalizationManager> localizationManager;
