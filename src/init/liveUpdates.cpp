#include <algorithm>
#include <cmath>

#include "platform/plugins.h"
#include "platform/unicode.h"
#include "src/data/vo/newBiggestWinVO.h"
#include "src/init/news.h"
#include "src/manager/achievementManager.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/spinManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"
#include "src/manager/winManager.h"
#include "src/utils/log.h"
#include "src/view/insurance/insuranceOverlay.h"
#include "src/view/levelup/cards.h"

namespace {

// What comes by itself covers neither turning reels nor what the player has open, and is covered by nothing that waits.
void whenFree(Callback<> open, Millis patience, Millis moment = 3s) {
    auto look = [=] {
        if (uiManager->isFree() && !webLayer->isOpen()) return open();
        if (patience > moment) whenFree(open, patience - moment, 1s);
    };
    dataManager->player.after(moment, [look] { uiManager->whenReelsStand(look); });
}

// Holds the bars until then; what it shows may hold them on.
void afterReels(Millis time, Callback<> show) {
    uiManager->whenReelsStand([show, bars = connectionManager->holdBars()] { show(); }, time);
}

void wheelCharged(const Value& message) {
    Value news = message.at("payload::user::fortune::user");
    auto charge = news["charge"].number();
    if (auto mega = news["megaCharge"]) dataManager->getFortuneWheel()["user"].set("megaCharge", mega);
    if (charge && *charge != dataManager->getFortuneWheelCharge()) {
        dataManager->setFortuneWheelCharge(*charge);
        if (*charge > 0 && std::fmod(*charge, 25) == 0) setupNotification(message);
    }
    connectionManager->_dispatchChangeEvent();
}

void reloadCoinsLater() {
    dataManager->player.after(5s, [] { webViewManager->callJSReloadCoinsGamomat(); });
}

void spinGoalReached(const Value&) {
    if (!dataManager->isFeatureEnabled("spins1500")) return;
    spinManager->setTimeUpdateNeeded();
    auto show = [] {
        soundManager->playSFX("normal_win");
        uiManager->showMagicCards(true);
    };
    uiManager->whenReelsStand(show, 2s);
}

void spinCounted(const Value& message) {
    auto goal = message["payload"];
    if (dataManager->isFeatureEnabled("spins1500"))
        spinManager->updateSpins1500(goal["timeleft"], goal["amount"], goal["max"]);
}

// Those of another game wait for their player there.
void freeSpinsWon(const Value&) {
    auto game = [] {
        auto* page = uiManager->scene<HoldsGamePage>();
        return page ? page->gameSlug() : "";
    };
    dataManager->player.after(13s, [=, winner = game()] {
        if (game() == winner) webViewManager->callJSStartCasinoFreespinsGamomat();
    });
}

void pageSent(const Value& message) {
    reloadCoinsLater();
    openWhenFree(message["payload"]);
}

void spinPointsWon(const Value& message) {
    dataManager->setSpinPoints(message["payload"]["amount"].number(0));
    showScrapbookAnimation();
    connectionManager->_dispatchChangeEvent();
}

void cardPartFound(const Value& message) {
    auto parts = message["payload"]["parts"];
    scrapbookEventManager->updateParts(parts);
    if (parts["new"].isTrue()) showScrapbookAnimation();
}

// An invitation was taken back or declined, or a friendship has ended.
void friendsChanged(const Value& message) {
    connectionManager->forgetHeld("friends/get");
    auto& invitations = dataManager->friendInvitationCount;
    int gone = invitations - int(message["payload"]["invites"].number(0));
    invitations -= gone;
    forgetFriendNews(message["payload"]["name"]);
    connectionManager->_dispatchChangeEvent();
    connectionManager->socialNews();
}

// How long the game needs to show a win.
Millis showingTime(const Value& game) {
    double delay = game["mobile"]["delay"].number(0);
    return delay > 0 ? Millis(long(delay)) : 2500ms;
}

// The news of a round comes when its reels have just begun to turn.
void afterRound(Callback<> show) {
    auto played = dataManager->getLastPlayedGames();
    if (!uiManager->isGameWebViewOnTop() || played.empty()) return show();
    uiManager->whenReelsStand(show, showingTime(dataManager->getGameBySlug(played.back())));
}

// Holds the bars until then, as afterReels does.
void celebrate(Callback<> show) {
    afterRound([show, bars = connectionManager->holdBars()] { show(); });
}

void challengeDone(const Value& message) {
    celebrate([payload = message["payload"]] {
        dailyChallengesManager->setProgress(payload["challengesCompleted"], payload["compilationStatus"]);
    });
}

// Only wins count for it, and its icon blinks.
void journeyWentOn(const Value& message) {
    celebrate([message, told = dataManager->getServerTime()] {
        if (auto progress = message["payload"]["progress"]) journeyManager->setProgress(progress["challenge"], told);
        setupNotification(message);
    });
}

// It comes with a new level, which is celebrated first.
void invited(const Value& message) {
    if (message["payload"]["layerSlug"].text() == "mobile2web")
        celebrate([] { mobileToWebManager->openMobile2WebTeaserOverlay(); });
}

void insurancePaid(const Value& message) {
    if (!winManager->isNew(message)) return;
    double before = dataManager->wallet.value_or(0);
    double chips = message.at("payload::rewards::chips").number(0), gained = chips;
    if (dataManager->takeBalance(message.at("payload::wallet::chips")))  // the bars may know of it already
        gained = std::clamp(*dataManager->wallet - before, 0.0, chips);
    auto rain = [chips, untold = winManager->keepBack(message, {gained})] { rainInsurance(chips); };
    celebrate([rain] { whenFree(rain, Millis::max(), 100ms); });  // after all that the round has brought
}

void raiseBiggestWin(double chips) { dataManager->setBiggestWin(std::max(dataManager->getBiggestWin(), chips)); }

Value winIn(const Value& message) { return message["data"] ? message["data"] : message["payload"]; }

// Perhaps on another device.
void itemUsed(const Value& message) {
    inventoryManager->onActivated(message["payload"]["item"]);
    connectionManager->_dispatchChangeEvent();
}

void biggestWin(const Value& message) {
    if (!winIn(message)["winAmount"] || !winManager->isNew(message)) return;
    NewBiggestWinVO win(winIn(message));
    celebrate([=] { raiseBiggestWin(win.winAmount); });
    const std::string overlay = "src.view.eventsystem.are-you-a-big-winner.winoverlay";
    views()[overlay].preload(
        dataManager->player.owned([=] { celebrate([=] { uiManager->showOverlayOrQueue(overlay, win); }); }));
}

void winnersStepReached(const Value& message) {
    auto win = winIn(message);
    if (!win["winAmount"] || !winManager->isNew(message)) return;
    BigWinnerLayerParamsVO step{
        win["winAmount"].number(0), win["nextWinAmount"].number(0), win["rewardAmount"].number(0)};
    celebrate([=] { bigWinnerManager->showWinLayer(step); });
}

void achievementsReached(const Value& message) {
    if (!winManager->isNew(message)) return;
    connectionManager->forgetHeld("achievements/all");
    for (auto& achievement : message["payload"]["achievements"].items())
        achievementManager->addCollectable(achievement);
    // What else the round has brought is celebrated first, but no other round comes between.
    auto show = [] {
        dataManager->player.after(0ms, [] { uiManager->showOverlayOrQueue("src.view.achievements.winoverlay"); });
    };
    uiManager->whenReelsStand(show, uiManager->isGameWebViewOnTop() ? 4500ms : 1900ms);
}

void wheelOffered(const Value& message) { multiWheelManager->updateWheelData(message["payload"]); }

// Progress shows in steps of 5 per cent, each once.
void notice(const Value& message) {
    auto payload = message["payload"];
    if (payload["type"].text() == "progress") {
        double percent = std::floor(payload["progress"].number(0) * 100 + 0.5);
        auto& shown = dataManager->shownProgress[payload["slug"].text()];
        if (percent <= 0 || std::fmod(percent, 5) != 0 || percent == shown) return;
        shown = percent;
    }
    setupNotification(message);
}

void walletChanged(const Value& message) {
    dataManager->takeBalance(message.at("payload::user::wallet::chips"));
    connectionManager->_dispatchChangeEvent();
}

// ---- the game round

std::string styleOf(const Value& won) {
    return dataManager->getGameBySlug(won["game"].text()) ? won["style"].text() : "";
}

// One of the three that all games share.
bool isMetal(const Value& won) {
    auto slug = won["slug"].text();
    return slug == "jackpot-bronze" || slug == "jackpot-silver" || slug == "jackpot-gold";
}

void showJackpotWon(const Value& won) {
    auto style = styleOf(won);
    if (style == "jackpot")
        uiManager->showJackpot(won);
    else if (isMetal(won))
        uiManager->showJackpot(won, true);
    else if (style == "prizepot")
        uiManager->checkAndOpenRealPrizeLayer({.prizepot = won});
    else if (style == "spinpot")
        uiManager->showOverlayOrQueue(
            "src.view.freespins.overlay", Value{{"amount", won["freespins"]}, {"betAmount", won["betAmount"]}});
}

// The player cannot afford another round like this one.
void tooFewChips(const std::string& game, double bet, const Value& bonus) {
    reloadCoinsLater();
    googleAnalyticsManager->trackEvent("User Status", "Bailout", game.empty() ? "nogame" : game, 1);
    auto help = [bet, since = loop->now()] { offerManager->bailout(bet, since); };
    if (!bonus["bailout"]) whenFree(help, Millis::max());
}

double chipsOf(const Value& levelUp) {
    auto rewards = levelUp["rewards"];
    double ofLinked = dataManager->isFacebookUser() ? rewards["facebookBonus"].number(0) : 0;
    return rewards[isMultiplied(levelUp) ? "eventCoins" : "coins"].number(0) + ofLinked;
}

// The bars show a lost stake at once, a round that wins when its reels stand, and what has a page of its own once that
// has told it.
void gameRound(const Value& message) {
    auto& data = *dataManager;
    double chipsBefore = data.wallet.value_or(0);
    auto levelBefore = data.level, progressBefore = data.levelProgress;
    auto payload = message["payload"], user = payload["user"], round = payload["round"];
    auto played = data.getLastPlayedGames();
    auto game = played.empty() ? "" : played.back();
    if (user["wallet"]) {
        data.takeBalance(user["wallet"]["chips"]);
        appsflyerManager->gameSpinDetected();
        double bet = round["betAmount"].number(0);
        if (bet > data.wallet.value_or(0)) tooFewChips(game, bet, user["bonus"]);
    }
    bool isRisen = user["level"].number(0) > data.level.value_or(0);
    if (auto level = user["level"].number()) data.level = level;
    if (auto progress = user["levelProgress"].number()) data.levelProgress = progress;
    if (auto multiplier = user["multiplier"].number()) data.multiplier = multiplier;
    if (isRisen) data.whenOutdated();
    if (round) {
        data.lastWinAmount = round["winAmount"].number();
        if (auto bet = round["betAmount"]; bet != 0) data.lastBetAmount = bet.number();  // a free spin is none
    }
    // Of a win at most this is kept back: the bars may know of it already.
    double gained = std::max(0.0, data.wallet.value_or(0) - chipsBefore + round["betAmount"].number(0));
    bool isNew = winManager->isNew(message);
    if (Value risen = user["levelUp"]; risen && isNew) {
        auto untold = winManager->keepBack(risen, {std::min(chipsOf(risen), gained), levelBefore, progressBefore});
        afterRound([risen, untold] { uiManager->showBigLevelUp(risen); });
    }
    data.takeJackpots(user["jackpotData"]["jackpots"]);
    auto won = user["jackpotData"]["jackpotWon"][0];
    bool isWin = round["winAmount"].number(0) > 0, isJackpot = styleOf(won) == "jackpot" || isMetal(won);
    double record = isWin && !isJackpot ? *data.lastWinAmount : 0;
    if (isWin) afterReels(showingTime(data.getGameBySlug(game)), [record] { raiseBiggestWin(record); });
    if (won && isNew) {
        auto untold = winManager->keepBack(won, {isJackpot ? std::min(won["amount"].number(0), gained) : 0});
        afterReels(3s, [won, untold] { showJackpotWon(won); });
    }
    connectionManager->_dispatchChangeEvent(!isWin);
}

// ---- which news is whose: the first rule that fits

struct Rule {
    std::string_view target, type;  // "": any
    void (*apply)(const Value& message);
    const char* needs = "payload";  // a place in the message that must be there
    std::string_view event = "";
};
constexpr Rule rules[] = {
    {"user", "payload", wheelCharged, "payload::user::fortune::user"},
    {"user", "payload", insurancePaid, "payload", "insurance-used"},
    {"user", "payload", itemUsed, "payload::item", "item-used"},
    {"", "info", invited},
    {"", "payload", spinGoalReached, "payload", "spin-reached"},
    {"", "payload", spinCounted, "payload", "spin-update"},
    {"user", "spinpoints", spinPointsWon},
    {"user", "daily-challenge", challengeDone},
    {"user", "challenge", journeyWentOn},
    {"user", "journey", journeyWentOn},
    {"broadcast", "", setupNotification},
    {"user", "friends", friendsChanged},
    {"user", "scrapbook", cardPartFound},
    {"user", "newBiggestWin2", winnersStepReached, "type"},
    {"user", "newBiggestWin", biggestWin, "type"},
    {"user", "unclaimedAchievements", achievementsReached, "payload::achievements"},
    {"user", "freespins", freeSpinsWon, "type"},
    {"user", "layer", pageSent},
    {"user", "notification", notice},
    {"", "mwheel", wheelOffered},
    {"user", "wallet", walletChanged},
    {"user", "payload", gameRound},
};

bool fits(const Rule& rule, const Value& message) {
    return (rule.target.empty() || message["target"].text() == rule.target) &&
           (rule.type.empty() || message["type"].text() == rule.type) && message.at(rule.needs) &&
           (rule.event.empty() || message["payload"]["event"].text() == rule.event);
}

}  // namespace

void openWhenFree(const Value& page) {
    whenFree([page] { offerManager->showOfferWithURL(page["url"].text(), page["id"], true); }, 5min);
}

void showScrapbookAnimation() {
    if (!uiManager->isGameWebViewOnTop() || uiManager->isOverlayOnTop()) return;
    soundManager->playSFX("spinpointcollect");
    if (bridge) bridge->showParticleEffect(3, 17, utf8Lower(eventManager->getSpinPointIcon()));
}

void applyLiveUpdate(const Value& message) {
    auto payload = message["payload"];
    apteligentManager->logBreadcrump("Calling webSocketsEventHandler target:" + message["target"].text() +
                                     "   type:" + message["type"].text() + "   event:" + payload["event"].text());
    if (payload["inventory"]) dataManager->whenInventory(payload["inventory"]);
    for (auto& rule : rules)
        if (fits(rule, message)) return rule.apply(message);
    if (!applyFriendNews(message)) __d("No feature waits for this news: " + message["type"].text());
}
