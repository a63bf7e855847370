#pragma once
#include <map>
#include <optional>
#include <string>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// The running card album. Rounds earn card parts that stay hidden until the player opens them in the album, where they
// fill the 24 groups of a stage. A full group pays chips, a full stage chips and a ticket for the draw.
class ScrapbookEventManager : Scope {
public:
    static constexpr int collecting = 1, full = 2, collected = 3;  // how far a group is

    ScrapbookEventManager();
    void loadConfig(Callback<bool /*ok*/> done = {});  // the album as the service knows it now
    void reset();
    Listeners<> updates;  // called when parts were found or opened, and when the stages have changed

    // ---- the album; without one all is absent, "" or 0
    bool hasCollectionActive() const { return bool(collection_); }
    std::string getActiveSlug() const;                                   // of its view and pictures
    std::string getActiveLocaSlug() const;                               // of its texts
    std::string getView() const;                                         // "" also when it is newer than the app
    Value getGroups() const { return collection_["config"]["groups"]; }  // {slug, groupId}

    int getActiveStageId() const;       // counted from 1; -1: all are collected
    int getCollectableStageId() const;  // -1: none is complete
    bool isStageMissing() const;        // the next one's groups have not come yet
    Value getShownStage() const;        // the active one, in the end the last: {slug, partsTotal, partsGroup, …}
    std::string getStageName() const;   // of the first one, after which the prizes are named
    Value getGroupStatus(const Value& groupId) const;  // {parts, status}
    double getCurrentStagePartsCount() const;
    double getCurrentStageTotalPartsCount() const { return getShownStage()["partsTotal"].number(0); }
    double getHiddenPartsCount() const { return collection_["parts"]["hidden"].number(0); }
    std::string getLotNumber(int stage) const;  // of its ticket; "": there is none yet
    // Whether the player wants no introduction any more; without a name that of the running album.
    bool getSplash(const std::string& view = "") const;
    void setSplash(bool off, const std::string& view = "");

    // ---- what the player does; without a value the service said no, and all is as it was
    using Opened = std::map<std::string /*groupId*/, double /*parts*/>;
    struct StageReward {
        double chips = 0;
        std::string lotNumber = {};
    };
    void openScrapbookParts(Callback<const std::optional<Opened>&> done);
    void collectGroupReward(const Value& groupId, Callback<std::optional<double> /*chips*/> done);
    void collectStageReward(int stageId, Callback<const std::optional<StageReward>&> done);
    void getWinners(Callback<const Value&> done);  // absent: the service did not tell

    void updateParts(const Value& parts);  // {hidden}
    void showScrapbook(bool winners = false);
    void showGamesOffers();                            // games that bring more cards
    void getOfferConfig(Callback<const Value&> done);  // absent: refused; kept until the logout
    bool isRiskGameAvailable() const { return collection_["parts"]["riskgame"].isTrue(); }
    void playRiskGame(Callback<bool /*won*/, double /*hidden parts*/> done);

private:
    void loadCollection(Callback<bool> done);
    void loadFor(Callback<> show);
    void checkStageStatus();

    Value configId_, collection_, offerConfig_;
};
inline Service<ScrapbookEventManager> scrapbookEventManager;
