#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "platform/scope.h"
#include "src/data/vo/dailyBonusDataVO.h"
#include "src/data/vo/notificationDataVO.h"

// A number on a badge: it never falls below 0.
class BadgeCount {
    int count_ = 0, unseen_ = 0;

public:
    operator int() const { return count_; }
    int unseen() const { return unseen_; }  // so many have come since the player last saw the list of them
    void seen() { unseen_ = 0; }
    BadgeCount& operator=(double count) {
        count_ = std::max(0, int(count));
        unseen_ = std::min(unseen_, count_);
        return *this;
    }
    BadgeCount& operator+=(int more) {
        unseen_ = std::max(0, unseen_ + more);
        return *this = count_ + more;
    }
    BadgeCount& operator-=(int less) { return *this += -less; }
};

// All that the app knows of the player and the session. Absent is not 0. Anybody may write what is public; who changes
// what the bars show calls connectionManager->_dispatchChangeEvent() afterwards.
struct SessionData {
    Value config;  // the server configuration

    // From the player's record.
    std::string userId, name, email, locale, status, avatar, title;
    std::optional<double> wallet, created, level, levelProgress, multiplier, payments, paymentsSum;
    std::optional<bool> isPayUser;
    double likes = 0;

    std::optional<double> previousWallet, lastWinAmount, lastBetAmount;
    BadgeCount friendInvitationCount, giftNotificationCount, newFriendCount;
    bool noBuy = false;
    bool firstvisit = true;  // the lobby has yet to greet the player: after a start, a login or a long absence
    std::vector<std::string> friendImages;

    Value magicWheelBonus;
    std::optional<dailyBonusDataVO> dailyBonusData;
    std::map<std::string, double> shownProgress;  // per cent that a banner has told of, by its slug
    std::map<std::string, std::string> drafts;    // of messages, by whom or what they are for; "": the lobby

protected:  // read and written by functions of DataManager
    std::string sessionId, deviceId, countryCode, faceBookToken;
    std::optional<double> configRevision;

    Value user;  // the player's record as the service sent it
    bool premium = false, isFBUser = false, forceInterstitial = false;
    std::optional<double> interstitialGroup;
    double mobile2web = 0;

    Value paymentMulti;  // {value, expire}
    Value userStats;     // {win_max, inv_insurance_count, …}
    std::optional<double> spinPoints;
    BadgeCount guestbookPostCount;

    Value games;      // list of {id, slug, name, publisher, mobile {unlockLevel}, jackpots, …}
    Value freespins;  // list of {game or publisher, amount, betAmount}
    Value fortuneWheel, deals, timeOffer, video, inbox;
};

struct FreeSpinCount {
    double game = 0, publisher = 0;
    std::string byPublisher;
};

// The player, the server's configuration and what is kept on the device.
class DataManager : public SessionData {
public:
    DataManager();

    // What is begun for the present player and must not reach the next one: requests, celebrations, pages that wait.
    // Used as a view's scope: dataManager->player.after(2s, …). A session that is renewed for the same player ends
    // nothing; connectionManager->logout does.
    Scope player;

    // ---- session and player
    void setSession(const Value& session) { sessionId = session["id"].text(); }
    const std::string& getSessionID() const { return sessionId; }
    const std::string& getDeviceId() const { return deviceId; }
    void setCountryCode(const std::string& code) { countryCode = code; }
    std::string getCountryCode() const;
    void setUser(const Value& user);
    const Value& getUserData() const { return user; }
    void saveServiceUser(Value answer, bool store);  // of a login
    void updateUserData(const Value& user);          // of a heartbeat
    void updateSingleUserData(const std::string& field, const Value& value);
    int getUserChanges() const { return userChanges_; }  // of single fields: a record asked for before is older
    void setMultiplier(double multiplier);
    double getMultiplier() const { return multiplier.value_or(1); }
    std::string getUserEmail() const { return user ? email : ""; }
    bool isUserEmailSet() const;  // one of the player's own
    bool isPremium() const { return premium; }
    bool isMagicBonusReady() const { return magicWheelBonus["nextBookIn"].number(0) <= getServerTime(); }
    bool isFacebookUser() const { return isFBUser; }
    bool isGuest() const { return !isUserEmailSet() && !isFBUser; }
    bool userIsFacebookConnected() const { return isFBUser || !faceBookToken.empty(); }
    bool isMobile2WebActive() const { return mobile2web == 1; }
    std::optional<double> getForceInterstitialGroup() const;
    std::string isPaymentUser() const;
    void setUserAsPayuser();
    bool isSessionIdValid() const { return true; }  // only the service knows better
    bool isVContactConnected() const { return false; }
    bool isVContactAvailable() const;
    void setFacebookToken(const std::string& token) { faceBookToken = token; }
    const std::string& getFacebookToken() const { return faceBookToken; }
    void resetData();  // forgets the session; what is kept on the device stays

    // ---- what changes while playing
    void hear(const Value& message) { heard_ = message["said"].number(); }  // before its balance is taken
    bool isOvertaken() const { return heard_ && *heard_ < balanceSaid_; }   // the balance held is newer
    bool takeBalance(const Value& chips);        // no number: the wallet stays as it is, and this gives false
    void applyChangedData(const Value& record);  // {chips, level, levelProgress, multiplier, winAmount, paymentMulti}
    double getAveragePayment() const;
    bool isforceInterstitialActive() const { return forceInterstitial; }
    void setPaymentMultiplier(const Value& record);
    double getPaymentMulti() const { return paymentMulti["value"].number(1); }
    double getPaymentMultiExpire() const { return paymentMulti["expire"].number(0); }
    void setSpinPoints(double points) { spinPoints = points; }
    double getSpinPoints() const { return spinPoints.value_or(0); }
    int getFriendInvitationCount() const { return friendInvitationCount; }
    int getGiftNotificationCount() const { return giftNotificationCount; }
    int getNewGuestBookPostCount() const { return 0; }  // the guestbook has no badge
    int getNotificationCount() const;
    void resetNewGuestBookPostCount();
    void setUserStats(const Value& stats) { userStats = stats; }
    void setBiggestWin(double amount) { userStats.set("win_max", amount); }
    double getBiggestWin() const { return userStats["win_max"].number(0); }
    std::string getCurrentInsuranceId() const;
    std::string getNextInsuranceId() const;
    void increaseGameStarts() { ++gameStarts_; }
    void setLastScreen(const std::string& viewName);
    const std::string& getLastScreen() const { return lastScreen_; }

    // ---- games
    void setGames(const Value& list) { games = list; }
    const Value& getGames() const { return games; }
    Value getGameBySlug(const std::string& slug) const;
    Value getGameById(const Value& id) const;
    Value getGameFromJackpotSlug(const std::string& slug) const;  // of its first jackpot
    std::vector<Value> getGamesByCategory(const std::string& subtype) const;
    std::vector<std::string> getGamesByUnlockLevel(double level) const;
    std::vector<Value> getGamesByPublisher(const std::string& publisher) const;
    void takeJackpots(const Value& news);  // list of {game, slug, amount}
    void setFreeSpins(const Value& list) { freespins = list; }
    const Value& getFreeSpins() const { return freespins; }
    FreeSpinCount getFreeSpinsForGame(const std::string& slug) const;
    void addLastPlayedGame(const std::string& slug);
    std::vector<std::string> getLastPlayedGames() const;  // the latest one last

    // ---- server configuration and time
    void setConfig(const Value& answer);
    bool hasConfig() const { return bool(config); }
    void setLastConfigVersion(std::optional<double> revision) { configRevision = revision; }
    std::optional<double> getConfigRevision() const { return configRevision; }
    Value getConfigValueSave(std::string_view path) const {  // "ad::randomtype::video", or with "::" before it
        return config.at(path.substr(path.starts_with("::") ? 2 : 0));
    }
    bool isFeatureEnabled(const std::string& flag) const { return config["featureEnabled"][flag].isTrue(); }
    bool isJourneyEnabled() const { return isFeatureEnabled("journeyEvent"); }
    bool isPremiumGamesDisabled() const { return isFeatureEnabled("premiumGamesDisabled"); }
    bool magicBonusBottomBarEnabled() const { return isFeatureEnabled("magicBonusBottomBar"); }
    bool isScrapbookEnabled() const { return isFeatureEnabled("scrapbookEvent"); }
    double getKwizzAdAmount() const { return config["kwizzAdBonus"].number(25000); }
    double getWagawinAmount() const { return config["wagawinAdBonus"].number(15000); }
    double getVideoBonus() const;
    double getFeatureDownloadSize() const { return config["featureAutoDownloadSize"].number(4); }  // MB
    std::string getFacebookAppId() const { return config["facebook"]["appId"].text(); }
    double getFirstPaymentMulti() const { return additionalConfig_["firstPaymentMultiplier"].number(3); }
    double getPlusFirstPayment() const { return (getFirstPaymentMulti() - 1) * 100; }  // percent
    bool isRealPrizeCasino() const { return additionalConfig_["prizesAllowed"].isTrue(); }
    std::string getVersion() const;
    void setServerTime(std::optional<double> time);
    double getServerTime() const;  // seconds since 1970

    // ---- kept on the device: settings
    bool lobbyChat = false;  // the setting "chat", which players cannot change
    Value getLocalConfigValue(const std::string& key) const;
    void setLocalConfigValue(const std::string& key, const Value& value);  // absent removes it
    void countAppStart();
    int getAppStartCounter() const;
    int getStartCounter();  // today's starts; each call is one
    int getAppStartCountForReview();
    void updateNextAppStartCountForReview(bool rated);
    std::string getLocale() const;  // "de"
    void setLocale(const std::string& language) { setLocalConfigValue("locale", language); }
    Value getSavedTransactions() const;
    void saveTransactions(const Value& list) { setLocalConfigValue("paymentTransactions", list); }
    Value getOrientationNoteOnce() const;
    void setOrientationNoteOnce(const Value& note) { setLocalConfigValue("orientationNoteOnce", note); }
    bool getFortuneTutorial() const;
    void setFortuneTutorialVisible(bool visible) { setLocalConfigValue("fortuneTutorial", visible); }
    void setRoad2VegasSplash(bool off) { setLocalConfigValue("road2vegas_splash_off", off); }
    void setRoad2VegasTimeout(bool off) { setLocalConfigValue("road2vegas_timeout_off", off); }

    // ---- kept on the device: tables. Their passwords and tokens go to the device's secret store.
    void storeTable(const std::string& name, const Value& table);
    Value loadTable(const std::string& name) const;
    void removeTable(const std::string& name);
    Value getAutoLoginData() const { return loadTable("autologin"); }
    bool isOwnLogin(const Value& record) const;  // the stored login can be that of an earlier player
    std::string getStoredPassword() const;       // "" when the stored login is not the present player's
    void setPassword(const std::string& password) { password_ = password; }  // never stored
    const std::string& getPassword() const { return password_; }
    void clear(bool all = true);  // the player's tables; not all: the login stays

    // ---- records of features
    void setFortuneWheel(const Value& record);
    bool hasFortuneWheel() const { return bool(fortuneWheel); }
    const Value& getFortuneWheel() const { return fortuneWheel; }
    double getFortuneWheelCharge() const { return fortuneWheel["user"]["charge"].number(0); }  // 0 to 100
    void setFortuneWheelCharge(double charge) {  // as told by the message that is being read
        fortuneWheel["user"].set("charge", charge).set("said", heard_.value_or(0));
    }
    bool isChargeNewer() const { return heard_ && *heard_ < fortuneWheel["user"]["said"].number(0); }
    void setFortuneWheelLayout(const Value& wheel) { fortuneWheel["user"].set("wheel", wheel); }
    Value getFortuneWheelDefaultWheelLayout() const { return fortuneWheel["user"]["wheel"]; }
    Value getFortuneWheelPrizeSlots() const { return fortuneWheel["config"]["slots"]; }
    Value getFortuneWheelPrizeSlugs() const { return fortuneWheel["config"]["slugs"]; }
    Value getFortuneWheelPrizeInfoList() const { return fortuneWheel["user"]["prizes"]; }
    Value getFortuneWheelPrizeInfo(const std::string& slug) const;
    Value getFortuneWheelWinners() const { return fortuneWheel["winners"]; }
    Value getFortuneWheelOpenWinnings() const { return fortuneWheel["user"]["winnings"]; }
    void setMagicWheelBonus(const Value& record);
    void setDailyBonus(const Value& record);
    void setDeals(const Value& record);
    const Value& getDeals() const { return deals; }
    Value getOfferDeal() const { return hasAvailableOffer() ? deals["offer"] : Value(); }
    Value getEventDeal() const { return hasAvailableEvent() ? deals["event"] : Value(); }
    bool hasAvailableOffer() const { return isSet(deals["offer"]); }
    bool hasAvailableEvent() const { return isSet(deals["event"]); }
    Value getWheelData() const { return fortuneWheel["wheel"]; }
    void setTimeOffer(const Value& record) { timeOffer = record; }
    const Value& getTimeOffer() const { return timeOffer; }
    void setVideoStatus(const Value& record) { video = record; }
    std::vector<Value> getShopProducts(const std::string& store) const;  // "apple" or "google"
    std::vector<std::string> getShopProductIds(const std::string& store) const;
    bool isPremiumShopDisabled() const { return config["additional_shop_configs"]["disable_premium"].isTrue(); }
    bool showAppleSpecialShopPacks() const;
    Value getAppleSpecialShopPacks() const;
    void setInbox(const Value& list);
    std::vector<Value> getInbox() const { return inbox.items(); }
    Value getInboxEntry(const std::string& userId) const;  // of the conversation with that player; absent: none
    void updateInbox(Value entry);
    void removeInbox(const std::string& userId);
    int getMessagingUpdateCount() const;

    // ---- banners that wait for their turn
    void saveNotification(notificationDataVO record);
    void saveCustomNotification(const std::string& type, std::any data);
    void saveMotificationDataVO(const notificationDataVO& record) { notifications_[record.p_id] = record; }
    std::map<int, notificationDataVO>& getIngameNotifications() { return notifications_; }  // by id

    // ---- edition
    std::string getBundleId() const;
    std::string getBundleName() const;  // "kelvaro", "kelvaroit", "palvane" …
    bool isPalvaneApp() const { return getBundleName() == "palvane"; }
    std::string getAppName() const;

    // ---- for those who keep something of the player's themselves
    Listeners<> whenChanged;                // a setter here has changed what the bars show
    Listeners<> whenCleared;                // the player is gone, and no request under way will answer any more
    Listeners<const Value&> whenInventory;  // the items of a new player record
    Listeners<> whenOutdated;               // a new day, language or level: what the service has said may be wrong now

private:
    void changeStoredSession(const std::function<void(Value&)>& change);
    static bool isSet(const Value& deal) { return deal && deal != Value(false); }

    std::string password_;
    Value additionalConfig_, settings_;
    double serverTimeOffset_ = 0, day_ = 0;
    std::optional<double> heard_;  // the number of the message that is being read
    double balanceSaid_ = 0;       // of the one that brought the balance
    std::string lastScreen_ = "appStart";
    int gameStarts_ = 0, userChanges_ = 0;
    std::map<int, notificationDataVO> notifications_;
    int nextNotification_ = 0;
};
inline Service<DataManager> dataManager;
