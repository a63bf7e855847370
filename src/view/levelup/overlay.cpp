#include "src/manager/assetManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/facebookShareManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/persistantManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/levelup/cards.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/multiplierSign.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/shareBubble.h"
#include "src/view/ui/silverToGold.h"

namespace {
// Celebrates a new level: its number on a star, the chips it pays, and a card for everything else that it brings. The
// service has booked all of it.
class LevelUp : public Overlay, public ShowsLevelUp {
    Value levelUp_, event_;
    bool isReached_ = false;  // this level pays the event's multiple
    bool isBuilt_ = false, isSkipped_ = false, isLeft_ = false;
    Ref<Group> layer_, head_, star_, box_, info_, show_, stacks_, buttons_;
    Ref<Darkener> darkness_;
    Ref<Object> rays_;
    Ref<Image> boxPicture_;
    Ref<Text> amount_;
    Ref<LevelUpCards> cards_;

    bool isShown() const override { return isBuilt_; }

    void init(const Params& params) override {
        levelUp_ = params.as<Value>();
        event_ = levelUp_["event"];
        isReached_ = isMultiplied(levelUp_);
        connectionManager->holdBars(*this);                 // its cards fly there in the end
        onEnd([] { connectionManager->makeHeartbeat(); });  // which tells the magic bonus and the title of this level
        if (!event_) return build();
        showWaitBlocker();
        persistantManager->preload({eventStar()}, owned([this] { build(); }));
        after(5s, [this] { build(); });  // the usual star does as well
    }

    static std::string eventStar() {
        return assetManager->getRemotePath(
            "events2/level-morvenda-levelupstar/star_" + localizationManager->getLocaleShort());
    }

    void build() {
        if (std::exchange(isBuilt_, true)) return;
        if (event_) uiManager->hideWaitBlocker();
        webViewManager->callJSReloadCoinsGamomat();
        googleAnalyticsManager->trackScreen("Level up");
        layer_ = root()->add<Group>(layoutManager->getCenter());
        darkness_ = layer_->add<Darkener>();
        after(500ms, [this] { darkness_->onTap = [this] { skip(); }; });
        soundManager->playWhile(*this, "level_up_5");
        head_ = layer_->add<Group>();
        cards_ = layer_->add<LevelUpCards>({.y = 155}, {.levelUp = levelUp_});
        buildStar();
        after(500ms, [this] { showBox(); });
    }

    // What is to come comes all at once.
    void skip() {
        isSkipped_ = true;
        cards_->pace = 0.01;
    }
    void later(Millis wait, Callback<> f) { after(cards_->paced(wait), std::move(f)); }

    // ---- the star

    void buildStar() {
        star_ = head_->add<Group>({.y = 0.4 * layoutManager->getHeight(), .xScale = 0.6, .yScale = 0.01});
        to(star_, {.y = 0, .xScale = 1, .yScale = 1}, {.time = 500ms, .easing = outBack});
        rays_ = assetManager->getImageRectAdd(star_, isReached_ ? "levelup/multiplier_rays" : "levelup/rays",
            {.y = -20, .anchorY = 0.6, .xScale = 0.01, .yScale = 0.01});
        to(rays_, {.xScale = 1, .yScale = 1}, {.time = 400ms, .delay = 200ms, .easing = outBack});
        star_->add<SparkleBurst>();

        auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(eventStar(), true);
        Ref<Image> picture = event_ && cached ? assetManager->getImageRectFromDir(cached->file) : Ref<Image>();
        if (!picture) {
            picture = assetManager->getImageRect("levelup/lvlup_star");
            flare(picture, 2, {.time = 500ms, .delay = 50ms});
            flare(rays_, 1, {.time = 1500ms, .easing = outBack});
        }
        star_->insert(picture);
        auto level = star_->add<Text>({.y = 6, .xScale = 2, .yScale = 2},
            {.text = levelUp_["newLevel"].text(),
                .font = boldFont,
                .size = 64,
                .fit = 66,
                .fill = {white, isReached_ ? hex2rgb("f0dcae") : hex2rgb("ffa6dc")},
                .shadow = 0.4});
        to(level, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 200ms, .easing = outBack});
    }

    // ---- the chips

    void showBox() {
        box_ = head_->add<Group>({.y = layoutManager->getHeight() / 2});
        boxPicture_ =
            assetManager->getImageRectAdd(box_, isReached_ ? "levelup/multiplier_amountbox" : "levelup/amountbox");
        flare(boxPicture_, 2, {.time = 500ms, .delay = 200ms});
        amount_ = box_->add<Text>({}, {.font = ledFont, .size = 34, .fill = silverToGold});
        to(box_, {.y = 100}, {.time = 500ms, .easing = outBack});
        later(300ms, [this] { countChips(); });
    }

    void countChips() {
        for (int side : {-1, 1}) {
            auto stack = assetManager->getImageRectAdd(
                box_, "levelup/chipstack_r", {.x = 95. * side, .y = -22, .xScale = double(side)});
            box_->insert(stack, 0);
            to(stack, {.y = -50}, {.time = 500ms});
        }
        showScore(amount_, levelUp_["rewards"]["coins"].number(0), 1000ms);
        if (event_ && !isReached_) showInfo();
        later(isReached_ ? 700ms : 1200ms, [this] { makeRoom(); });
    }

    // How many levels are left until the event pays.
    void showInfo() {
        info_ = head_->add<Group>({.x = layoutManager->getWidth(), .y = 146});
        assetManager->getImageRectAdd(info_, "levelup/multiplier_info");
        info_->add<Text>({.x = 80, .anchorX = 1},
            {.text = _S("levelup.levelstobonus", {{"levels", event_["levelsToGo"]}}),
                .font = boldFont,
                .size = 11,
                .fit = 210});
        auto sign = info_->insert(buildMultiplier(event_["multiplier"].number(0)));
        sign->x = 120;
        sign->xScale = sign->yScale = 0.92;
        to(sign, {.xScale = 0.46, .yScale = 0.46}, {.time = 500ms, .delay = 400ms});
        to(info_, {.x = 0}, {.time = 500ms, .delay = 200ms, .easing = outBack});
        to(head_, {.y = -50}, {.time = 300ms, .easing = outBack});
    }

    void makeRoom() {
        to(rays_, {.xScale = 0.7, .yScale = 0.7}, {.time = 500ms});
        double size = info_ ? 0.8 : 0.9;
        to(head_, {.y = info_ ? -81. : -70., .xScale = size, .yScale = size}, {.time = 300ms, .easing = outBack});
        if (isReached_) {
            multiply();
            return later(3800ms, [this] { showCards(); });
        }
        to(box_, {.alpha = 0}, {.time = 300ms});
        info_ ? showCards() : later(500ms, [this] { showCards(); });
    }

    // ---- the multiple

    void multiply() {
        soundManager->stopSound("level_up_5");
        soundManager->playWhile(*this, "happy_in_music");
        show_ = head_->add<Group>({.y = 162});
        assetManager->getImageRectAdd(
            show_, "levelup/multiplier_rays", {.anchorY = 0.6, .rotation = 180, .xScale = 0.5, .yScale = 0.5});
        stacks_ = show_->add<Group>();
        fanOut(0.8, 30, 60);
        after(500ms, [this] { fanOut(0.7, 0, 100); });
        after(1000ms, [this] { fanOut(0.6, 0, 140); });
        auto sign = show_->insert(buildMultiplier(event_["multiplier"].number(0)));
        flare(Ref<Object>(sign->children().front()), 2, {.time = 500ms, .delay = 100ms, .easing = outBack});
        sign->xScale = sign->yScale = 3;
        to(sign, {.xScale = 1, .yScale = 1},
            {.time = 500ms, .easing = outBack, .onComplete = [sign] {
                 pulse(sign, {.xScale = 1.1, .yScale = 1.1}, {.xScale = 1, .yScale = 1}, {.up = 200ms, .down = 400ms});
             }});
        flare(boxPicture_, 2, {.time = 1000ms, .easing = outBack});
        after(600ms, [this] { showScore(amount_, levelUp_["rewards"]["eventCoins"].number(0), 1500ms); });
        later(3500ms, [this] {
            to(show_, {.y = 300, .alpha = 0}, {.time = 500ms});
            to(box_, {.alpha = 0}, {.time = 500ms});
        });
    }

    // A stack of chips to either side, behind those that stand there.
    void fanOut(double size, double from, double to) {
        for (int side : {-1, 1}) {
            auto stack = assetManager->getImageRect("levelup/chipstack_r");
            stacks_->insert(stack, 0);
            stack->x = side * from;
            stack->xScale = side * size, stack->yScale = size;
            stack->alpha = 0;
            Scope::to(stack, {.x = side * to, .alpha = 1}, {.time = 500ms});
        }
    }

    // ---- what else the level brings, and the way out

    void showCards() {
        auto deal = [this] {
            cards_->deal([this] {
                cards_->showNextLevel();
                showButtons();
            });
        };
        if (!info_) return deal();
        double x = std::min(0., layoutManager->getWidth() / 2 - 280);  // left of the next level's card
        to(info_, {.x = x, .y = 76}, {.time = 700ms, .easing = outBack, .onComplete = deal});
    }

    void showButtons() {
        buttons_ = layer_->add<Group>({.y = 135});
        auto collect = buttons_->add<GenericButton>({},
            {.label = _S("button.collect"),
                .width = 140,
                .height = 45,
                .onTap = [this] { leave(); },
                .color = themeManager->getDefaultBuyButtonColor()});
        if (dataManager->isFacebookUser()) {
            if (facebookShareManager::isFeatureAvailable())
                layer_->add<ShareBubble>({.x = 120, .y = 135}, {.onTap = [] { shareLevel(); }, .breath = 3000ms});
            return;
        }
        collect->x = -67;
        auto connect = buttons_->add<GenericButton>({.xScale = 0.85, .yScale = 0.85},  // "Collect" leads
            {.label = _S("levelup.connectFacebook"),
                .width = 145,
                .height = 45,
                .onTap = [this] { leave(true); },
                .color = hex2rgb("2b86f5"),
                .icon = "levelup/ico_btn_fb",
                .twoLines = true});
        connect->x = collect->x + (collect->width() + connect->width() * connect->xScale) / 2 + 10;
    }

    static void shareLevel() {
        facebookShareManager::shareWithFacebook(
            {.description = _S("facebookshare.levelup_completed") + " " + capitals(_S("facebookshare.levelup_title")) +
                            " - " + _S("facebookshare.levelup_description"),
                .picture = cdnManager->createUrlWithoutParam("achievements/achievement-28@4x.png")});
    }

    void leave(bool connects = false) {
        if (std::exchange(isLeft_, true)) return;
        if (!isSkipped_) {
            head_->visible = buttons_->visible = false;
            darkness_->alpha = 0;
            darkness_->hitTestable = true;
            cards_->flyToBars();
        }
        after(isSkipped_ ? 0ms : 700ms, [] { uiManager->hideOverlay(); });
        if (connects) loop->after(700ms, [] { loginProcess->connectFacebook(); });
    }
};
const ViewModule<LevelUp> module{"src.view.levelup.overlay"};
}  // namespace
