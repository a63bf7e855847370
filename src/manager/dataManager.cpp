#include "src/manager/dataManager.h"

#include <cmath>

#include "platform/device.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

// ---- session and player

std::string DataManager::getCountryCode() const {
    return countryCode.empty() ? utf8Lower(device->info.country) : countryCode;
}

void DataManager::setUser(const Value& record) {
    user = record;
    userId = user["id"].text();
    name = user["name"].text();
    email = user["email"].text();
    created = user["created"].number();
    locale = user["locale"].text();
    status = user["status"].text();
    avatar = user["avatar"].text();
    paymentsSum = user["paymentsSum"].number();
    interstitialGroup = user["interstitialGroup"].number();
    forceInterstitial = user["forceInterstitial"].isTrue();
    payments = user["payments"].number();
    title = user["title"].text();
    premium = user["premium"].isTrue();
    likes = user["likes"].number(0);
    multiplier = user["multiplier"].number();
    isFBUser = user["isFBUser"].isTrue();
    isPayUser = user["isPayUser"] ? std::optional(user["isPayUser"].isTrue()) : std::nullopt;
    mobile2web = user["mobile2web"].number(0);
    if (!isOvertaken()) {
        level = user["level"].number();
        levelProgress = user["levelProgress"].number();
        if (!takeBalance(user["wallet"]["chips"])) wallet = {};
    }
    __d("UserId: " + userId);
    if (user["paymentMulti"]) setPaymentMultiplier(user["paymentMulti"]);
}

void DataManager::saveServiceUser(Value answer, bool store) {
    if (!answer.isRecord()) return;
    if (!answer["session"]) {
        answer = answer.copy();
        answer.set("session", {{"id", sessionId}});
    }
    setSession(answer["session"]);
    if (answer["user"]) setUser(answer["user"]);
    if (store) storeTable("session", answer);
}

void DataManager::updateUserData(const Value& record) {
    if (!record.isRecord()) return;
    setUser(record);
    changeStoredSession([&](Value& session) { session.set("user", record); });
    if (record["inventory"]) whenInventory(record["inventory"]);
}

void DataManager::updateSingleUserData(const std::string& field, const Value& value) {
    ++userChanges_;
    changeStoredSession([&](Value& session) { session["user"].set(field, value); });
}

void DataManager::setMultiplier(double newMultiplier) {
    multiplier = newMultiplier;
    updateSingleUserData("multiplier", newMultiplier);
}

bool DataManager::isUserEmailSet() const {
    return !getUserEmail().empty() && email.find(appConfig->guestDomain) == email.npos;
}

bool DataManager::isOwnLogin(const Value& record) const {
    if (record["lastLoginType"].text() == "facebook") return isFBUser && record["player"].text(userId) == userId;
    return !email.empty() && utf8Lower(record["email"].text()) == utf8Lower(email);
}

std::string DataManager::getStoredPassword() const {
    Value record = getAutoLoginData();
    return isOwnLogin(record) ? record["pass"].text() : "";
}

std::optional<double> DataManager::getForceInterstitialGroup() const {
    return forceInterstitial ? interstitialGroup : std::nullopt;
}

bool DataManager::isVContactAvailable() const { return device->info.isSimulator(); }

double DataManager::getAveragePayment() const {
    return payments && paymentsSum && *payments > 0 ? *paymentsSum / *payments : 0;
}

std::string DataManager::isPaymentUser() const {
    return !isPayUser ? "No Information" : *isPayUser ? "Pay User" : "Non Pay User";
}

// The higher multiplier was for the first purchase only.
void DataManager::setUserAsPayuser() {
    if (isPayUser == true) return;
    isPayUser = true;
    double first = getFirstPaymentMulti(), held = getPaymentMulti();
    if (isFeatureEnabled("200PercentShop") && paymentMulti && held <= first)
        paymentMulti.set("value", std::max(held - first + 1, 1.0));
    whenChanged();
}

void DataManager::resetData() {
    static_cast<SessionData&>(*this) = {};
    balanceSaid_ = 0;
    whenCleared();
}

// ---- what changes while playing

bool DataManager::takeBalance(const Value& chips) {
    auto balance = chips.number();
    if (!balance) return false;
    if (isOvertaken()) return true;
    balanceSaid_ = heard_.value_or(balanceSaid_);
    previousWallet = wallet;
    wallet = balance;
    return true;
}

void DataManager::applyChangedData(const Value& record) {
    wallet = record["chips"].number();
    level = record["level"].number();
    levelProgress = record["levelProgress"].number();
    multiplier = record["multiplier"].number();
    lastWinAmount = record["winAmount"].number();
    user["wallet"].set("chips", record["chips"]);
    for (auto field : {"level", "levelProgress", "multiplier"}) user.set(field, record[field]);
    if (record["paymentMulti"]) setPaymentMultiplier(record["paymentMulti"]);
}

void DataManager::setPaymentMultiplier(const Value& record) {
    bool changed = record || paymentMulti;
    paymentMulti = record;
    if (changed) whenChanged();
}

int DataManager::getNotificationCount() const {
    return getFriendInvitationCount() + getGiftNotificationCount() + getNewGuestBookPostCount();
}

void DataManager::resetNewGuestBookPostCount() {
    guestbookPostCount = 0;
    setLocalConfigValue("last_guestbook_time", getServerTime());
    whenChanged();
}

namespace {
// Insurances come in numbered steps; the step after the last one configured is the last one again.
std::string insuranceId(int step, const Value& items) {
    auto name = [](int n) { return "insurance" + std::to_string(n); };
    int configured = 0;
    while (configured < 99 && items[name(configured + 1)]) ++configured;
    step = std::min(step, configured);
    return step > 0 ? name(step) : "insurance";
}
}  // namespace

std::string DataManager::getNextInsuranceId() const {
    return insuranceId(int(userStats["inv_insurance_count"].whole()), config["inventoryItems"]);
}

std::string DataManager::getCurrentInsuranceId() const {
    return insuranceId(int(userStats["inv_insurance_count"].whole()) - 1, config["inventoryItems"]);
}

void DataManager::setLastScreen(const std::string& viewName) {
    auto parts = splitString(viewName, ".");
    if (parts.size() > 1 && parts.back() == "overlay") parts.pop_back();
    if (parts.empty()) return;
    lastScreen_ = parts.back() == "mainLobby" && !gameStarts_ ? "firstMainLobby" : parts.back();
}

// ---- games

Value DataManager::getGameBySlug(const std::string& slug) const {
    for (auto& game : games.items())
        if (!slug.empty() && game["slug"].text() == slug) return game;
    return {};
}

Value DataManager::getGameById(const Value& id) const {
    for (auto& game : games.items())
        if (id && game["id"] == id) return game;
    return {};
}

Value DataManager::getGameFromJackpotSlug(const std::string& slug) const {
    for (auto& game : games.items())
        if (!slug.empty() && game["jackpots"][0]["slug"].text() == slug) return game;
    return {};
}

std::vector<Value> DataManager::getGamesByCategory(const std::string& subtype) const {
    auto all = games.items();
    std::erase_if(all, [&](auto& game) { return game["subtype"].text() != subtype; });
    return all;
}

std::vector<std::string> DataManager::getGamesByUnlockLevel(double unlockLevel) const {
    std::vector<std::string> slugs;
    for (auto& game : games.items())
        if (game["mobile"]["unlockLevel"].number() == unlockLevel) slugs.push_back(game["slug"].text());
    return slugs;
}

std::vector<Value> DataManager::getGamesByPublisher(const std::string& publisher) const {
    auto all = games.items();
    std::erase_if(all, [&](auto& game) { return game["publisher"].text() != publisher; });
    return all;
}

// A game has one jackpot or three, told apart by their slugs. What the lobby has counted ahead is not taken back: a
// jackpot falls only when somebody has won it.
void DataManager::takeJackpots(const Value& news) {
    for (auto& now : news.items()) {
        Value jackpots = getGameBySlug(now["game"].text())["jackpots"], grown = jackpots[0];
        for (auto& jackpot : jackpots.items())
            if (now["slug"] && jackpot["slug"] == now["slug"]) grown = jackpot;
        if (!grown || (heard_ && *heard_ < grown["said"].number(0))) continue;  // newer news was faster
        double amount = std::ceil(now["amount"].number(0)), shown = grown["amount"].number(0);
        bool isWon = amount < std::floor(shown - grown["ahead"].number(0));
        double next = isWon ? amount : std::max(amount, shown);
        grown.set("amount", next).set("ahead", next - amount).set("said", heard_ ? Value(*heard_) : Value());
    }
}

FreeSpinCount DataManager::getFreeSpinsForGame(const std::string& slug) const {
    FreeSpinCount count;
    auto game = getGameBySlug(slug);
    for (auto& grant : freespins.items()) {
        double amount = grant["amount"].number(0);
        if (!grant["publisher"]) {
            if (grant["game"].text() == slug) count.game += amount;
        } else if (game["publisher"] == grant["publisher"]) {
            count.publisher += amount;
            count.byPublisher = grant["publisher"].text();
        }
    }
    return count;
}

std::vector<std::string> DataManager::getLastPlayedGames() const {
    std::vector<std::string> slugs;
    for (auto& slug : getLocalConfigValue("lastPlayedGames").items()) slugs.push_back(slug.text());
    return slugs;
}

void DataManager::addLastPlayedGame(const std::string& slug) {
    auto slugs = getLastPlayedGames();
    std::erase(slugs, slug);
    slugs.push_back(slug);
    if (slugs.size() > 4) slugs.erase(slugs.begin(), slugs.end() - 4);
    setLocalConfigValue("lastPlayedGames", Value::list({slugs.begin(), slugs.end()}));
}
