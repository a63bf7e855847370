#include "src/manager/teaserManager.h"

#include "platform/address.h"
#include "src/data/vo/infoLayerParamsVO.h"
#include "src/manager/adManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/bars.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

namespace {
using Param = const std::string&;

void openInsurance(Param) { uiManager->showOverlay("src.view.insurance.info"); }

void offerInsurance(Param param) {
    double end = inventoryManager->getActiveItem("insurance")["end"].number(0);
    end > dataManager->getServerTime() ? openInsurance(param) : uiManager->showInsurance();
}

void openDirectLink(Param target) {
    connectionManager->getPortalURL(target, uiManager->awaited([](const Value& answer) {
        if (answer) webLayer->open({.address = answer["directLink"].text(), .waitBlocker = true});
    }));
}

void openInfoTeaserOf(Param event) {
    if (Value entry = eventManager->getInfoTeaserByEvent(event); entry["teaser"]["config"])
        teaserManager->openInfoTeaser(entry);
}

// "event::board::span", the last one if the board has several.
void openBoard(Param param, bool isOfEvent, bool rounds = false) {
    auto parts = split(param, "::");
    if (parts.size() < 2) return;
    Value board{{"eventSlug", parts[0]}, {"boardSlug", parts[1]}};
    if (rounds) board.set("rounds", true);
    if (!isOfEvent && parts.size() > 2) board.set("boardSpan", parts[2]);
    uiManager->showOverlay("src.view.eventsystem." + (isOfEvent ? parts[0] : "generic") + ".leaderboard", board);
}

void connectAccount(Param network) {
    if (network == "fbconnect" && uiManager->scene<HoldsGamesList>()) loginProcess->connectFacebook();
}

// A picture tells what the player has, and a button leads on.
void explain(const char* picture, const char* button, Callback<> then = {}) {
    uiManager->showOverlay("src.view.eventsystem.misc.infolayer.overlay",
        InfoLayerParamsVO{.layerName = picture, .buttonText = _S(button), .buttonCallBack = then});
}

constexpr struct {
    const char* word;
    void (*run)(Param);
} actions[] = {
    {"directlink", openDirectLink},
    {"website", [](Param address) { webLayer->open({.address = address, .waitBlocker = true}); }},
    {"layer", [](Param address) { webLayer->open({.address = address}); }},
    {"game", [](Param game) { gameManager->startGame(game); }},
    {"offer", [](Param offer) { offerManager->showOfferWithSlug(offer, true); }},
    {"overlay", [](Param view) { uiManager->showOverlay(view); }},
    {"superteaser", [](Param slug) { mainBar->showSuperTeaser(slug, false); }},
    {"infoteaser", openInfoTeaserOf},
    {"event-leaderboard", [](Param board) { openBoard(board, true); }},
    {"generic-leaderboard", [](Param board) { openBoard(board, false); }},
    {"generic-rounds-leaderboard", [](Param board) { openBoard(board, false, true); }},
    {"xp-booster-inv", [](Param) { explain("double-xp", "button.ok"); }},
    {"chip-booster-inv", [](Param) { explain("chip-bonus", "shop.label_shop", [] { uiManager->openShop(); }); }},
    {"insuranceOffer", offerInsurance},
    {"insuranceactive", openInsurance},
    {"journey", [](Param) { journeyManager->showRoadToVegas(); }},
    {"scrapbook", [](Param) { scrapbookEventManager->showScrapbook(); }},
    {"scrapbookoffer", [](Param) { scrapbookEventManager->showGamesOffers(); }},
    {"scrapbookwinners", [](Param) { scrapbookEventManager->showScrapbook(true); }},
    {"kwizzad", [](Param) { adManager->startQuizAd(); }},
    {"randomQuiz", [](Param) { adManager->startRandomAd(false, false, "lobby"); }},
    {"custom", connectAccount},
    {"bigWinnerInfoLayer", [](Param) { bigWinnerManager->openWinInfoLayer(); }},
    {"bigWinnerInteractTopTeaser", [](Param) { bigWinnerManager->onInteractTopTeaser(); }},
    {"mobile2web", [](Param) { mobileToWebManager->openMobile2WebOverlay(); }},
};
}  // namespace

TeaserManager::TeaserManager() {
    listen(dataManager->whenCleared, [this] { waiting_ = {}; });
}

void TeaserManager::hold() {
    held_ = true;
    waiting_ = {};
}

void TeaserManager::release() {
    held_ = false;
    std::exchange(waiting_, {})();
}

void TeaserManager::touchOnTeaserSimple(const std::string& action, const std::string& param) {
    if (held_) return void(waiting_ = [=, this] { touchOnTeaserSimple(action, param); });
    __d("teaser " + action + " " + withoutQuery(param));
    apteligentManager->logBreadcrump("onTouchTeaser: " + action);
    for (auto& known : actions)
        if (known.word == action) return known.run(param);
    __w("teaser: there is nothing for " + action);
}

void TeaserManager::touchOnTeaser(const Value& slot) {
    Value action = slot["actions"][0];
    guarded("touchOnTeaser", [&] { touchOnTeaserSimple(action["action"].text(), action["param"].text()); });
}

bool TeaserManager::openInfoTeaser(const Value& entry) {
    Value teaser = entry["teaser"], offer = teaser["config"]["offerslug"];
    if (offer.isText()) {
        bool isUnasked = held_;  // it comes by itself
        Callback<> show = [=] { offerManager->showOfferWithSlug(offer.text(), true, false, {}, isUnasked); };
        held_ ? void(waiting_ = show) : show();
        return false;
    }
    std::string view = viewOf(teaser, "infoteaser");
    auto known = views().find(view);
    if (known == views().end()) return true;
    Callback<> open = dataManager->player.owned([=, before = uiManager->getCurrentOverlayName()] {
        if (uiManager->getCurrentOverlayName() == before) uiManager->showOverlay(view, entry, {.noLowProfile = true});
    });
    known->second.preload(uiManager->awaited(open));
    return true;
}

std::string TeaserManager::viewOf(const Value& teaser, const std::string& kind) const {
    const std::string folder = "src.view.eventsystem.", own = folder + teaser["slug"].text() + "." + kind;
    return !teaser["isGeneric"].isTrue() && views().contains(own) ? own : folder + "generic." + kind;
}
