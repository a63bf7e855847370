#pragma once
#include "service/world.h"

namespace service {

// One request of a player: who asks, and what the app sent.
struct Call {
    World& world;
    Player& player;
    const Value& sent;
};
// The same before anybody has logged in.
struct OpenCall {
    World& world;
    const Value& sent;
};

// What answers a path. The answer needs no "status" when all went well.
struct Operations {
    std::map<std::string, Value (*)(const Call&), std::less<>> players;
    std::map<std::string, Value (*)(const OpenCall&), std::less<>> anybody;
};

inline Value done() { return Value::record(); }
Value refuse(int status, int code, const std::string& message);

// A text of pages/texts.tsv in the reader's language. Values are numbers, texts or {{"say", key}}. What is shown again
// later is kept as key and values.
std::string say(const Player& reader, const std::string& key, const Value& values = {});
std::string titleOf(const Player& reader, const Player& player);  // "High roller", by the level
std::string pageFor(
    const World&, const Player& reader, const std::string& page);  // its address; "offer?slug=upselling"

inline Value walletOf(const Player& player) { return {{"user", {{"wallet", {{"chips", player.chips}}}}}}; }

// ---- what areas do for one another

bool bookRound(World&, Player&, Round);  // true: the app celebrates the win
bool mayPlay(const World&, const Player&, const Game&, double level);
Value jackpotsNow(const World&, const std::string& game = "");  // of one game or of all; absent: it has none
double maxBet(double level);
double minBet();
double worth(double level);      // how many times its usual chips the house gives
Value levelUp(World&, Player&);  // what the new level brings, already paid; absent when there is none
double magicChips(const Player&);
Value magicBonus(World&, const Player&);
Value loginBonus(World&, Player&);                // at a login; absent when there is none to show
bool hasLoginBonus(const World&, const Player&);  // today's is booked
void forgetLoginBonus(Player&);                   // the app knows of it
Value spinGoal(World&, Player&);
Value hourDeal(World&, const Player&);
double offerChips(const World&, const Player&, const std::string& slug);  // as its page has promised; 0: no such offer
void restOffer(World&, Player&, const std::string& slug);                 // it was bought
bool isNewcomer(const World&, const Player&);                             // in the first week, before any purchase
double newcomerUntil(const Player&);
Value events(World&, const Player&);
double spinPoints(Player&, const Value& running);  // of the event among them that counts them
bool hasPictures(World&, const std::string& event);
bool hasMoreCards(const World&, const Game&);  // its rounds find them twice as often
bool canBailOut(const Call&);
std::string bailOutPage(const World&, const Player&);
void pushCharge(World&, const Player&);  // of the fortune wheel
Player& pickInvented(World&);

void give(World&, Player&, const Value& reward);            // {type, amount, …}
void giveBySlug(World&, Player&, const std::string& slug);  // "chips-2mio"
void addPremium(World&, Player&, double seconds);
void addScore(World&, Player&, const std::string& board, double value);  // of the day, the week and the month
void payPlaces(World&, Player&);                                         // in rankings that are over
void payBonuses(Player&);                                                // for big wins that were never collected
void payChallenges(World&, Player&);                                     // whose reels nobody has opened in time
double weekStart(double time);                                           // its Monday, at midnight
void keepTop(World&, Player&, const char* name, const char* field, double value);  // when it is the best so far
Value topsOf(World&, const Player&);  // a player's best results, for all to see
void drawLots(World&, Player&);       // of the album
void owe(Player&, const std::string& text, double chips, const Value& values = {});  // pays now, tells it later
void tellNewGames(World&);
void tellOwedLater(World&, Player&);        // after a login
void tellWin(World&, Player&, Value news);  // of a round: until an app has heard of it
void forgetWins(Player&);                   // which a login tells by itself
Value standingOf(const Player&);            // chips and level, as the app hears of them with each round
void tellOwed(World&);
void addFreeSpins(Player&, const Value& spins);
Value freeSpinsIn(const Player&, const Game&);  // the first that this game can use; absent when there are none
bool isUnclaimed(Player&, const Value& achievementId);
Value winPrize(Player&, const std::string& slug);  // a real one; the player decides what becomes of it
void tellPrize(World&, Player& winner);            // that another player has won on the wheel
void buyMultiWheel(World&, Player&);
void hear(World&, Socket& from, const std::string& frame);

// For testers: "/try/fail" and its kin. Without a player's id the one is meant who asked last.
GameService::HttpAnswer openDoor(GameService&, const GameService::HttpRequest&, const std::string& askedLast);

// Each area adds its operations …
void accountOperations(Operations&);
void startOperations(Operations&);
void gameOperations(Operations&);
void machineOperations(Operations&);
void bonusOperations(Operations&);
void wheelOperations(Operations&);
void multiWheelOperations(Operations&);
void shopOperations(Operations&);
void offerOperations(Operations&);
void friendOperations(Operations&);
void messageOperations(Operations&);
void leaderboardOperations(Operations&);
void challengeOperations(Operations&);
void achievementOperations(Operations&);
void albumOperations(Operations&);
void journeyOperations(Operations&);
void eventOperations(Operations&);
void owedOperations(Operations&);
void winOperations(Operations&);

// … and may have something to do after each round,
void chargeAfterRound(World&, Player&, const Round&);
void insuranceAfterRound(World&, Player&, const Round&);
void scoresAfterRound(World&, Player&, const Round&);
void challengesAfterRound(World&, Player&, const Round&);
void spinGoalAfterRound(World&, Player&, const Round&);
bool eventsAfterRound(World&, Player&, const Round&);  // true: they celebrate the win
void achievementsAfterRound(World&, Player&, const Round&);
void albumAfterRound(World&, Player&, const Round&);
void journeyAfterRound(World&, Player&, const Round&);
void multiWheelAfterRound(World&, Player&, const Round&);

// … or while time passes: what the invented players do.
void othersPlay(World&, double seconds);
void friendsOfOthers(World&, double seconds);
void messagesOfOthers(World&, double seconds);

}  // namespace service
