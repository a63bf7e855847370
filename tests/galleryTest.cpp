#include "platform/screen.h"
#include "src/manager/bars.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/storeManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/debug/squaresDemo.h"
#include "src/view/fortunewheel/chips_win.h"
#include "src/view/scenes/lobby/teaserHolder.h"
#include "src/view/ui/bottombar/infoBar.h"
#include "src/view/ui/bottombar/regInfoView.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/components/iconGrid.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/customEffects.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/genericInfoPopup.h"
#include "src/view/ui/genericMessage.h"
#include "src/view/ui/imageCropper.h"
#include "src/view/ui/infoBubble.h"
#include "src/view/ui/loadingSpinOverlay.h"
#include "src/view/ui/mainbar/components/magicBonusIcon.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/progressRing.h"
#include "src/view/ui/pushButton.h"
#include "src/view/ui/spinButton.h"
#include "tests/casino.h"
#include "tests/widgets.h"

// Draws every widget in its states and saves pictures to look through, in the build folder under gallery/. A picture,
// text or sound that is missing fails the test.

namespace {
struct Gallery : Widgets {
    Gallery() : Widgets(true) { makeFolder(buildFolder + "/gallery"); }

    // Saves the screen at these times.
    void look(const std::string& name, const std::vector<Millis>& times = {0ms}) {
        Millis begun = loop->now();
        for (Millis time : times) {
            wait(begun + time - loop->now());
            screen->draw();  // asks for the pictures that are not decoded yet
            waitFor([] { return false; }, 66ms);
            std::string file =
                buildFolder + "/gallery/" + name + (times.size() > 1 ? "_" + std::to_string(time.count()) : "");
            auto& area = stage->area;
            EXPECT_TRUE(screen->save(file + ".png", {0, 0, area.contentWidth, area.contentHeight}, 1136, 640));
        }
        stage->root()->clear();
        EXPECT_THAT(phone->reported->missing(), testing::IsEmpty()) << name;
    }
    Ref<Group> wall() {
        auto wall = stage->root()->add<Group>(layoutManager->getCenter());
        assetManager->getImageRectAdd(wall, "splashscreen/background");
        return wall;
    }
};
}  // namespace

TEST_F(Gallery, Buttons) {
    auto wall = this->wall();
    double y = -130;
    auto next = [&](const GenericButton::Options& o, double x = -140) {
        wall->add<GenericButton>({.x = x, .y = y}, o);
        if (x > 0) y += 52;
    };
    next({.label = "OK", .width = 230});
    next({.label = "Collect", .width = 120}, 140);
    next({.label = "A label that is much too long for it", .width = 160});
    next({.label = "Cancel", .width = 90, .height = 30, .color = themeManager->getDefaultCancelButtonColor()}, 140);
    next({.label = "Buy", .width = 150, .color = themeManager->getDefaultBuyButtonColor()});
    next({.label = "Two lines of a label that wraps", .width = 110, .twoLines = true}, 140);
    next({.label = "Friends", .width = 150, .icon = "common/ico_user"});
    next({.label = "Large", .width = 200, .height = 66}, 140);
    wall->add<SpinButton>({.x = -200, .y = 110});
    wall->add<TouchGroupButton>({.x = -100, .y = 110}, {.picture = "popup/btn_close"});
    wall->add<LoadingSpinOverlay>({.y = 110});
    auto text = [&](const Text::Options& o, double x) { wall->add<Text>({.x = x, .y = 110}, o); };
    text({.text = "Shadow", .font = boldFont, .size = 24, .fill = {white, hex2rgb("b0b0b0")}, .shadow = 0.7}, 140);
    wall->add<ProgressRing>({.x = 245, .y = 110}, {.size = 60})->setPercent(65);
    wall->add<PushButton>({.x = 0, .y = 60}, {.label = "Plain", .width = 60, .height = 24});
    look("buttons");
}

TEST_F(Gallery, GenieChips) {
    wall()->add<GenieChips>({}, {.amount = 250'000, .charge = 80});
    look("genieChips", {1500ms, 4800ms});
}

TEST_F(Gallery, Bubbles) {
    auto wall = this->wall();
    auto bubble = [&](double x, double y, const char* text, bool mirrorX, bool mirrorY) {
        auto icon = wall->add<Group>({.x = x, .y = y});
        icon->add<Shape>({}, {.width = 20, .height = 20, .radius = 10});
        icon->add<InfoBubble>()->show(text, 1s, mirrorX, mirrorY);
    };
    bubble(-60, -60, "Come back in 12 minutes", false, false);
    bubble(220, -60, "A longer text that does not fit on one line of such a bubble, so it wraps", false, false);
    bubble(-60, 110, "Above", false, true);
    bubble(220, 110, "Above and mirrored", true, true);
    GenericInfoPopup::show(stage->root(),
        {.bubbleText = "You need more chips to open this door",
            .backGroundImg = "common/info_popup",
            .btList = {{"Shop", 0.5, 0.5}, {"Later", 0.5, 0.5}}});
    look("bubbles", {600ms});
}

TEST_F(Gallery, Messages) {
    const std::pair<const char*, MessageLayerVO> messages[] = {
        {"message", {.title = "Thank you!", .desc = "Your prize address was sent. We will write to you soon."}},
        {"message_locked", {.title = "Locked",
                               .desc = "Play on to unlock this game at level 12.",
                               .onClose = [] {},
                               .titleType = "locked",
                               .titleYOffset = 15}},
        {"message_premium",
            {.title = "Premium", .desc = "You are a premium player now.", .titleType = "premium", .height = 120}},
        {"message_bought", {.type = "coinpurchase", .amount = 1234567}},
        {"message_bonus", {.type = "coinbonus", .amount = 25000, .animate = true, .onClose = [] {}}},
        {"message_content",
            {.type = "content", .button = "Send", .onButton = [] {}, .onClose = [] {}, .contentHeight = 150}},
        {"message_shop", {.type = "shop", .onClose = [] {}, .contentHeight = 185}},
        {"message_spins", {.type = "spins1500", .onClose = [] {}}},
    };
    for (auto& [name, message] : messages) {
        wall();
        uiManager->showMessageLayer(message);
        look(name, {1200ms});
    }
    wall();
    uiManager->showBadConnectionLayer();
    uiManager->showWaitBlocker();
    look("wait", {300ms});
}

TEST_F(Gallery, PurchaseThanks) {
    wall();
    uiManager->showAdvPayResponse({.type = "coinpurchase", .amount = 7000000});
    EXPECT_TRUE(waitFor([] { return uiManager->getDisplayGroupCount() == 1; }));
    look("purchase", {1s, 2200ms, 4s, 7s});
}

TEST_F(Gallery, Welcome) {
    wall();
    Value rewards = Value::list({{{"type", "currency"}, {"currency", "chips"}, {"amount", 50000}},
        {{"type", "points"}, {"amount", 1200}}, {{"type", "premium"}, {"amount", 259200}},
        {{"type", "freespins"}, {"amount", 20}, {"betAmount", 500}, {"game", "none"}}});
    dataManager->name = "Anna";
    uiManager->showWelcomeMessage({{"slug", "welcomeback"}, {"rewards", rewards}});
    look("welcome", {1300ms, 5s});
}

TEST_F(Gallery, CoinStackLayer) {
    auto wall = this->wall();
    auto header = std::make_shared<Group>();
    header->add<Text>({.y = -60}, {.text = "You win!", .font = boldFont, .size = 34, .shadow = 0.8});
    wall->add<AnimatedCoinStackLayer>(
        {}, {.header = Ref<Group>(header), .bonusChips = 1250000, .onFacebookShare = [] {}});
    look("coins", {700ms, 1500ms, 3s, 6s});
}

TEST_F(Gallery, CoinStackLayerOfADailyChallenge) {
    wall()->add<AnimatedCoinStackLayer>({},
        {.header = stage->root()->add<Group>(),
            .bonusChips = 25000,
            .look = CoinStackLayerOptionsVO::dailyChallenge,
            .prizeTitle = "Challenge done"});
    look("coins_daily", {6s});
}

TEST_F(Gallery, Effects) {
    auto wall = this->wall();
    wall->add<Sunbeam>({.x = -150}, {.size = 260, .dark = hex2rgb("5a1a8a"), .light = hex2rgb("c05aff"), .two = true});
    wall->add<AreaSparkle>({.x = -150}, {.radius = 90, .perSecond = 60, .size = 12});
    wall->add<CoinFountain>({.x = 130, .y = 60}, {.perSecond = 20, .width = 80, .fadeIn = true});
    wall->add<Firework>({.x = 60, .y = -80}, {.color = hex2rgb("ffd24a")});
    auto plate = wall->add<Shape>({.x = 210, .y = -80}, {.width = 90, .height = 120, .radius = 8, .fill = black});
    addTravelShine(plate);
    look("effects", {400ms, 1500ms});
}

TEST_F(Gallery, Confetti) {
    wall()->add<ConfettiCannon>({.y = 60})->fire(50, 270, 140);
    look("confetti", {200ms, 800ms, 1800ms});
}

TEST_F(Gallery, Popup) {
    dataManager->wallet = 1234567;
    auto frame = stage->root()->add<PopupFrame>(layoutManager->getCenter());
    frame->addMenu({{.icon = "playerprofile", .label = "Profile", .active = true},
        {.icon = "friends", .label = "Friends", .badge = 3}, {.icon = "gift", .label = "Gifts"},
        {.icon = "account", .label = "Account"}});
    look("popup");
}

TEST_F(Gallery, IconGrid) {
    auto wall = this->wall();
    auto grid = wall->add<IconGrid>({}, {.width = 480, .height = 250});
    std::vector<Ref<Object>> icons;
    for (auto* name : {"ember-sevens", "nile-regent", "gem-comet", "moonhowl", "tiki-storm", "cherry-trolley", "none"})
        icons.push_back(Ref<GamePicture>(std::make_shared<GamePicture>(
            GamePicture::Options{.game = {{"slug", name}}, .width = 110, .height = 110})));
    grid->fill(icons);
    look("iconGrid", {3s});
    stage->root()->add<SquaresDemo>(layoutManager->getCenter());
    look("squares", {3s});
}

TEST_F(Gallery, LobbyPieces) {
    dataManager->config.set("newsticker", Value::list({"A new game has opened", "Double chips until midnight"}));
    auto wall = this->wall();
    wall->add<SparkleField>({.x = -layoutManager->getCenterX(), .y = -layoutManager->getCenterY()});
    wall->add<RegInfoView>({.y = -100});
    wall->add<InfoBar>({.x = -200, .y = -50});
    auto drifting = assetManager->getImageRect("common/sparkle-01");
    wall->add<CustomEffects>()->insert(drifting);
    auto holder = wall->add<TeaserHolder>({.x = 150, .y = 60});
    holder->init(assetManager->getImageRect("topbar4/btn_shop_offer"));
    holder->init(assetManager->getImageRect("topbar4/buy_en"), true);
    wall->add<ProgressRing>({.x = -150, .y = 60}, {.size = 80})->setPercent(30);
    look("lobbyPieces", {300ms, 9s});
}

TEST_F(Gallery, PopupWalls) {
    stage->root()->add<PopupFrame>(
        layoutManager->getCenter(), {.background = mirroredBackground("splashscreen/background")});
    look("popupMirrored");
    seasonEventManager->init(Value::list({Value{
        {"start", "01.01.0000 00:00:00"}, {"end", "31.12.0000 23:59:59"}, {"theme", "winter"}, {"background", true}}}));
    wait(2s);
    stage->root()->add<PopupFrame>(layoutManager->getCenter(), {.background = seasonBackground()});
    look("popupSeason", {2s});
}

TEST_F(Gallery, MagicBonusIcon) {
    for (double in : {3600, 0}) {
        dataManager->setMagicWheelBonus({{"amount", 9000}, {"nextBook", in}});
        wall()->add<MagicBonusIcon>({.xScale = 3, .yScale = 3});
        look(in ? "magicBonusWaits" : "magicBonusReady", {1500ms});
    }
}

TEST_F(Gallery, Cropper) {
    auto photo = assetManager->getImageRect("splashscreen/background");
    stage->root()->add<ImageCropper>(layoutManager->getCenter(), {.photo = photo});
    look("cropper");
}

// In the whole app, as the local service grants them.
TEST(RewardPictures, OfAPurchaseAndOfAPage) {
    Casino casino({.drawn = true});
    casino.service().run("lucky7");
    casino.login();
    double before = *dataManager->wallet;
    storeManager->purchase({.product = "chips_499_playstore"});
    casino.wait(300ms);
    casino.tap("Buy");
    ASSERT_TRUE(casino.waitFor("advpaylayer/x7"));
    casino.wait(6s);
    EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet - before)));
    casino.picture("reward-purchase");
    casino.tap(_S("button.collect"));
    casino.wait(1s);

    webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    casino.wait(1s);
    casino.web().pages.back()->send("mapi::rewards/get::rewardId::welcome");
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
    casino.wait(1s);
    casino.picture("reward-page");
    casino.tap(_S("scratchcards.collectrewardbutton"));
    casino.wait(1700ms);
    casino.picture("reward-page-flies");
}
