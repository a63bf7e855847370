#include "src/manager/gameManager.h"

#include <algorithm>

#include "platform/device.h"
#include "platform/plugins.h"
#include "platform/unicode.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/utils/log.h"

namespace {
bool contains(const std::vector<std::string>& list, const std::string& slug) {
    return std::find(list.begin(), list.end(), slug) != list.end();
}

std::vector<std::string> unlockedGames() {
    std::vector<std::string> slugs;
    for (auto& slug : dataManager->getLocalConfigValue("unlocked_games").items()) slugs.push_back(slug.text());
    return slugs;
}

// How large the pages of one provider draw themselves.
std::string resolution() {
    std::string mode = dataManager->getConfigValueSave("boomingGameMode").text("safe");
    if (mode == "save") return "700";
    if (mode != "normal") return "1400";
    double height = bridge ? bridge->getDeviceSize().height : 1920;
    double memory = bridge ? deviceConfig->totalDeviceMemory() : 3000;
    if (height >= 1920 && memory >= 1800) return "1920";
    if (height >= 1400 && memory >= 950) return "1400";
    return height >= 900 && memory >= 800 ? "900" : "700";
}
}  // namespace

GameManager::GameManager() {
    listen(dataManager->whenCleared, [this] { startedAt_ = {}; });
}

bool GameManager::checkGameCompatible(const Value& game) const {
    double memory = deviceConfig->totalDeviceMemory();
    return memory == -1 || game["mobile"]["minDeviceMemory"].number(0) <= memory;
}

Value GameManager::checkGameListCompatible(const Value& games) const {
    Value kept = Value::list();
    for (auto& game : games.items()) {
        if (!checkGameCompatible(game)) continue;
        if (dataManager->isPremiumGamesDisabled() && (!game["mobile"] || game["mobile"]["isPremium"].isTrue()))
            __d("Game is locked because Premium games are disabled");
        else
            kept.add(game);
    }
    return kept;
}

bool GameManager::isLocked(const std::string& slug) const {
    auto level = dataManager->getGameBySlug(slug)["mobile"]["unlockLevel"].number();
    return level && *level != 1 && *level > dataManager->level.value_or(0);
}

bool GameManager::isUserUnlocked(const std::string& slug) const {
    Value game = dataManager->getGameBySlug(slug);
    auto level = game["mobile"]["unlockLevel"].number();
    return game &&
           (level == 1 || (level && *level < dataManager->level.value_or(0)) || contains(unlockedGames(), slug));
}

bool GameManager::isOpenedByPremium(const std::string& slug) const {
    return dataManager->isPremium() && dataManager->getGameBySlug(slug)["mobile"]["premiumSkip"].number(0) == 1;
}

void GameManager::unlock(const std::string& slug) {
    Value slugs = Value::list();
    for (auto& known : unlockedGames()) slugs.add(known);
    dataManager->setLocalConfigValue("unlocked_games", slugs.add(slug));
}

void GameManager::unlockGameByPayment(const std::string& slug) {
    dataManager->getGameBySlug(slug)["mobile"].set("unlockLevel", dataManager->level);
}

bool GameManager::isGameInStartList(const std::string& slug) const { return contains(started_, slug); }

void GameManager::startGame(const std::string& slug) {
    auto* running = uiManager->scene<HoldsGamePage>();
    if (!running || running->gameSlug() != slug) return preStartGame(slug);
    if (uiManager->isOverlayOnTop()) uiManager->hideOverlay();
}

void GameManager::preStartGame(const std::string& slug, Callback<> breakLock) {
    Value game = dataManager->getGameBySlug(slug);
    if (!game || isStarting()) return;
    if (uiManager->isOverlayOnTop()) uiManager->hideOverlay();  // who asks for a game has done with it
    mainBar->hideSuperTeaser();
    Value settings = game["mobile"];
    if (!settings["unlockLevel"]) settings.set("unlockLevel", 0);
    if (!isLocked(slug) && !isUserUnlocked(slug)) {
        unlock(slug);
        if (breakLock) return breakLock();  // the next tap starts it
    }
    if (settings["isPremium"].isTrue() && !dataManager->isPremium())
        return offerManager->openPremiumLockOffer([] {
            uiManager->showMessageLayer(
                {.title = "Premium", .desc = _S("games.locked_title"), .titleType = "premium", .descYOffset = -15});
        });
    if (showLock(game) || showJackpotInfo(game)) return;
    _startGame(slug);
}

bool GameManager::showLock(const Value& game) {
    std::string slug = game["slug"].text();
    if (!isLocked(slug) || isOpenedByPremium(slug)) return false;
    bool isForSale = inventoryManager->hasAvailableItem("unlock-game") || inventoryManager->getInvConfig("unlock-game");
    if (dataManager->isFeatureEnabled("unlockGames") && isForSale) {
        uiManager->showOverlay("src.view.unlockGame.overlay", Value{{"gameSlug", slug}});
        return true;
    }
    uiManager->showMessageLayer({.title = _S("games.locked_title"),
        .desc = _S("games.locked_desc", {{"level", game["mobile"]["unlockLevel"]}}),
        .titleType = "locked",
        .height = 120,
        .titleYOffset = 15,
        .descYOffset = -35});
    return true;
}

// What can be won, once for each game and run. The player closes that layer to start the game.
bool GameManager::showJackpotInfo(const Value& game) {
    auto jackpots = game["jackpots"].items();
    std::string slug = game["slug"].text();
    if (jackpots.empty() || isGameInStartList(slug)) return false;
    bool isPrizepot = jackpots[0]["style"] == "prizepot";
    Value hidden = dataManager->config["layerControl"][isPrizepot ? "hidePrizepotInfoLayer" : "hideJackpotInfoLayer"];
    if (hidden && hidden != false) return false;

    Value about{{"style", isPrizepot ? "prizepot" : "jackpot"}, {"game", slug}};
    auto add = [&](const Value& jackpot, const std::string& number) {
        about.set("amount" + number, jackpot["amount"].number(0)).set("minbet" + number, jackpot["minBetAmount"]);
    };
    bool isTriple = !isPrizepot && jackpots.size() == 3;
    if (isTriple)
        for (size_t i = 0; i < 3; ++i) add(jackpots[i], std::to_string(i + 1));
    else
        add(jackpots[0], "");
    if (isPrizepot) about.set("amount", 0).set("title", jackpots[0]["prizeTitle"]).set("prize", jackpots[0]["prize"]);
    uiManager->showOverlay(isTriple ? "src.view.jackpot.info_triple" : "src.view.jackpot.info", about, {.force = true});
    return true;
}

bool GameManager::isStarting() const { return startedAt_ == uiManager->stepsBack(); }

void GameManager::_startGame(const std::string& slug) {
    if (isStarting() || webLayer->isActive()) return;
    if (!isGameInStartList(slug)) started_.push_back(slug);
    webLayer->blockLayer();
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->rest(true);  // its player has done with it
    appsflyerManager->gameClicked(slug);
    if (dataManager->getGameBySlug(slug)) startedAt_ = uiManager->stepsBack();
    openSession(slug, [this, slug](const std::string& link) {
        startedAt_ = {};
        if (link.empty()) return giveUpStart();
        uiManager->unblockSceneChanges();  // by a screen that has opened meanwhile: the game is there when it closes
        uiManager->showWebView({.link = link, .gameId = slug});
        soundManager->playSFX("button_game");
    });
}

void GameManager::restartGame() {
    auto* game = uiManager->scene<HoldsGamePage>();
    if (!game || isStarting()) return;
    openSession(game->gameSlug(), [this, slug = game->gameSlug()](const std::string& link) {
        auto* game = uiManager->scene<HoldsGamePage>();
        if (!game || game->gameSlug() != slug) return;
        link.empty() ? giveUpStart() : game->loadContent(link);
    });
}

void GameManager::openSession(const std::string& slug, Callback<const std::string&> done) {
    Value game = dataManager->getGameBySlug(slug);
    if (!game) return;
    auto answered = [=, this, before = uiManager->stepsBack()](const std::string& link, const Value&) {
        if (before == uiManager->stepsBack()) done(link.empty() ? "" : completeLink(link, game));
    };
    connectionManager->playGame(game, owned(answered));
}

// Whatever runs goes on, and any game can be started.
void GameManager::giveUpStart() {
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->rest(webLayer->isShown());
    webLayer->unBlockLayer();
    mainBar->showWaitState(false);
    uiManager->tellRefusal("connection.server_error_play");
}

std::string GameManager::completeLink(const std::string& link, const Value& game) const {
    std::string type = game["mobile"]["integrationType"].text(), sound = soundManager->isEnabled() ? "1" : "0";
    if (type != "html5_gamomat") {
        std::string fitting =
            type == "html5_booming" ? replaceAll(link, "resolution=1400", "resolution=" + resolution()) : link;
        return fitting + (link.find('?') == link.npos ? "?" : "&") + "sound=" + sound;
    }
    auto [shortSide, longSide] = std::minmax(stage->area.pixelWidth, stage->area.pixelHeight);
    double width = longSide - mainBar->getTopBarHeight();
    return link + "&width=" + numberText(width) + "&height=" + numberText(shortSide) + "&sound=" + sound +
           "&music=" + sound + "&deviceCategory=iphone6";
}

void GameManager::openHelpSupport() const {
    Value address = dataManager->config["supportEmail"];
    if (dataManager->isPalvaneApp())
        openEmailApp(address.text(), dataManager->config["supportEmailSubject"].text());
    else if (bridge)
        guarded("showIntercom", [] { bridge->showIntercom(); });
    else
        openEmailApp(address.text());
}

void GameManager::openEmailApp(std::string address, std::string subject) const {
    if (address.empty()) return uiManager->tellRefusal();
    address = "mailto:" + replaceAll(utf8Lower(address), "mailto:", "");
    if (!subject.empty()) address += "?subject=" + urlEncode(replaceAll(subject, "%userid%", dataManager->userId));
    device->openAddress(address);
}
