#include "src/manager/scrapbookEventManager.h"

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
constexpr int active = 1, complete = 2;  // how far a stage is; 0: locked, 3: collected, as with groups

struct Look {
    std::string_view collection, view, texts;
};
constexpr Look looks[] = {{"silvester2016", "newyear2016-sb", "newyear2016-sb"},
    {"halloween2016-mobile", "halloween2016", "halloween2016"}, {"easter2017-prizes", "easter2017-sb", "easter2017-sb"},
    {"easter2017-chips", "easter2017-sb", "easter2017-sb-noprizes"},
    {"carnival2017", "karneval2017-sb", "karneval2017-sb"}};

std::string splashKey(const std::string& view) { return "do_not_show_scrapbook_" + view + "_intro"; }

std::string lookOf(const Value& collection, std::string_view Look::*part) {
    std::string slug = collection.at("config::collection::slug").text();
    auto look = std::ranges::find(looks, slug, &Look::collection);
    return look == std::end(looks) ? slug : std::string(look->*part);
}
}  // namespace

ScrapbookEventManager::ScrapbookEventManager() {
    listen(dataManager->whenCleared, [this] { reset(); });
    listen(dataManager->whenOutdated, [this] {
        configId_ = {};
        if (collection_) loadConfig();
    });
}

void ScrapbookEventManager::loadConfig(Callback<bool> done) {
    if (configId_) return loadCollection(done);
    connectionManager->loadScrapbookConfig(owned([=, this](const Value& answer) {
        configId_ = answer["collections"][0]["collectionId"];
        if (!configId_) return done(false);
        themeManager->eventCollection = int(configId_.whole());
        loadCollection(done);
    }));
}

void ScrapbookEventManager::loadCollection(Callback<bool> done) {
    auto take = [=, this, before = collection_.copy()](const Value& collection) {
        if (!collection["config"]) return done(false);
        if (collection_ != before) return loadCollection(done);  // the answer may be older than what is held
        collection_ = collection.copy();
        updates();
        done(true);
    };
    connectionManager->loadScapbookCollection(configId_, owned(take));
}

void ScrapbookEventManager::reset() { configId_ = collection_ = offerConfig_ = {}; }

std::string ScrapbookEventManager::getActiveSlug() const { return lookOf(collection_, &Look::view); }
std::string ScrapbookEventManager::getActiveLocaSlug() const { return lookOf(collection_, &Look::texts); }

std::string ScrapbookEventManager::getView() const {
    std::string view = "src.view.scrapbook." + getActiveSlug() + ".overlay";
    return views().contains(view) ? view : "";
}

// ---- stages and groups

int ScrapbookEventManager::getActiveStageId() const {
    for (auto& stage : collection_["stages"].items())
        if (stage["status"].number(0) < collected) return int(stage["configId"].whole());
    return -1;
}

int ScrapbookEventManager::getCollectableStageId() const {
    for (auto& stage : collection_["stages"].items())
        if (stage["status"] == complete) return int(stage["configId"].whole());
    return -1;
}

bool ScrapbookEventManager::isStageMissing() const { return getActiveStageId() >= 0 && collection_["groups"].empty(); }

Value ScrapbookEventManager::getShownStage() const {
    Value stages = collection_["config"]["stages"];
    int id = getActiveStageId();
    return id < 0 ? stages[std::to_string(stages.size())] : stages[std::to_string(id)];
}

std::string ScrapbookEventManager::getStageName() const { return collection_.at("config::stages::1::slug").text(); }

Value ScrapbookEventManager::getGroupStatus(const Value& groupId) const {
    Value group = collection_["groups"][groupId.text()];
    return group ? group : Value{{"parts", getShownStage()["partsGroup"]}, {"status", collected}};
}

double ScrapbookEventManager::getCurrentStagePartsCount() const {
    double parts = 0;
    for (auto& group : collection_["groups"].items()) parts += group["parts"].number(0);
    return parts;
}

std::string ScrapbookEventManager::getLotNumber(int stage) const {
    Value lots = collection_["lotNumbers"];
    long long lot = collection_.at("config::stages")[std::to_string(stage)]["lot"].whole(1);
    return (lot >= 1 && lot <= (long long)lots.size() ? lots[size_t(lot - 1)] : lots[0]).text();
}

bool ScrapbookEventManager::getSplash(const std::string& view) const {
    return dataManager->getLocalConfigValue(splashKey(view.empty() ? getActiveSlug() : view)).isTrue();
}

void ScrapbookEventManager::setSplash(bool off, const std::string& view) {
    dataManager->setLocalConfigValue(splashKey(view.empty() ? getActiveSlug() : view), off);
}

// ---- what the player does

void ScrapbookEventManager::openScrapbookParts(Callback<const std::optional<Opened>&> done) {
    connectionManager->openScrapbookParts(configId_, owned([=, this, stage = getActiveStageId()](const Value& answer) {
        Value reply = answer["openParts"];
        if (!reply) return done({});
        if (stage != getActiveStageId()) return done(Opened{});
        double enough = getShownStage()["partsGroup"].number(0);
        Opened opened;
        for (auto& [id, group] : collection_["groups"].fields()) {
            auto parts = reply["groups"][id]["parts"].number();
            if (!parts) continue;
            opened[id] = *parts - group["parts"].number(0);
            group.set("parts", *parts);
            if (group["status"] == collecting && *parts == enough) group.set("status", full);
        }
        updateParts(reply["parts"]);
        done(opened);
    }));
}

void ScrapbookEventManager::collectGroupReward(const Value& groupId, Callback<std::optional<double>> done) {
    auto take = [=, this, stage = getActiveStageId()](std::optional<double> chips) {
        if (chips && stage == getActiveStageId()) {
            collection_["groups"][groupId.text()].set("status", collected);
            checkStageStatus();
        }
        done(chips);
    };
    connectionManager->collectGroupReward(configId_, groupId, owned(take));
}

void ScrapbookEventManager::checkStageStatus() {
    for (auto& group : collection_["groups"].items())
        if (group["status"] != collected) return;
    for (auto& stage : collection_["stages"].items())
        if (stage["status"] == active) stage.set("status", complete);
}

void ScrapbookEventManager::collectStageReward(int stageId, Callback<const std::optional<StageReward>&> done) {
    connectionManager->collectStageReward(configId_, stageId, owned([=, this](const Value& answer) {
        Value reply = answer["stageReward"];
        if (!reply["r"].isTrue()) return done({});
        // The groups of the next stage come when the album is loaded again, which may have happened meanwhile.
        if (getCollectableStageId() == stageId)
            collection_.set("stages", reply["stages"])
                .set("groups", Value::record())
                .set("lotNumbers", reply["lotNumbers"]);
        done(StageReward{reply["reward"]["chips"].number(0), getLotNumber(stageId)});
        updates();
    }));
}

void ScrapbookEventManager::playRiskGame(Callback<bool, double> done) {
    connectionManager->playRiskGame(configId_, owned([=, this](const Value& answer) {
        Value game = answer["riskgame"];
        if (!game) return done(false, getHiddenPartsCount());
        bool won = game["won"].isTrue();
        Value parts = won ? game["parts"] : Value{{"hidden", 0}, {"riskgame", false}};
        done(won, parts["hidden"].number(0));
        updateParts(parts);
    }));
}

// The player wants to see it, and it has not come yet.
void ScrapbookEventManager::loadFor(Callback<> show) {
    loadConfig(uiManager->awaited([=](bool ok) { ok ? show() : uiManager->tellRefusal(); }));
}

void ScrapbookEventManager::showGamesOffers() {
    if (!collection_) return loadFor([this] { showGamesOffers(); });  // their page has its title
    if (getView().empty()) return uiManager->tellRefusal();
    Callback<const Value&, const Value&> open = uiManager->awaited([](const Value& games, const Value& config) {
        if (config)
            return uiManager->showOverlay("src.view.em-offer.overlay", Value{{"games", games}, {"config", config}});
        __d("no Games");
        uiManager->tellRefusal();
    });
    connectionManager->getEMGames(owned([=, this](const Value& answer) {
        Value games = answer["games"];
        if (games.empty()) return open({}, {});
        getOfferConfig([=](const Value& config) { open(games, config); });
    }));
}

void ScrapbookEventManager::getOfferConfig(Callback<const Value&> done) {
    if (offerConfig_) return done(offerConfig_);
    connectionManager->getEMOfferConfig(owned([=, this](const Value& answer) {
        offerConfig_ = answer["config"];
        done(offerConfig_);
    }));
}

void ScrapbookEventManager::getWinners(Callback<const Value&> done) {
    connectionManager->getScrapbookWinner(configId_, done);
}

void ScrapbookEventManager::updateParts(const Value& parts) {
    if (!collection_) return;
    collection_.set("parts", parts);
    updates();
}

void ScrapbookEventManager::showScrapbook(bool winners) {
    if (!collection_) return loadFor([=, this] { showScrapbook(winners); });
    std::string view = getView();
    if (view.empty()) return uiManager->tellRefusal();
    uiManager->initFeature({.featureName = "scrapbook",
        .featureText = _S(getActiveSlug() + ".title"),
        .onCompleteCallback = owned([=](bool ok, int) {
            if (ok) uiManager->showOverlay(view, winners);
        })});
}
