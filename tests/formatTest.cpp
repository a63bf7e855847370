#include "platform/device.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"
#include "tests/platformFixture.h"

namespace {
using Parts = std::vector<std::string>;

struct CountTest : Platform {
    Ref<Text> text(const std::string& shown = "0") { return stage->root()->add<Text>({}, {.text = shown}); }
};
using FitTest = CountTest;
using ShortMotionTest = CountTest;

struct DateTest : CountTest {
    DateTest() { unreadableDates.bind(std::make_unique<UnreadableDates>()); }
    ~DateTest() override { unreadableDates.release(); }
};
}  // namespace

TEST(Format, NumbersAsThePlayerReadsThem) {
    struct {
        Value number;
        const char* text;
    } cases[] = {{{}, "0"}, {0, "0"}, {999, "999"}, {1000, "1 000"}, {-1234, "-1 234"}, {1234567, "1 234 567"},
        {2.5, "3"}, {"1500", "1 500"}, {"soon", "soon"}, {-0.4, "0"}, {12345678901234, "12 345 678 901 234"}};
    for (auto& [number, text] : cases) EXPECT_EQ(formatNumber(number), text);
    EXPECT_EQ(formatNumber(1234.5, {.decimals = 2, .prefix = "$"}), "$1 234.50");
    EXPECT_EQ(formatNumber(0.05, {.decimals = 1}), "0.1");
    EXPECT_EQ(formatNumber(-1234, {.negative = "()"}), "(1 234)");
}

TEST(Format, Clocks) {
    struct {
        double seconds;
        bool minutesOnly;
        const char* text;
    } cases[] = {{0, false, "00:00:00"}, {-5, true, "00:00:00"}, {59.9, false, "00:00:59"}, {3661, false, "01:01:01"},
        {90000, false, "25:00:00"}, {360000, false, "100:00:00"}, {3725, true, "62:05"}};
    for (auto& [seconds, minutesOnly, text] : cases) EXPECT_EQ(timeToClock(seconds, minutesOnly), text);
    EXPECT_EQ(timeToClockSmall(-1), "00:00");
    EXPECT_EQ(timeToClockSmall(3599), "59:59");
    EXPECT_EQ(timeToClockSmall(3660), "01:01");
}

TEST(Format, TextsFromAndForTheWeb) {
    EXPECT_EQ(unescape("&#x41;&#65;&amp;lt; &quot;&apos;&gt;&#8364;"), "AA&lt; \"'>€");
    for (std::string text : {"&#0;", "&#xD800;", "&#x110000;", "&#99999999999;", "&#;", "&#65"})
        EXPECT_EQ(unescape(text), text);
    EXPECT_EQ(urlEncode("a b-1\nü"), "a%20b%2D1%0D%0A%C3%BC");
    EXPECT_EQ(
        cleanHTML("\n<p>Won &amp; paid&#150;<b>at once</b></p>\r\n<p>a < b</p><br/>"), "Won & paid-at once\na < b");
}

TEST(Format, ValuesForFilesAndForTheService) {
    Value value = {{"Zoë", "\"7\"\n\xff"}, {"list", Value::list({-1, 2.5, 1e20, false, {}})}, {"none", Value::list()}};
    EXPECT_EQ(value.json(), R"({"Zoë":"\"7\"\n�","list":[-1,2.5,1e+20,false,null],"none":[]})");
    EXPECT_EQ(Value({{"a", {{"b", Value::list({1, 2})}}}, {"c", Value::record()}}).json(true), R"({
  "a": {
    "b": [
      1,
      2
    ]
  },
  "c": {}
})");
    EXPECT_EQ(testing::PrintToString(value["list"][1]), "2.5");  // as a failing test tells it
}

TEST(Format, ValuesThatAServiceWritesInAnotherWay) {
    Value jackpots = Value::parse(R"({"2": "gold", "0": "bronze"})");  // a list from which one was taken out
    EXPECT_EQ(jackpots[0], "bronze");
    EXPECT_EQ(jackpots[1], "gold");
    EXPECT_FALSE(jackpots[2]);
    EXPECT_EQ(jackpots.add("silver")[2], "silver");
    jackpots.removeItem(1);
    EXPECT_EQ(jackpots, (Value{{"0", "bronze"}, {"3", "silver"}}));
    EXPECT_FALSE((Value{{"amount", 5}})[0]) << "it is no list";

    EXPECT_EQ(Value("12"), 12);
    EXPECT_NE(Value(""), 0);
    EXPECT_EQ(Value::parse("[72057594037927937]")[0].text(), "72057594037927937");
}

TEST(Format, PartsOfTexts) {
    EXPECT_EQ(split("a::b", "::"), (Parts{"a", "b"}));
    EXPECT_EQ(split("::a::::b::", "::"), (Parts{"a", "", "b"}));
    EXPECT_EQ(split("::::a", "::"), (Parts{"", "a"}));
    EXPECT_EQ(split("", "::"), Parts{});
    EXPECT_EQ(splitString(".1.2..3", "."), (Parts{"1", "2", "3"}));
    EXPECT_EQ(splitString("a  b"), (Parts{"a", "b"}));
    EXPECT_EQ(splitString("::", "::"), Parts{});
    Parts letters{"a", "b", "a", "c"};
    EXPECT_EQ(removeFromTable(letters, "a"), "a");
    EXPECT_EQ(removeFromTable(letters, "d"), std::nullopt);
    EXPECT_EQ(letters, (Parts{"a", "b", "c"}));
    EXPECT_EQ(charCount("a::b", ':'), 2u);
}

TEST(Format, NumbersInLists) {
    const std::vector<double> list{3, 1, 2, 1}, none;
    EXPECT_EQ(getTableMinValue(list), 1);
    EXPECT_EQ(getTableMaxValue(list), 3);
    EXPECT_EQ(getTableFieldNumberByValue(list, 1), 1u);
    EXPECT_EQ(getTableFieldNumberByValue(list, 4), std::nullopt);
    EXPECT_FALSE(getTableMinValue(none) || getTableMaxValue(none));
    EXPECT_TRUE(checkBetweenNumbers(1, 1, 2));
    EXPECT_FALSE(checkBetweenNumbers(1, 2.5, 2));
}

TEST_F(DateTest, DatesAreInTheDevicesTimeZoneAndAnUnreadableOneIsToldOnce) {
    std::tm eve{.tm_hour = 18, .tm_mday = 24, .tm_mon = 11, .tm_year = 120, .tm_isdst = -1};
    auto time = double(std::mktime(&eve));
    EXPECT_EQ(datetotime("until 24.12.2020 18:00:00"), time);
    loop->setEpoch(time);
    EXPECT_EQ(datetotime("24.12.0000 18:00:00"), time);

    for (int i = 0; i < 3; ++i) EXPECT_EQ(datetotime("soon"), std::nullopt);
    EXPECT_EQ(stage->native()->size(), 1u);
}

TEST_F(FitTest, LettersShrinkToTheWidthAndGrowOnlyWhileSmall) {
    auto sizeFor = [&](double size, double share, bool noGrow = false) {
        auto label = text("Daily Challenges");
        label->size = size;
        scaleText(label, label->width() * share, noGrow);
        return label->size;
    };
    EXPECT_EQ(sizeFor(20, 0.92), 20);
    EXPECT_NEAR(sizeFor(20, 0.5), 11, 1);
    EXPECT_EQ(sizeFor(20, 0), 1);
    EXPECT_EQ(sizeFor(20, 3), 20);
    EXPECT_EQ(sizeFor(10, 3), 14);
    EXPECT_EQ(sizeFor(10, 3, true), 10);
}

TEST_F(CountTest, EndsOnTheTotalWhateverRunsBeside) {
    auto win = text(), wallet = text("2 000"), shadow = text();
    showScore(win, 5000124, 1s);
    showScore2(wallet, 3000, 1s, {.mirror = shadow, .suffix = " Chips"});
    showScore(text(), 1, 100ms);
    wait(500ms);
    EXPECT_NEAR(Value(splitString(win->text, " ")[0]).number(0), 2, 1);
    EXPECT_EQ(wallet->text.substr(0, 2), "2 ");
    wait(600ms);
    EXPECT_EQ(win->text, "5 000 124");
    EXPECT_EQ(wallet->text, "3 000 Chips");
    EXPECT_EQ(shadow->text, "3 000 Chips");
    EXPECT_EQ(motions->size(), 0u);
}

TEST_F(CountTest, IsEndedByANewOneByWritingTheTextAndByItsRemoval) {
    auto recounted = text(), written = text(), removed = text(), other = text();
    for (auto& one : {recounted, written, removed, other}) showScore(one, 1000, 1s);
    wait(300ms);
    showScore(recounted, -600, 300ms, 1000);
    written->text = "50";
    removed->removeSelf();
    wait(400ms);
    EXPECT_EQ(recounted->text, "400");
    EXPECT_EQ(written->text, "50");
    EXPECT_EQ(motions->size(), 1u);
    stopScore();
    wait(33ms);
    EXPECT_EQ(other->text, "1 000");
}

TEST_F(ShortMotionTest, ComeToRestWhereTheyShould) {
    auto badge = box(50, 60), light = box(0, 0), icon = box(0, 0);
    shakeObject(badge);
    blinkDisplayObject(icon, 200ms, 2);
    pulsate(light, 300ms, 200ms);
    wait(90ms);
    EXPECT_GT(badge->x, 50);
    EXPECT_EQ(light->alpha, 1);
    wait(400ms);
    EXPECT_EQ(badge->x, 50);
    EXPECT_EQ(badge->y, 60);
    EXPECT_LT(icon->alpha, 1);
    wait(1s);
    EXPECT_EQ(icon->alpha, 1);
    EXPECT_EQ(light->alpha, 0);
    EXPECT_EQ(loop->pending(), 0u);
}

TEST_F(ShortMotionTest, LettersStandSideBySideOverTheirOutline) {
    auto row = stage->root()->insert(buildLetterText({.text = "Üa!", .size = 20}, hex2rgb("#777777"), -1));
    ASSERT_EQ(row->letters.size(), 3u);
    EXPECT_EQ(row->letters[0]->textureFg->text, "Ü");
    EXPECT_NEAR(row->width(), row->letters[0]->width() + row->letters[1]->width() + row->letters[2]->width() - 2, 0.01);
    EXPECT_EQ(hex2rgb("ff8000"), (Color{1, 128 / 255.0, 0, 1}));
}

TEST_F(CountTest, ATickerRunsThroughItsTextUntilItIsStopped) {
    auto label = text("");
    labelTicker(label, "Jackpot won", 4);
    loop->step(33ms);
    EXPECT_EQ(label->text, "Jackp");
    for (int frame = 0; frame < 10; ++frame) loop->step(33ms);
    EXPECT_EQ(label->text, "ckpot");
    clearLabelTicker(label);
    for (int frame = 0; frame < 10; ++frame) loop->step(33ms);
    EXPECT_EQ(label->text, "ckpot");
}
