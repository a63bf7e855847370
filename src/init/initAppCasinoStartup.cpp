#include "src/init/initAppCasinoStartup.h"

#include "src/init/asyncServerCalls.h"
#include "src/manager/adManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/intercomManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/scenes.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"

namespace {
void leaveScene(Sequence& load, Callback<> done) {
    mainBar->hide();
    auto showSplash = [] { uiManager->showSplash(); };
    if (uiManager->getCurrentSceneName() != sceneNames::lobby) scenes->remove(sceneNames::lobby);  // it waits behind
    if (auto* game = uiManager->scene<HoldsGamePage>()) {
        game->hideWebView();
        load.after(30ms, showSplash);
        load.after(500ms, [done] {
            uiManager->removeCurrentScene();  // else the game would come back when the first screen closes
            done();
        });
    } else if (!uiManager->getCurrentSceneName().empty()) {
        uiManager->removeCurrentScene();
        load.after(30ms, showSplash);
        load.after(30ms, done);
    } else {
        done();
    }
}

void loadGames(Sequence& load, Callback<> done) {
    connectionManager->loadGameList(load.owned([done](const Value& answer) {
        if (!answer) return;  // a login follows, and another load
        dataManager->setGames(gameManager->checkGameListCompatible(answer["games"]));
        dataManager->setFreeSpins(answer["freespins"]);
        eventManager->reInitEventData();  // some invite to a game
        done();
    }));
}

void loadFortuneWheel(Sequence& load, Callback<> done) {
    connectionManager->loadFortuneWheelData(load.owned([done](const Value& answer) {
        if (!answer) return;
        dataManager->setFortuneWheel(answer["fortune"]);
        done();
    }));
}

void buildBottomBar(Sequence&, Callback<> done) {
    bottomBar->init();
    done();
}

void startServices(Sequence&, Callback<> done) {
    offerManager->init();
    connectionManager->startHeartbeat();
    uiManager->reset();
    intercomManager->registerUser();
    done();
}

// Goes on when the player has closed everything, or when nothing has opened in time.
void waitForPlayer(Sequence& load, Callback<> done, Millis patience = 5s) {
    constexpr Millis moment = 100ms;
    load.after(moment, [=, &load] {
        if (uiManager->isAnyOverlayShown()) return waitForPlayer(load, done, 0ms);
        patience > moment ? waitForPlayer(load, done, patience - moment) : done();
    });
}

// The service tells it until the lobby has stood for a while, for which not everybody stays.
void showDailyBonus(Sequence& load, Callback<> done) {
    auto bonus = std::exchange(dataManager->dailyBonusData, {});  // the next heartbeat no longer tells it
    if (!bonus || (bonus->p_time && bonus->p_time == dataManager->getLocalConfigValue("seenDailyBonus"))) return done();
    uiManager->hideWaitBlocker();
    uiManager->showOverlayOrQueue("src.view.dailyloginbonus.overlay", *bonus);
    waitForPlayer(load, [done, time = bonus->p_time] {
        dataManager->setLocalConfigValue("seenDailyBonus", time);
        done();
    });
}

void showRealPrize(Sequence& load, Callback<> done) {
    for (auto& prize : dataManager->getFortuneWheelOpenWinnings().items()) {
        uiManager->hideWaitBlocker();
        if (!uiManager->checkAndOpenRealPrizeLayer({.prizepot = prize})) return waitForPlayer(load, done);
    }
    done();
}

// What the player chooses there opens when the lobby stands.
void showEvent(Sequence& load, Callback<> done) {
    teaserManager->hold();
    Value event = eventManager->getAutoStartInfoTeaser();
    bool isUnwanted = scrapbookEventManager->getSplash(event["teaser"]["slug"].text());
    if (!event["teaser"]["config"] || isUnwanted) return done();
    uiManager->hideWaitBlocker();
    teaserManager->openInfoTeaser(event) ? waitForPlayer(load, done, 9s) : done();  // its pictures may take 8 s
}

void buildMainBar(Sequence&, Callback<> done) {
    bottomBar->hide();
    mainBar->init();
    mainBar->stopAnimations();
    mainBar->hide();
    done();
}

void startCalls(Sequence& load, Callback<> done) {
    startAsyncServerCalls(load);
    done();
}

void enterLobby(Sequence&, Callback<> done) {
    uiManager->hideWaitBlocker();
    uiManager->start(done);  // a page that waits for the lobby brings a blocker of its own
}

// The drawer with the ways to register, for who has not done so yet, and the event that the player has just read about.
void showSuperTeaser(Sequence& load, Callback<> done) {
    std::string slug = eventManager->getAutoStartInfoTeaser()["eventId"].text();
    if (teaserManager->hasWaiting()) slug = "";  // the page has led on already
    load.after(1500ms, [event = slug] {
        bool isFree = uiManager->isInLobby() && !uiManager->isAnyOverlayShown();  // the player may be elsewhere by now
        bool hasDrawer = !dataManager->isUserEmailSet() && mainBar->showSuperTeaser("login", false, false);
        if (!isFree) return;
        if (hasDrawer && initAppCasinoStartup->signedUp)
            mainBar->openSuperTeaser();
        else if (!event.empty())
            mainBar->showSuperTeaser(event, true);
    });
    done();
}

void showBars(Sequence&, Callback<> done) {
    connectionManager->_dispatchChangeEvent();
    bool isFree = !uiManager->isAnyOverlayShown();
    if (isFree && uiManager->isInLobby()) {
        bottomBar->hide(true);
        bottomBar->show();
    }
    mainBar->updateTeaser(true);
    mainBar->show();
    if (isFree) mainBar->resumeAnimations();
    adManager->disableAdBlock();
    rewardManager->startCheckingDataParams();  // what it opens would not outlive the way to the lobby
    teaserManager->release();
    done();
}

constexpr Sequence::Step steps[] = {
    {"leaveScene", leaveScene},
    {"loadGames", loadGames},
    {"loadFortuneWheel", loadFortuneWheel},
    {"buildBottomBar", buildBottomBar},
    {"startServices", startServices},
    {"showDailyBonus", showDailyBonus},
    {"buildMainBar", buildMainBar},  // chips in place of a prize fly into its wallet
    {"showRealPrize", showRealPrize},
    {"showEvent", showEvent},
    {"startCalls", startCalls},
    {"enterLobby", enterLobby},
    {"showSuperTeaser", showSuperTeaser},
    {"showBars", showBars},
};
}  // namespace

void InitAppCasinoStartup::hide() {
    mainBar->hide();
    bottomBar->hide(true);
}

void InitAppCasinoStartup::loadCasino(bool isNew, Callback<> reachedLobby) {
    signedUp = isNew;
    begunAt = dataManager->getServerTime();
    dataManager->firstvisit = true;
    webLayer->blockLayer(false);
    uiManager->showSplash();
    run(steps, {.name = "initAppCasinoStartup executeSequence ", .pause = 15ms, .progress = 0.85, .most = 1.5},
        std::move(reachedLobby));
}
