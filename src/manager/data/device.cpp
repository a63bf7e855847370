// What is kept on the device: settings in one file, tables in one file each.
#include "platform/device.h"

#include <ctime>
#include <map>

#include "platform/files.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/log.h"

DataManager::DataManager() : settings_(::loadTable("localConfig.json", Folder::documents)) {
    if (!settings_.isRecord()) settings_ = Value::record();
}

Value DataManager::getLocalConfigValue(const std::string& key) const {
    return key == "chat" ? Value(lobbyChat) : settings_[key];
}

void DataManager::setLocalConfigValue(const std::string& key, const Value& value) {
    settings_.set(key, value);
    if (!saveTable(settings_, "localConfig.json", Folder::documents)) __w("settings cannot be saved: " + key);
}

void DataManager::countAppStart() { setLocalConfigValue("appStartCounter", getAppStartCounter() + 1); }

int DataManager::getAppStartCounter() const { return int(getLocalConfigValue("appStartCounter").whole()); }

int DataManager::getStartCounter() {
    auto now = std::time_t(loop->epoch());
    std::tm day{};
    localtime_r(&now, &day);
    auto today =
        std::to_string(day.tm_year + 1900) + "-" + std::to_string(day.tm_mon + 1) + "-" + std::to_string(day.tm_mday);
    bool again = getLocalConfigValue("startDate").text() == today;
    int count = again ? int(getLocalConfigValue("startCounter").whole()) + 1 : 1;
    settings_.set("startDate", today);
    setLocalConfigValue("startCounter", count);
    return count;
}

// The rate box comes at the fourth start; who has answered it is asked again after an update, if the service says so.
int DataManager::getAppStartCountForReview() {
    auto next = getLocalConfigValue("nextAppStartCountForReview");
    if (!next) return 4;
    if (!config["reset_feedback_with_new_version"] || getLocalConfigValue("lastReviewVersion").text() == getVersion())
        return int(next.whole());
    int count = int(getLocalConfigValue("appStartCounter").whole(1)) + 4;
    settings_.set("lastReviewVersion", getVersion());
    setLocalConfigValue("nextAppStartCountForReview", count);
    return count;
}

void DataManager::updateNextAppStartCountForReview(bool rated) {
    if (rated) settings_.set("lastReviewVersion", getVersion());
    setLocalConfigValue("nextAppStartCountForReview", rated ? -1 : getAppStartCounter() + 10);
}

std::string DataManager::getLocale() const {
    auto language = getLocalConfigValue("locale").text(device->info.language);
    auto offered = config["languages"];
    if (!offered) return localizationManager->getCheckFallbackLocale(language);
    for (auto& one : offered.items())
        if (one.text() == language) return language;
    return "en";
}

Value DataManager::getSavedTransactions() const {
    auto saved = getLocalConfigValue("paymentTransactions");
    return saved ? saved : Value::list();
}

Value DataManager::getOrientationNoteOnce() const {
    Value note = getLocalConfigValue("orientationNoteOnce");
    return note ? note : false;
}

bool DataManager::getFortuneTutorial() const {
    auto visible = getLocalConfigValue("fortuneTutorial");
    return !visible || visible.isTrue();
}

// ---- tables

namespace {
// What must not lie in a table's file, and the part of the table that holds it. What the secrets are good for nothing
// without lies in both places: either may be lost.
struct Hidden {
    const char* holder;
    std::vector<const char*> fields, copied = {};
};
const Hidden& hiddenIn(const std::string& name) {
    static const std::map<std::string, Hidden> tables{{"session", {"session", {"id"}}},
        {"autologin", {"", {"pass", "token"}, {"email", "lastLoginType"}}}, {"facebook", {"", {"token"}}}};
    static const Hidden none{"", {}};
    auto found = tables.find(name);
    return found == tables.end() ? none : found->second;
}
Value holderIn(const Value& table, const Hidden& hidden) { return *hidden.holder ? table[hidden.holder] : table; }

std::string fileOf(const std::string& table) { return table + ".cfg"; }

// A table and its secrets must fit together whenever the app is killed. So the secrets go to one of two places by
// turns, and the table's file says to which: it becomes the new one in a single step.
constexpr auto placeKey = "secrets";
std::string placeOf(const std::string& name, const Value& stored) {
    if (stored[placeKey]) return name + "." + stored[placeKey].text();
    bool isDamaged = !stored && fileExists(files->path(fileOf(name), Folder::documents));
    for (auto* place : {".a", ".b"})
        if (isDamaged && secrets->get(name + place)) return name + place;
    return "";
}
void forget(const std::string& place) {
    if (!place.empty()) secrets->remove(place);
}
}  // namespace

void DataManager::storeTable(const std::string& name, const Value& table) {
    auto before = placeOf(name, ::loadTable(fileOf(name), Folder::documents));
    auto open = table.copy(), secret = Value::record();
    auto& hidden = hiddenIn(name);
    auto holder = holderIn(open, hidden);
    for (auto field : hidden.fields) {
        secret.set(field, holder[field]);
        holder.remove(field);
    }
    for (auto field : hidden.copied) secret.set(field, holder[field]);
    if (!secret.empty()) {
        open.set(placeKey, before.ends_with(".a") ? "b" : "a");
        secrets->set(placeOf(name, open), secret.json());
    }
    bool saved = saveTable(open, fileOf(name), Folder::documents);
    if (!saved) __w("table cannot be saved: " + name);
    forget(saved ? before : placeOf(name, open));
}

Value DataManager::loadTable(const std::string& name) const {
    auto table = ::loadTable(fileOf(name), Folder::documents);
    auto place = placeOf(name, table);
    if (place.empty()) return table;
    auto& hidden = hiddenIn(name);
    if (!table) table = *hidden.holder ? Value{{hidden.holder, Value::record()}} : Value::record();
    table.remove(placeKey);
    auto holder = holderIn(table, hidden);
    for (auto& [field, value] : Value::parse(secrets->get(place).value_or("")).fields()) holder.set(field, value);
    return table;
}

// The secrets of the session stay where they are.
void DataManager::changeStoredSession(const std::function<void(Value&)>& change) {
    auto session = ::loadTable(fileOf("session"), Folder::documents);
    if (!session) {
        change(session = loadTable("session"));
        return storeTable("session", session);
    }
    change(session);
    if (!saveTable(session, fileOf("session"), Folder::documents)) __w("session cannot be saved");
}

void DataManager::removeTable(const std::string& name) {
    auto place = placeOf(name, ::loadTable(fileOf(name), Folder::documents));
    removeFile(files->path(fileOf(name), Folder::documents));
    forget(place);
}

void DataManager::clear(bool all) {
    if (all) {
        removeTable("session");
        removeTable("autologin");
        setFacebookToken("");
        sessionId = userId = "";
    }
    removeTable("pushnotification");
    notifications_.clear();
    // The next player's first answers replace all but this.
    friendInvitationCount = giftNotificationCount = newFriendCount = 0;
    inbox = userStats = {};
    dailyBonusData = {};
    drafts = {};
    lastBetAmount = lastWinAmount = {};
    shownProgress.clear();
    balanceSaid_ = 0;
    whenCleared();
}
