#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/silverToGold.h"
#include "src/view/ui/touchButtons.h"

namespace {
// A jackpot was won. The service has paid it already; the bars show it when this has been seen.
class JackpotWon : public Overlay {
    Ref<Group> layer_;

    void init(const Params& params) override {
        auto& won = params.as<Value>();
        googleAnalyticsManager->trackScreen("Jackpot");
        connectionManager->holdBars(*this);
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>();
        layer_->insert(assetManager->getImageRect("jackpot/jackpot_won_bg"));
        auto glow = layer_->insert(assetManager->getImageRect("jackpot/jackpot_won_over"));
        to(glow, {.alpha = 0}, {.time = 600ms, .times = 0});
        addPrizeArt(won);
        addAmount(won["amount"].number(0));
        layer_->add<CoinFountain>();
        after(1000ms, [this] { addButton(); });
        soundManager->playWhile(*this, "level_up_5");
        onEnd([] { connectionManager->_dispatchChangeEvent(); });
    }

    void addPrizeArt(const Value& won) {
        if (won["isLegacyJackpot"].isTrue()) {
            auto metal = split(won["slug"].text(), "-");  // "jackpot-gold"
            assetManager->getImageRectAdd(layer_, "jackpot/jp_" + (metal.size() > 1 ? metal[1] : "gold"), {.y = -110});
            return;
        }
        Value game = dataManager->getGameBySlug(won["game"].text());
        layer_->add<GamePicture>(
            {.y = -110, .xScale = 0.9, .yScale = 0.9}, {.game = game ? game : Value{{"slug", "generic"}}});
    }

    void addAmount(double amount) {
        auto text = layer_->add<Text>({.y = 5}, {.text = "0", .font = ledFont, .size = 35, .fill = silverToGold});
        showScore(text, amount, 5000ms, 0, 210);
        after(5000ms, [this, text] { to(text, {.alpha = 0.6}, {.time = 1000ms, .times = 0}); });
    }

    void addButton() {
        auto button = layer_->add<TouchGroupButton>({.y = 80, .alpha = 0},
            {.picture = "jackpot/jackpot_won_btn",
                .label = {.text = _S("jackpot.collect_button"), .font = boldFont, .size = 12, .shadow = 0.8},
                .labelAt = {.y = -2},
                .onTap = [] { uiManager->hideOverlay(); }});
        to(button, {.alpha = 1}, {.time = 500ms});
    }
};
const ViewModule<JackpotWon> module{"src.view.jackpot.jackpot"};
}  // namespace
