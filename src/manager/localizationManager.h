#pragma once
#include <string>
#include <unordered_map>

#include "platform/callback.h"
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// The text of a key in the player's language: _S("games.locked_desc", {{"level", 12}}) fills "{{level}}". A key without
// a text gives the key itself.
std::string _S(const std::string& key, const Value& params = {});

// The texts of the app and what follows from the player's language.
class LocalizationManager : Scope {
public:
    void init(Callback<> onDone);         // at the start of the app; texts are there when it calls back
    void reload(Callback<> onDone = {});  // what has changed since, or another language
    Listeners<> languageChange;           // for what shows other pictures in another language
    void dispatchLanguageChangeEvent() { languageChange(); }

    std::string getLocaleShort() const;  // "de"; "en" for a language that the app does not speak
    std::string getLocaleLong() const;   // "de_DE"
    std::string getLocaleDate(double time) const;
    // "de_AT" gives "at": which country's edition a device counts as.
    std::string localeLongToShort(const std::string& locale) const;
    // What this edition speaks instead of a language.
    std::string getCheckFallbackLocale(const std::string& locale) const;

    std::string text(const std::string& key, const Value& params) const;

private:
    using Texts = std::unordered_map<std::string, std::string>;
    Texts mapping_;    // key to message
    Texts catalogue_;  // message to text
};
inline Service<LocalizationManager> localizationManager;
