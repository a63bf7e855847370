#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/closeButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
const Fill gold{white, {1, 0.82, 0.35}};
const Color glow{0.45, 0.1, 0.55};

// The player has won an object, and takes it or the chips that are offered in its place.
class RealPrizeWon : public Overlay, public TakesBackKey, public OutlastsAbsence {
    Value prize_;
    Ref<Group> layer_;
    std::weak_ptr<Layer> form_;
    bool isTaken_ = false;  // the chips

    void init(const Params& params) override {
        googleAnalyticsManager->trackScreen("Prize Won Select");
        auto& about = params.as<RealPrizeLayerParamsVO>();
        onEnd(about.closeCallback);
        prize_ = about.prizepot.copy();
        if (prize_["game"]) prize_.set("slug", prize_["prize"]);  // won in a game
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>({}, {.alpha = 0.9});
        soundManager->playWhile(*this, "level_up_5");
        addLight();
        addHeading();
        after(500ms, [this] { layer_->add<SparkleBurst>(); });
        after(1000ms, [this] { showCards(); });
    }

    void onBackKey() override {
        auto form = form_.lock();
        form ? form->close() : uiManager->hideOverlay();
    }

    void addLight() {
        auto light =
            assetManager->getImageRectAdd(layer_, "realprizewon/backglow", {.xScale = 4, .yScale = 0, .alpha = 0});
        to(light, {.yScale = 4, .alpha = 1}, {.time = 1600ms});
        auto rays = assetManager->getImageRectAdd(layer_, "realprizewon/rays", {.xScale = 0.01, .yScale = 0.01});
        to(rays, {.xScale = 4, .yScale = 4}, {.time = 500ms});
        to(rays, {.rotation = 360}, {.time = 36s, .times = 0});
        flare(rays, 1, {.time = 500ms, .delay = 50ms});
    }

    Ref<LayeredText> addGlowText(const Ref<Group>& to, const char* text, double y, double size, double width) {
        Text::Options look{.text = _S(text), .font = boldFont, .size = size, .fill = gold};
        auto label = to->insert(createGlowText(look, Fill{glow}));
        label->y = y;
        label->xScale = label->yScale = std::min(1.0, width / label->textureFg->width());
        return label;
    }

    void addHeading() {
        auto heading = layer_->add<Group>({.xScale = 9, .yScale = 9, .alpha = 0});
        addGlowText(heading, "prizepot.you_have_won", 0, 30, 400);
        if (hasChoice())
            from(addGlowText(heading, "prizepot.choose_your_prize", 26, 15, 400), {.xScale = 0.001, .yScale = 0.001},
                {.time = 500ms, .delay = 400ms, .easing = outBack});
        to(heading, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 500ms, .easing = outElastic});
        to(heading, {.y = 30 - layoutManager->getHeight() / 2}, {.time = 500ms, .delay = 900ms});
    }

    // ---- the cards

    bool hasChoice() const { return prize_["altChips"].number(0) > 0; }

    void showCards() {
        Ref<Group> object = std::make_shared<Group>(), chips = std::make_shared<Group>();
        drawPrize(object);
        auto first = addCard(object, hasChoice() ? -108 : 0, 0ms, [this] { takePrize(); });
        if (!hasChoice()) {
            first->visible = false;
            return void(addCloseButton(layer_));
        }
        drawChips(chips);
        auto second = addCard(chips, 108, 100ms, [this] { takeChips(); });
        second->visible = false;
        every(800ms, [=] { std::swap(first->visible, second->visible); });
    }

    // Gives the veil that dims the card while the other one is lit.
    Ref<Image> addCard(const Ref<Group>& face, double x, Millis delay, Callback<> onTap) {
        addGlowText(face, "prizepot.tap_here", 77, 15, 170);
        auto veil = assetManager->getImageRectAdd(face, "realprizewon/lightsoff_L");
        auto card = layer_->add<TouchGroupButton>({.x = x, .y = 28}, {.display = face, .onTap = std::move(onTap)});
        from(card, {.xScale = 0.01, .yScale = 0.01}, {.time = 500ms, .delay = delay, .easing = outBounce});
        return veil;
    }

    void addTitle(const Ref<Group>& face, const std::string& text, double width) {
        auto title = face->add<Text>({.y = -71},
            {.text = text, .font = boldFont, .size = 17, .width = width, .align = Align::center, .shadow = 0.8});
        while (title->height() > 38 && title->size > 8) --title->size;
    }

    void drawPrize(const Ref<Group>& face) {
        auto window = face->add<Clip>({}, {.width = 190, .height = 180});
        window->add<Shape>({}, {.width = 190, .height = 180, .fill = black});
        window->add<RemoteSourceImage>(
            {.y = 5}, {.art = "prizes/" + prize_["slug"].text() + "/prize_big", .width = 310, .height = 150});
        assetManager->getImageRectAdd(face, "realprizewon/left_top", {.y = -70});
        assetManager->getImageRectAdd(face, "realprizewon/left_bottom", {.y = 75});
        assetManager->getImageRectAdd(face, "realprizewon/frame");
        addTitle(face, prize_["title"].text(), 150);
    }

    void drawChips(const Ref<Group>& face) {
        assetManager->getImageRectAdd(face, "realprizewon/bg_chips");
        face->add<Shape>({.y = 24}, {.width = 184, .height = 58, .fill = hex2rgb("14051f").withAlpha(0.75)});
        addTitle(face, _S("prizepot.i_want_chips_instead"), 140);
        Text::Options look{
            .text = formatNumber(prize_["altChips"]), .font = boldFont, .size = 30, .fit = 160, .fill = gold};
        face->insert(createGlowText(look, Fill{glow}))->y = 12;
        face->add<Text>({.y = 38}, {.text = _S("leaderboard.chips"), .font = boldFont, .size = 15, .shadow = 0.8});
    }

    // ---- the choice

    void takeChips() {
        showWaitBlocker();
        if (std::exchange(isTaken_, true)) return;  // on a bad line the answer outlasts the blocker
        double chips = prize_["altChips"].number(0);
        auto tell = [chips, here = root(), bars = connectionManager->holdBars()](bool paid) {  // also to who has left
            const std::string win = "src.view.fortunewheel3.altchipswin";
            if (paid && here) return uiManager->showOverlay(win, chips, {.force = true});  // before all that waits
            if (paid) return uiManager->showOverlayOrQueue(win, chips);
            if (here) uiManager->hideOverlay();
            uiManager->tellRefusal();
        };
        connectionManager->getAlternateChips(chips, tell, prize_["winningId"]);
    }

    // The game in which it was won is left, and nothing comes between.
    void takePrize() {
        if (isTaken_ || form_.lock()) return;
        if (uiManager->isGameWebViewOnTop()) {
            offerManager->offerBlockSeconds(60);
            adManager->enableAdBlock();
        }
        uiManager->historyBack();
        form_ = uiManager->showLayer("src.view.realprizewon.winform",
            RealPrizeLayerParamsVO{.prizepot = prize_, .closeCallback = owned([] { uiManager->hideOverlay(); })});
    }
};
const ViewModule<RealPrizeWon> module{"src.view.realprizewon.overlay"};
}  // namespace
