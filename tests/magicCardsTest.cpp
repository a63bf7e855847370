#include <gtest/gtest.h>

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

using Fault = GameService::Fault;

namespace {
struct MagicCards : testing::Test {
    Casino casino;

    void open(const Value& inventory) {
        casino.service().give(casino.me, {.inventory = inventory});
        casino.login();
        openAgain();
    }
    void openAgain() {
        tapCounter();
        EXPECT_TRUE(casino.waitFor("magiccards/btn_showall"));
        casino.wait(2s);
    }
    void tapCounter() {
        casino.tap("bottombar/scratchcard1");
        ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    }
    bool isOpen() { return uiManager->getCurrentOverlayName() == "src.view.magiccards.overlay"; }
    size_t activations() { return casino.service().received("inventory/activate").size(); }
    Value begun(const char* item) { return casino.service().player(casino.me)["inventory"]["active"][item]; }

    void takeWin() {
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(600ms);
        casino.tap(_S("scratchcards.collectrewardbutton"));
    }

    // Rubs along the rows until the card shows what it has won.
    void rub() {
        Box first = casino.find("magiccards/scratch2")->parent()->parent()->parent()->contentBox();
        for (double y = first.y + 8; y < first.bottom() && casino.shows("magiccards/scratch2"); y += 7)
            casino.drag({first.x + 2, y}, {first.right() - 2, y});
    }
};
}  // namespace

TEST_F(MagicCards, AreScratchedAndEachIsPaidOnce) {
    open({{"scratch-card", 2}, {"scratch-card-spin", 0}});
    double before = *dataManager->wallet, won = begun("scratch-card")["bonusChips"].number(0);
    ASSERT_GT(won, 0);
    rub();
    takeWin();
    casino.tap(_S("scratchcards.collectrewardbutton"));
    EXPECT_FALSE(casino.shows("popup/btn_close"));
    EXPECT_TRUE(casino.shows(formatNumber(won)));
    ASSERT_TRUE(casino.waitFor("magiccards/btn_showall")) << "the next card";
    EXPECT_EQ(*dataManager->wallet, before + won);
    EXPECT_EQ(activations(), 3u);

    casino.wait(2s);
    won += begun("scratch-card")["bonusChips"].number(0);
    casino.tap("magiccards/btn_showall");
    takeWin();
    ASSERT_TRUE(casino.waitFor([&] { return !isOpen(); }));
    EXPECT_EQ(*dataManager->wallet, before + won);
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("bottombar/scratchcard1"));
}

TEST_F(MagicCards, OneThatWasBegunComesBackFirst) {
    open({{"scratch-card", 2}, {"scratch-card-spin", 1}});
    Value card = begun("scratch-card-spin");
    ASSERT_TRUE(card);
    casino.tap("popup/btn_close");
    casino.wait(3s);
    openAgain();
    EXPECT_EQ(activations(), 1u);
    casino.tap(_S("scratchcards.paytable"));
    casino.wait(1s);
    double times = card["multiplier"].number(0);
    for (auto& win : card["items"].items()) EXPECT_TRUE(casino.shows(formatNumber(win.number(0) * times)));
    casino.tap("magiccards/btn_showall");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("magiccard2pack/back")) << "the button lies under the back";
}

TEST_F(MagicCards, ThatWerePaidOnAnotherDeviceMakeRoomForTheNext) {
    open({{"scratch-card", 3}, {"scratch-card-spin", 0}});
    double before = *dataManager->wallet, won = 0;
    for (bool isKnown : {false, true}) {
        Value card = begun("scratch-card");
        won += card["bonusChips"].number(0);
        connectionManager->useInventoryItem({{"item", "scratch-card"}, {"id", card["id"]}}, {}, {});
        if (isKnown) connectionManager->makeHeartbeat();
        casino.wait(1s);
        casino.tap("magiccards/btn_showall");
        takeWin();
        ASSERT_TRUE(casino.waitFor("magiccards/btn_showall")) << casino.seen();
        casino.wait(2s);
        EXPECT_EQ(*dataManager->wallet, before + won);
        EXPECT_NE(begun("scratch-card")["id"], card["id"]);
    }
}

TEST_F(MagicCards, OfAnotherKindWonMeanwhileBringTheirPictures) {
    open({{"scratch-card", 1}});
    casino.service().give(casino.me, {.inventory = {{"scratch-card-spin", 1}}});
    connectionManager->makeHeartbeat();
    casino.tap("magiccards/btn_showall");
    takeWin();
    ASSERT_TRUE(casino.waitFor("magiccard2pack/bg"));
}

TEST_F(MagicCards, ThatTheServiceRefusesHoldNobody) {
    casino.service().fail("inventory/activate", {Fault::late, 8});
    casino.service().give(casino.me, {.inventory = {{"scratch-card", 3}}});
    casino.login();
    for (int i = 0; i < 2; ++i) {  // the second time the first request is still under way
        tapCounter();
        ASSERT_TRUE(casino.waitFor("popup/btn_close", 3s));
        EXPECT_TRUE(casino.shows("common/loading")) << "a card is on its way";
        if (i == 0) casino.tap("popup/btn_close");
        casino.wait(2s);
    }
    ASSERT_TRUE(casino.waitFor("magiccards/btn_showall"));
    EXPECT_EQ(activations(), 1u);

    casino.wait(2s);
    casino.tap("magiccards/btn_showall");
    casino.service().fail("inventory/activate", {Fault::error, 400});
    takeWin();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("connection.server_error")));
    casino.tap(_S("div.label_ok"));
    casino.wait(3s);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(casino.shows("3x " + _S("scratchcards.amountofcards")));
}

TEST_F(MagicCards, ThatAreLeftDuringTheWinPayItInSilence) {
    open({{"scratch-card", 1}});
    double before = *dataManager->wallet, won = begun("scratch-card")["bonusChips"].number(0);
    casino.tap("magiccards/btn_showall");
    ASSERT_TRUE(casino.waitFor("magiccards/crown"));
    casino.back();
    casino.wait(4s);
    for (auto& sound : casino.sounds().played) EXPECT_EQ(sound.file.find("magic_bonus_coll"), sound.file.npos);
    EXPECT_EQ(*dataManager->wallet, before + won);
    EXPECT_FALSE(casino.shows("bottombar/scratchcard1"));
}

TEST_F(MagicCards, ShowTheWinnerThreeTimesAndNothingElse) {
    casino.login();
    std::vector<int> places(9);
    for (int i = 0; i < 700; ++i) {
        dataManager->whenInventory({{"active", {{"scratch-card", {{"id", i}, {"winItem", i % 7}, {"multiplier", 3},
                                                                     {"items", Value::list({10, 20, 30})}}}}}});
        magicCardManager->getNextCard([&](const ScratchCardVO& card) {
            EXPECT_EQ(card.winItem, i % 7 + 1);
            EXPECT_EQ(card.items[1], 60);
            ASSERT_EQ(card.fields.size(), 9u);
            for (int symbol = 1; symbol <= 7; ++symbol) {
                auto count = std::ranges::count(card.fields, symbol);
                EXPECT_TRUE(symbol == card.winItem ? count == 3 : count <= 2);
            }
            for (size_t field = 0; field < 9; ++field) places[field] += card.fields[field] == card.winItem;
        });
    }
    for (int won : places) EXPECT_NEAR(won, 233, 60);
}

TEST(MagicCardPictures, OnEveryScreen) {
    struct {
        std::string edition, language;
        double width, height;
        const char* item;
    } cases[] = {{"kelvaro", "en", 568, 320, "scratch-card"}, {"palvane", "nl", 480, 320, "scratch-card-spin"},
        {"quintrel", "en", 684, 320, "scratch-card"}, {"kelvaro", "de", 480, 360, "scratch-card-spin"}};
    for (auto& [edition, language, width, height, item] : cases) {
        CasinoOptions options{.drawn = true};
        options.device.bundleId = "app.casino." + edition;
        options.device.language = language;
        options.device.pixelWidth = 2 * width, options.device.pixelHeight = 2 * height;
        Casino casino(options);
        casino.service().give(casino.me, {.inventory = {{"scratch-card", 0}, {item, 2}}});
        casino.login();
        auto picture = [&](const char* what) {
            casino.picture("cards-" + edition + "-" + language + "-" + numberText(width) + "-" + what);
        };
        casino.tap("bottombar/scratchcard1");
        ASSERT_TRUE(casino.waitFor("magiccards/btn_showall"));
        casino.wait(400ms);
        picture("1comes");
        casino.wait(2s);
        Box field = casino.find("magiccards/scratch2")->parent()->parent()->parent()->contentBox();
        for (double y : {12., 20., 30., 38., 48., 80., 90.})
            casino.drag({field.x + 5, field.y + y}, {field.right() - 50, field.y + y});
        casino.wait(200ms);
        picture("2rubbed");
        casino.tap(_S("scratchcards.paytable"));
        casino.wait(1s);
        picture("3back");
        casino.tap(_S("scratchcards.play"));
        casino.wait(1s);
        if (casino.shows("magiccards/btn_showall")) casino.tap("magiccards/btn_showall");
        casino.wait(1200ms);
        picture("4open");
        ASSERT_TRUE(casino.waitFor("magiccards/crown"));
        casino.wait(900ms);
        picture("5symbols");
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(1s);
        picture("6won");
        casino.tap(_S("scratchcards.collectrewardbutton"));
        casino.wait(1600ms);
        picture("7flies");
    }
}
