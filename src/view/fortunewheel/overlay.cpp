#include "platform/alert.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/fortuneWheelManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"
#include "src/view/fortunewheel/chargeColumn.h"
#include "src/view/fortunewheel/fortune_intro.h"
#include "src/view/fortunewheel/prizeGroups.h"
#include "src/view/fortunewheel/prizeSelection.h"
#include "src/view/fortunewheel/wheel.h"
#include "src/view/ui/closeButton.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// Playing has charged the wheel: the player chooses what to spin it for, and spins it once. The service draws. With the
// parameter {prizeId} the wheel comes at once, for that prize or, when there is none of that id, for chips.
class FortuneWheelScreen : public Overlay, public TakesBackKey {
    Value asked_;  // the id of a prize; absent: the player chooses
    Value prize_;  // absent: for chips
    const bool hasGroups_ = dataManager->isFeatureEnabled("fortuneWheel3");  // the newer edition
    bool isSpun_ = false;
    Ref<Group> layer_;
    Ref<Object> page_;
    Ref<PrizeGroups> groups_;
    Ref<FortuneWheel> wheel_;
    Ref<TouchGroupButton> close_;

    void init(const Params& params) override {
        asked_ = params.as<Value>()["prizeId"];
        Callback<bool> updated = awaited([this](bool) { build(); });  // otherwise with what is held
        hasGroups_ ? fortuneWheelManager->updateFortuneWheelData(updated)
                   : connectionManager->updateFortuneWheelData(updated);
    }

    void onBackKey() override {
        if (!isSpun_ && !groups_->closeDescription()) uiManager->hideOverlay();
    }

    void build() {
        googleAnalyticsManager->trackScreen("Fortune Wheel");
        if (!dataManager->hasFortuneWheel() || asked_ == Value(-1)) return uiManager->hideOverlay();
        layer_ = root()->add<Group>(layoutManager->getCenter());
        assetManager->getImageRectAdd(layer_, "puzzle_wheel/pw_bg", {.xScale = 2, .yScale = 2})->swallowTouches();
        if (asked_)
            choose(askedPrize());
        else if (!dataManager->getFortuneTutorial())
            showSelection();
        else if (hasGroups_)
            show(groups_ = layer_->add<PrizeGroups>({}, {.onChoice = [this](const Value& prize) { choose(prize); }}));
        else
            show(layer_->add<FortuneTutorial>({}, {.onDone = [this] { showSelection(); }}));
    }

    Value askedPrize() const {
        for (auto& prize : dataManager->getFortuneWheelPrizeInfoList().items())
            if (prize["prizeId"] == asked_) return prize;
        return {};
    }

    void showSelection() {
        show(layer_->add<PrizeSelection>({}, {.onChoice = [this](const Value& prize) { choose(prize); }}));
    }

    void show(const Ref<Object>& page) {
        std::exchange(page_, page)->removeSelf();
        showCloseButton();
    }

    void showCloseButton() {
        close_->removeSelf();
        close_ = addCloseButton(layer_);
    }

    // For that prize, or for chips. Says so if it is not.
    static bool isCharged(const Value& prize, const Callback<int>& told = {}) {
        if (dataManager->getFortuneWheelCharge() >= (prize ? 100 : 25)) return true;
        alert(_S("fortunewheel.bar_not_charge"),
            _S(prize ? "fortunewheel.bar_no_complete_charge" : "fortunewheel.bar_not_charge_desc"),
            {_S("div.label_ok")}, told);
        return false;
    }

    void choose(const Value& prize) {
        auto told = owned([this](int) {
            if (asked_) uiManager->hideOverlay();
        });
        if (!isCharged(prize, told)) return;
        prize_ = prize;
        if (!prize) return showWheel(dataManager->getFortuneWheelDefaultWheelLayout());
        Callback<const Value&> found = awaited([this](const Value& layout) { showWheel(layout); });
        if (hasGroups_) return fortuneWheelManager->getWheelDataBySlug(prize["slug"].text(), found);
        connectionManager->getFortuneWheelLayoutForPrize(
            prize["prizeId"], [found](const Value& answer) { found(answer["fortune"]); });
    }

    // ---- the wheel

    void showWheel(const Value& layout) {
        if (wheel_) return;  // asked for twice on a bad line, and it may turn already
        if (!layout) return uiManager->hideOverlay();
        Value charge = dataManager->getFortuneWheel()["user"];
        double width = layoutManager->getWidth(), ground = layoutManager->getHeight() / 2;
        Ref<Group> page = layer_->add<Group>();
        page->add<Shape>({.y = layoutManager->getActualSize().height / 2 - 50},
            {.width = width, .height = 100, .fill = {black.withAlpha(0), black.withAlpha(0.6)}});
        wheel_ = page->add<FortuneWheel>({.y = ground - 58.75},
            {.layout = layout, .level = dataManager->level.value_or(0), .hasDarkLamps = hasGroups_, .onSpin = [this] {
                 spin();
             }});
        from(wheel_, {.y = ground + 400, .xScale = 0.8, .yScale = 0.8},
            {.time = 1000ms, .delay = 150ms, .easing = outCirc});
        Place column{.x = std::min(250.0, width / 2 - 46), .y = ground - 107, .xScale = 0.9, .yScale = 0.9};
        auto megaSpins = page->add<ChargeColumn>(column, {.isMega = true, .charge = charge["megaCharge"].number(0)});
        from(megaSpins, {.x = column.x + 40}, {.time = 500ms, .easing = outBack});
        column.x = -column.x;
        auto prizes = page->add<ChargeColumn>(column, {.charge = charge["charge"].number(0)});
        from(prizes, {.x = column.x - 40}, {.time = 500ms, .easing = outBack});
        if (prize_) prizes->showPrize(prize_["slug"].text());
        show(page);
    }

    void spin() {
        isSpun_ = true;
        connectionManager->holdBars(*this);
        close_->removeSelf();
        auto drawn = owned([this](const Value& answer) { land(answer); });
        if (hasGroups_)
            fortuneWheelManager->spinWheel(prize_["slug"].text(), drawn);
        else if (prize_)
            connectionManager->spinFortuneWheel(prize_["prizeId"], prize_["slotId"], prize_["slug"].text(), drawn);
        else
            connectionManager->spinFortuneWheelWithout(drawn);
    }

    void land(const Value& answer) {
        Value draw = answer["fortune"];
        bool isRefused = draw["r"] == Value(false) || !draw["won"];
        bool isSpent = draw["r"] == Value(false) && !isCharged(prize_);  // on another device
        if (isRefused && !isSpent) uiManager->tellRefusal();
        if (isRefused || !wheel_->land(draw["won"]["fieldId"], [=, this] { showWin(answer); }))
            uiManager->hideOverlay();
    }

    // ---- the win

    void showWin(const Value& answer) {
        Value draw = answer["fortune"], won = draw["won"];
        if (won["type"] == "chips" || isChipsPrize(won["slug"])) {
            webViewManager->callJSReloadCoinsGamomat();
            double amount = won["amount"].number(0);
            if (!hasGroups_) return showChips(amount);
            auto bars = connectionManager->holdBars();  // until the next screen does
            return uiManager->showOverlay("src.view.fortunewheel3.altchipswin", amount, {.force = true});
        }
        Value prizepot{{"winningId", 0}};
        for (auto& winning : draw["user"]["winnings"].items())
            if (winning["slug"] == won["slug"]) prizepot.set("winningId", winning["winningId"]);
        for (auto* field : {"altChips", "title", "slug", "description"}) prizepot.set(field, won[field]);
        uiManager->showOverlay(asked_ ? "src.view.fortunewheel.win" : "src.view.realprizewon.overlay",
            RealPrizeLayerParamsVO{.prizepot = prizepot, .advData = answer}, {.force = true});
    }

    void showChips(double amount) {
        Ref<Clip> head = std::make_shared<Clip>(Clip::Options{.width = 300, .height = 184});
        assetManager->getImageRectAdd(head, "puzzle_wheel/pw_wheel", {.y = 40, .xScale = 0.6, .yScale = 0.6});
        head->add<SpinButton>({.y = 40, .xScale = 0.6, .yScale = 0.6})->rest();
        layer_->add<AnimatedCoinStackLayer>({},
            {.header = head,
                .bonusChips = amount,
                .delay = 1000ms,
                .headerBelowScore = true,
                .onStackMovedToWallet = [] { uiManager->hideOverlay(); }});
        from(head, {.y = layoutManager->getHeight()}, {.time = 1600ms, .easing = outBack});
    }
};
const ViewModule<FortuneWheelScreen> module{"src.view.fortunewheel.overlay"},
    withPrizeGroups{"src.view.fortunewheel3.overlay"}, wheelAlone{"src.view.fortunewheel.wheelOverlay"};
}  // namespace
