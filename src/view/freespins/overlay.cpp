#include "platform/device.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/silverToGold.h"

namespace {
// Free spins were won in a game. They are the player's already, and the game starts anew with them.
class FreeSpinsWon : public Overlay, public OutlastsAbsence {
    Ref<Group> layer_, top_, amount_;
    Ref<Image> rays_, arrow_;

    void init(const Params& params) override {
        Value won = params.as<Value>();
        gameManager->restartGame();
        googleAnalyticsManager->trackScreen("Freespin Layer");
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>();
        soundManager->playWhile(*this, "level_up_5");
        buildTop();
        buildAmount(formatNumber(won["amount"]) + "x " + _S("freespins.freespin"));
        after(500ms, [this] { showAmount(); });
        after(800ms, [this, bet = won["betAmount"]] { showBet(bet); });
    }

    void buildTop() {
        top_ = layer_->add<Group>({.y = 0.4 * layoutManager->getHeight(), .xScale = 0.6, .yScale = 0.01});
        to(top_, {.y = 0, .xScale = 1, .yScale = 1}, {.time = 500ms, .easing = outBack});

        rays_ = assetManager->getImageRectAdd(top_, "freespinlayer/rays", {.xScale = 0.01, .yScale = 0.01});
        rays_->filter = {.kind = Filter::brightness, .amount = 0.7};
        arrow_ = assetManager->getImageRectAdd(
            top_, "freespinlayer/arrow", {.y = 10, .rotation = 180, .xScale = 0.01, .yScale = 0.01});
        to(arrow_, {.rotation = 360, .xScale = 1, .yScale = 1}, {.time = 500ms});
        auto headline =
            assetManager->getImageRectAdd(top_, "freespinlayer/headline", {.y = -67, .xScale = 0.01, .yScale = 0.01});
        to(headline, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 200ms, .easing = outBack});
        flare(headline, 1, {.time = 500ms, .delay = 50ms});
        top_->add<SparkleBurst>();
    }

    void buildAmount(const std::string& title) {
        amount_ = layer_->add<Group>({.y = layoutManager->getHeight(), .visible = false});
        assetManager->getImageRectAdd(amount_, "freespinlayer/amt_display");
        auto ribbon = assetManager->getImageRectAdd(amount_, "freespinlayer/banderole", {.y = -42});
        if (!device->info.isAndroid()) flare(ribbon, 1, {.time = 500ms, .delay = 550ms});
        Text::Options look{.text = title, .font = boldFont, .size = 22, .fit = 200, .fill = {white, hex2rgb("ffd98a")}};
        amount_->insert(createGlowText(look, Fill{hex2rgb("7a0a2a")}))->y = -44;
    }

    void showAmount() {
        auto header = amount_->insert(buildLetterText(
            {.text = _S("freespins.wonheader"), .font = boldFont, .size = 16, .fill = {white, hex2rgb("ffd98a")}},
            hex2rgb("7a0a2a"), -2));
        header->x = -header->width() / 2;
        header->y = -80;
        to(rays_, {.xScale = 1, .yScale = 1}, {.time = 400ms, .easing = outBack});
        flare(rays_, 1, {.time = 1500ms});
        amount_->visible = true;
        to(amount_, {.y = 70}, {.time = 500ms, .easing = outBack});
        to(top_, {.y = -40}, {.time = 500ms, .easing = outBack});
        to(arrow_, {.y = -12, .xScale = 0.5, .yScale = 0.5}, {.time = 500ms});  // room for the header
    }

    void showBet(const Value& bet) {
        amount_->add<Text>({},
            {.text = _S("freespins.betsize") + " " + formatNumber(bet),
                .font = ledFont,
                .size = 34,
                .fit = 215,
                .fill = silverToGold});
        amount_->add<GenericButton>({.y = 55},
            {.label = _S("freespins.activate"),
                .width = 140,
                .height = 39,
                .onTap = [] { uiManager->hideOverlay(); },
                .fontSize = 15});
    }
};
const ViewModule<FreeSpinsWon> module{"src.view.freespins.overlay"};
}  // namespace
