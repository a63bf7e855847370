#pragma once
#include <deque>
#include <map>
#include <vector>

#include "src/manager/barNews.h"
#include "src/manager/connection/serviceSocket.h"

struct ChatListenerEventVO {
    std::string cmd;  // "connected" or "msg"
    Value data = {};  // the line
};

enum HeartbeatResult { HEARTBEAT_OK = 1, HEARTBEAT_SESSION_LOST, HEARTBEAT_FAILED };
inline bool isRefusedWith(const Value& answer, int status, int code) {
    return answer["status"] == status && answer["errors"][0]["code"] == code;
}
inline bool isSessionExpired(const Value& answer) { return isRefusedWith(answer, 403, 6); }
inline bool isSessionUnknown(const Value& answer) { return isRefusedWith(answer, 404, 2); }
inline bool isSessionLost(const Value& answer) { return isSessionExpired(answer) || isSessionUnknown(answer); }
inline bool isUnverified(const Value& answer) { return isRefusedWith(answer, 400, 4); }

// A purchase in the store of the device, to be booked by the service.
struct PurchaseReportVO {
    std::string productId, currency, receipt;
    Value price;
    Value transaction;  // as the store reported it: {receipt, signature, date}
    Value shopItem = {}, shoppingCartId = {}, offerId = {};
    std::string key = {};  // of the request, when the purchase was reported before
};

// By which the service knows a request that comes again.
std::string newRequestKey();

// A request that the service has refused and that the player may send again.
struct RefusedRequestVO {
    std::string text;  // key of the words that say what did not work
    bool isVital;      // without it there is no app: it cannot be given up
    bool sessionIsLost;
};

// What keeps requests from going on, for the player to see or to decide.
struct ServiceTroubles {
    Callback<> badConnection = {};  // a first failure; the app asks again by itself
    // All who wait share one notice. It says once whether they ask again; nobody does so without need.
    Callback<bool /*they can be given up*/, Callback<bool /*ask again*/>> noConnection = {};
    Callback<> connected = {};  // that notice can go
    Callback<Callback<bool /*ask again*/>> maintenance = {};
    Callback<const RefusedRequestVO&, Callback<bool /*ask again*/>> refused = {};
    Callback<bool /*it must*/, Callback<> /*go on as it is*/> oldApp = {};  // an update is there
    Callback<> unverified = {};  // the player has yet to confirm the e-mail address
};

// The app's side of the game service.
//
// An operation sends what it is given and tells its caller once how it ended: with the answer, or with the part of it
// that the caller needs. A "no" goes to `failed`, with the answer if there was a readable one. Operations without
// `failed` call `done` with an absent value or false then. A view that asks for something may write
//
//     connectionManager->collectAchievement(id, owned([this](const Value& answer) {
//         if (!answer) return uiManager->tellRefusal(), showNext();  // nothing was paid
//         …
//
// - Without a connection and during maintenance the request is sent again, and the caller waits.
// - Where a refusal can be worth another try the player is asked first; who gives it up has said "no".
// - Only a request whose player is gone tells nobody: it belongs to dataManager->player. What a service keeps as under
//   way falls back in dataManager->whenCleared.
// - Nothing in here touches the screen. Who has asked shows what came of it, src/init/ shows the general troubles.
class ConnectionManager : public BarNews, protected Scope {
public:
    using Answered = Callback<const Value&>;
    using HeartbeatAnswered = Callback<HeartbeatResult, const Value&>;

    ConnectionManager();

    // ---- who wants to know: listen(connectionManager->messages, …)
    Listeners<const Value&> messages;  // private messages
    Listeners<> socialNews;            // friends, those who want to be one, or gifts have changed
    Listeners<const ChatListenerEventVO&> chatMessages;
    Listeners<> chatClears;
    Listeners<> liveAgain;  // the live connection was broken: what was told meanwhile has to be asked for
    static constexpr size_t chatLinesShown = 50;
    // What was said before, oldest first, for a view that begins to listen.
    void replayChat(const Callback<const ChatListenerEventVO&>& to, size_t atMost = chatLinesShown) const;

    // ---- what news and troubles do to the app: src/init/ plugs it in
    Callback<const Value& /*answer*/, bool /*first of a login*/, Callback<> /*to call once it is applied*/> onHeartbeat;
    Callback<const Value& /*message*/> onLiveUpdate;
    ServiceTroubles troubles;
    Callback<> onLogout;  // the player's screens close, and may still send claims
    // The player has just given up a request, or its screen is gone: no more words about its refusal.
    bool isRefusalKnown() const { return loop->now() < refusalKnownUntil_; }
    bool isSessionGone() const { return isSessionGone_; }  // by the last answer: only a login helps
    // For what the app asks by itself, such as badges. A player who has given up the connection is not asked about it
    // again for that: it waits for the next answer to anything.
    void unasked(const Callback<>& ask);

    // ---- session
    void setLoginStatus(bool loggedIn) { loggedOut_ = !loggedIn; }
    bool isUserLoggedIn() const { return !loggedOut_; }
    bool isUserLoggedOut() const { return loggedOut_; }
    void setLastDlLogin(const std::string& token) { lastDlLogin_ = token; }  // of a link; each is tried once
    const std::string& getLastDlLogin() const { return lastDlLogin_; }
    // Ends the player's session, and with it all that belongs to dataManager->player. Not all: the stored login stays.
    void logout(bool all = true);
    void forgetHeld(const std::string& path) { lastCachedRequests_.erase(path); }  // a list that is out of date

    // A heartbeat was refused since the last login. The service tells only once that a new day wants one.
    bool isLoginWanted() const { return isLoginWanted_; }

    void startHeartbeat();  // every 40 s
    void stopHeartbeat();
    void makeHeartbeat(HeartbeatAnswered done = {});  // one now
    void heartBeatInit(HeartbeatAnswered done);       // the first one of a login
    // For an answer with `config`: goes on unless the app is too old for the service.
    void _handleUpdate(const Value& answer, Callback<> goOn);

    void startWebSocketService(Callback<int /*1 open, 2 failed*/> onOpenResult = {});
    void renewLiveConnection();  // after a long sleep it can be dead without having said so
    void startChatSocketService(const std::string& token = "");
    void sendToSocket(const Value& command);  // to the chat
    void reconnectChat();
    void resetConnections();

    // ---- device and account
    void initDeviceData(const Value& device, Answered done);
    void getAppConfig(Answered done);
    void quickSignupCall(const Value& body, Answered done, Answered failed);
    void executeEmailLogin(const Value& body, Answered done, Answered failed);
    void executeRegisterEmail(const Value& body, Answered done, Answered failed);
    void directUserLogin(const Value& body, Answered done, Answered failed);
    void facebookLogin(const Value& body, Answered done, Answered failed);
    void sendPasswordEmail(const std::string& email, Answered done, Answered failed);
    void getAppTransferCode(Answered done, Answered failed);
    void retrieveMobile2Web(Answered done, Answered failed);
    void setLocale(const std::string& locale);  // "de_DE"
    void bailoutGenderSelection(const std::string& gender, Answered done);
    static constexpr Millis longestUpload = 5min;
    // A photo, as JPEG. The player wears it before `done` is called.
    void uploadAvatar(const std::string& photo, Callback<bool> done);
    void getPortalURL(const std::string& target, Answered done);
    void registerPushNotification(const std::string& token, bool add, bool reset = false);
    void getCDNInformation(Answered done, Answered failed = {});
    void getCDNCVTags(const std::string& tag, Answered done, Answered failed = {});

    // ---- games
    void loadGameList(Answered done);
    // Those that are left; absent: refused, which needs no words. Also the jackpots, what they are called, and games
    // unlocked elsewhere.
    void loadFreeSpins(Callback<const Value&, bool /*a game looks different*/> done);
    // No address: refused.
    void playGame(const Value& game, Callback<const std::string& /*address*/, const Value& /*spindash*/> done);
    void doSetMultiplier(const Value& multiplier, Answered done);

    // ---- bonuses and big wins
    void collectBonus(Answered done);  // the magic bonus: its record. The bars do not show it yet
    bool isCollectingBonus() const { return isCollectingBonus_; }
    void claimDoubleWin(double winAmount, Callback<bool> done);
    void claimBiggestWin(double rewardAmount, Callback<bool> done = {});
    void getBiggestWinnerDataFromServer(Answered done, Answered failed);
    void christmasNuts(int singleNuts, int doubleNuts, Answered done = {});

    // ---- fortune wheel
    void loadFortuneWheelData(Answered done);          // for the start: insists on an answer
    bool isFortuneWheelOld() const;                    // what is held of it: after 5 minutes
    void updateFortuneWheelData(Callback<bool> done);  // only when it is old
    void getFortuneWheelLayoutForPrize(const Value& prizeId, Answered done);
    void spinFortuneWheel(const Value& prizeId, const Value& slotId, const std::string& slug, Answered done);
    void spinFortuneWheelWithout(Answered done);  // for chips
    void loadFortuneWheel3(Answered done);        // the edition with prize groups
    void getWheelDataBySlug(const std::string& slug, Answered done);
    void spinWheel(const std::string& slug, Answered done);
    void sendDetails(const Value& fields, Callback<bool> done);

    // ---- real prizes
    void findPrizes(Answered done);
    void sendDetailsNew(const Value& form, Callback<bool> done);
    void getAlternateChips(double amount, Callback<bool> done, const Value& id);

    // ---- multiplier wheel
    void getSpinsFromServer(Answered done);
    void fakeBuyMultiWheel(const Value& id, Answered done, Answered failed);
    void spinMultiWheel(const Value& id, Answered done);
    void caimMultiWheelReward(const Value& id, Answered done);  // the wallet has it then, but does not show it yet

    // ---- achievements
    void loadAchievements(Answered done);
    void collectAchievement(const Value& aId, Answered done = {});

    // ---- scrapbook
    void loadScrapbookConfig(Answered done);
    void openScrapbookParts(const Value& configId, Answered done);
    void loadScapbookCollection(const Value& configId, Answered done);
    void collectStageReward(const Value& configId, const Value& stageId, Answered done);
    void collectGroupReward(
        const Value& configId, const Value& groupId, Callback<std::optional<double> /*chips*/> done);
    void playRiskGame(const Value& configId, Answered done);
    void getScrapbookWinner(const Value& configId, Answered done);

    // ---- football event
    void getEMOfferConfig(Answered done);
    void getEMGames(Answered done);
    void getEMCollect(Answered done);

    // ---- journey
    void getJourneyList(Answered done);
    void getJourneyStatus(const Value& configId, Answered done);
    void startChallenge(const Value& journeyConfigId, const Value& configId, Answered done);
    void cancelChallenge(const Value& journeyConfigId, const Value& configId, Answered done);
    void collectStars(const Value& configId, const Value& journeyConfigId, Answered done);
    void getChallengeProgress(Answered done);
    void claimJackpot(const Value& configId, Answered done);

    // ---- daily challenges
    void getDailyChallenges(Answered done);
    void getDailyCurrentStatus(Answered done);
    void getDailyReward(const Value& compilationId, Answered done);
    void collectDailyReward(const Value& compilationId, Answered done);

    // ---- advent calendar
    void getQuest(Answered done);
    void unlockQuest(const Value& configId, Answered done);
    void collectQuest(const Value& questConfigId, const Value& configId, Answered done);
    void getXMAS2016Winner(Answered done);
    void getXMAS2016WinnerRaffle(Answered done);
    void getQuestProgress(Answered done);
    void loadQuestList(Answered done);

    // ---- shop, offers, adverts, rewards, items
    void purchased(const PurchaseReportVO& purchase, Answered done, Answered failed);
    std::string encodeIOSReceipt(std::string_view receipt) const;  // "<61 62>" as Base64
    void setPurchaseCustomInfo(std::string_view customData, Answered done = {}, Answered failed = {});  // "team=de&x=1"
    void useInventoryItem(const Value& body, Answered done, Answered failed);
    void getOfferLayerURL(const std::string& slug, Answered done, Answered failed = {}, bool silent = false);
    void getOfferLayerURLCartAbandonment(Answered done, Answered failed = {}, bool silent = false);
    void getOfferLayerURLAfterBuyUpsell(Answered done, Answered failed = {}, bool silent = false);
    void getEMOfferLayerURL(const Value& gameId, Answered done, Answered failed = {}, bool silent = false);
    void adminGetOffers(Answered done, Answered failed = {});
    void trackOfferImpression(const Value& offerId);
    void trackOfferClick(const Value& offerId, const std::string& shopItemSlug);
    void deactivateLayer(const Value& layerId, const Value& seconds, Answered done);
    void isBookableAdBonus(Answered done);
    void doVideoBonus(Answered done, const std::string& provider);
    void doKwizzAdBonus(Answered done, double amount);
    void doWagawinAdBonus(Answered done);
    void redeemReward(const std::string& code, Answered done = {}, Answered failed = {});
    void redeemCoupon(const std::string& code, Answered done, Answered failed = {});
    void getRewardInfo(const std::string& rewardId, Answered done, Answered failed = {});
    // What a page asks for by itself.
    void callCustomService(const std::string& name, const std::string& key, const Value& value, Answered done);

    // ---- friends and players
    void loadFriendList(Answered done);
    void getFriendRequests(Answered done, const std::string& type = "");
    void requestFriendConfirm(const Value& userIds, Answered done);
    void confirmFriendRequests(const Value& userIds, Answered done);
    void declineFriendRequests(const Value& userIds, Answered done = {});
    void withdrawFriendRequests(const Value& userIds, Answered done);  // the player's own
    void removeFriends(const Value& userIds, Answered done);
    void inviteFriends(const Value& invites, Answered done);
    void searchUser(const std::string& term, Answered done);
    void loadProfile(const std::string& userId, Answered done);
    void like(const std::string& userId, Answered done);
    void sendFeedback(const std::string& feedback, Answered done = {});
    void getLeaderBoardData(const std::string& type, const std::string& span, Answered done, Answered failed,
        const Value& spanTime = {});  // when the wanted round began; absent: the present one

    // ---- guestbook
    void loadGuestBook(const std::string& userId, Answered done);
    void writeGuestbookComment(const std::string& to, const std::string& message, Callback<bool> done);
    void writeGuestbookPost(const std::string& to, const std::string& message, Callback<bool> done);
    void deleteGuestbookComment(const std::string& slug, Callback<bool> done);
    void deleteGuestbookPost(const std::string& slug, Callback<bool> done);

    // ---- private messages
    void loadInbox(Answered done);
    void readMessage(const std::string& receiver, int offset, Answered done);  // ten from the offset on
    void sendMessage(const std::string& receiver, const std::string& text, Answered done);
    void removeMessage(const std::string& receiver, Answered done = {});

    // ---- gifts
    void loadGiftingList(Answered done);
    void loadGiftingReceivedList(Answered done = {});
    void sendGift(const std::string& gift, const std::string& receiver, const std::string& text, Answered done);
    void openGift(const std::string& slug, Answered done);

    // Anything else.
    void call(const std::string& path, const Value& body, Answered done, Answered failed = {});

private:
    // What follows a refusal: `failed` at once, or the player is asked first. Without an insistent one there is no app.
    struct OnError {
        enum Kind { report, ask, insist };
        std::string name = {};  // for the analytics
        Kind kind = report;
        std::string message = {};  // key of the text that asks the player
    };
    struct Request {
        std::string path;
        Value fields = {};
        OnError onError = {};
        Answered done = {}, failed = {};
        bool withSession = true;  // `deviceId` and `sessionId` go along
        bool patient = false;     // the first attempt may take as long as it likes
        bool unasked = false;     // the app asks by itself: see unasked()
        std::string key = {};     // the same at each attempt; made when there is none
        int failures = 0;         // as often it did not arrive
    };
    void sendServiceRequest(Request request);
    // The usual one: `done` also hears of a no, as an absent answer, in which it finds nothing.
    void ask(const std::string& path, const Value& fields, const OnError& onError, Answered done);
    void doCachedRequest(int seconds, const std::string& path, const OnError& onError, Answered done);
    void post(Request request, Millis timeout);
    void takeReply(const Request& request, const HttpReply& reply);
    void sendAgain(Request request);
    void refuse(const Request& request, const Value& answer);
    Scope& ownerOf(const Request& request);
    Callback<bool /*ask again*/> decision(const Request& request, const Value& answer = {});

    // Requests that the player or the line itself will send on.
    struct Waiting {
        bool isVital, isOfPlayer;
        Callback<bool /*ask again*/> decide;
    };
    static void decide(std::vector<Waiting>& all, bool askAgain);
    void wait(std::vector<Waiting>& among, const Request& request);
    void askAboutConnection();
    void goOn(bool askAgain = true);  // those without a connection
    std::vector<Waiting> unheard_, inMaintenance_;

    void sendHeartbeat(bool firstOfLogin, const HeartbeatAnswered& done, bool again = false);
    void refuseHeartbeat(const Value& answer, const HeartbeatAnswered& done);

    // For a caller who only needs to know that nothing came.
    static Answered nothing(Answered done) {
        return [done](const Value&) { done({}); };
    }
    static Answered whether(Callback<bool> done) {
        return [done](const Value& answer) { done(bool(answer)); };
    }

    static bool takeWallet(const Value& answer);  // false: the answer brings no balance
    static Answered withWallet(Answered done) {
        return [done](const Value& answer) {
            takeWallet(answer);
            done(answer);
        };
    }
    static Answered withBalance(const char* part, Answered done);  // of the answer, which tells it there
    void showWallet(const Value& answer) {
        if (takeWallet(answer)) _dispatchChangeEvent();
    }

    // ---- what several operations share
    void claimWin(const std::string& path, const Value& fields, Callback<bool> done);
    void loadFortuneWheelData(OnError::Kind kind, Answered done);
    void useMultiWheel(const std::string& path, const Value& id, Answered done);
    void draw(const std::string& path, const Value& fields, const OnError& onError, Answered done);
    Answered refreshed(Answered done);  // the wheel's record is new
    void askForOffer(Request request, bool silent);
    void askForNewest(
        const int& changes, const std::string& path, const Value& fields, const OnError& onError, Answered done);
    void changeFriends(const std::string& path, const Value& userIds, const std::string& name, Answered done,
        bool answersInvitation = false);
    void sendNextMessage(const std::string& receiver);

    void getChatToken(Answered done);
    void connectToChatService();
    void takeChatMessage(const Value& message);

    struct CachedRequestVO {
        double timestamp = 0;
        Value data;
    };
    std::map<std::string, CachedRequestVO> lastCachedRequests_;  // by path
    bool isUnasked_ = false;                                     // what is sent now, and what follows from its answer
    bool isGivenUp_ = false;                                     // the connection, by the player
    int failures_ = 0;                                           // of the network, since the last answer to anything

    Millis refusalKnownUntil_{0};
    bool loggedOut_ = false, isSessionGone_ = false, isLoginWanted_ = false;
    std::string lastDlLogin_, chatToken_;
    long heartbeat_ = 0;
    bool isHeartbeatOut_ = false, isCollectingBonus_ = false;
    int removedTalks_ = 0;   // private conversations, in this run
    int socialChanges_ = 0;  // of friends, those who want to be one, and gifts
    struct UnsentMessage {
        std::string text;
        Answered done;
    };
    std::map<std::string, std::deque<UnsentMessage>> unsentMessages_;  // by receiver; the first is on its way
    double lastFortuneWheelDataRefresh_ = 0;
    std::vector<ChatListenerEventVO> chatHistory_;
    bool isLiveBroken_ = false;
    Callback<int> onOpenResult_;
    ServiceSocket live_, chat_;
};
inline Service<ConnectionManager> connectionManager;
