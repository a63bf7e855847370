#include <gmock/gmock.h>

#include "src/view/ui/remoteSourceImage.h"
#include "tests/services.h"

using testing::ElementsAre;
using testing::IsEmpty;

using SoundsTest = Services;
using ThemesTest = Services;
using SeasonsTest = Services;

namespace {
struct PicturesTest : Services {
    PicturesTest() {
        ship("assets/res/common/coin.png", png(20, 20));
        ship("assets/res/common/coin@2x.png", png(41, 40));
        ship("assets/res/common/loading.png", png(30, 30));
        ship("assets/res/common/sheet.png", png(125, 50));
        ship("assets/res/common/sheet@2x.png", png(250, 100));
        ship("assets/masks/wheel@2x.png", png(60, 30));
        ship("assets/masks/wheel.png", png(30, 15));
        ship("assets/masks/round.png", png(104, 104));
        start(2);
    }
};

struct RemotePicturesTest : PicturesTest {
    std::string address = "http://pictures.example/tower@2x.png";
    int loaded = 0;
    std::vector<std::string> failed;

    Ref<RemoteSourceImage> show(RemoteSourceImage::Options options = {}) {
        if (options.url.empty()) options.url = address;
        options.onLoaded = [this](RemoteSourceImage&) { ++loaded; };
        options.onError = [this](const std::string& url) { failed.push_back(url); };
        return stage->root()->add<RemoteSourceImage>({}, options);
    }
};
}  // namespace

TEST_F(PicturesTest, HaveTheirSizeWhateverTheDensity) {
    auto coin = assetManager->getImageRectAdd(stage->root(), "common/coin", {.x = 5});
    EXPECT_TRUE(coin->file.ends_with("common/coin@2x.png"));
    EXPECT_EQ(coin->width(), 20);
    EXPECT_EQ(coin->x, 5);
    auto mask = assetManager->setMask(coin, "wheel", {.y = -10});
    EXPECT_EQ(mask->width(), 30);
    EXPECT_EQ(assetManager->setMask(coin, "round")->width(), 104) << "a mask that comes in one density";
    auto frames = assetManager->getImageSheet("common/sheet", 25, 25);
    ASSERT_EQ(frames.size(), 10u);
    EXPECT_EQ(frames[6]->part, (Box{50, 50, 50, 50}));
    EXPECT_EQ(frames[6]->width(), 25);
    EXPECT_THAT(phone->reported->missing(), IsEmpty());
}

TEST_F(PicturesTest, OfAnEditionTakeThePlaceOfTheCommonOnes) {
    ship("assets/res/editions/palvane/common/coin.png", png(20, 20));
    appConfig->defaultBundleId = "app.casino.palvane";
    EXPECT_TRUE(assetManager->getImageRect("common/coin")->file.ends_with("/editions/palvane/common/coin.png"));
    EXPECT_TRUE(assetManager->getImageRect("common/loading")->file.ends_with("/res/common/loading.png"));
}

TEST_F(PicturesTest, MissingOnesAreReportedAndTakeALittleRoom) {
    auto missing = assetManager->getImageRect("common/nothing");
    EXPECT_EQ(missing->width(), 10);
    EXPECT_FALSE(assetManager->getImageRectFailSave("common/buy_tr")) << "the caller has another one";
    assetManager->setMask(missing, "nothing");
    EXPECT_THAT(phone->reported->missing(), ElementsAre("picture common/nothing", "mask nothing"));
}

TEST_F(PicturesTest, OfASeasonLieTogetherOnPages) {
    for (int density : {1, 2}) {
        std::string page = std::string("assets/custom/easter/atlas/texpack") + (density == 2 ? "@2x0" : "0");
        auto frame = [=](const char* name, int x, int size) {
            return Value{
                {"name", name}, {"x", x * density}, {"y", 0}, {"width", size * density}, {"height", 10 * density}};
        };
        ship(page + ".png", png(30 * density, 10 * density));
        ship(page + ".json", Value::list({frame("egg", 0, 10), frame("hen", 10, 20)}).json());
    }
    auto hen = assetManager->getImageRectSpecial("easter", "hen");
    EXPECT_TRUE(hen->file.ends_with("/texpack@2x0.png"));
    EXPECT_EQ(hen->width(), 20);
    EXPECT_EQ(hen->part, (Box{20, 0, 40, 20}));
    EXPECT_EQ(assetManager->getSpecialSheet("easter").size(), 2u);
    EXPECT_THAT(assetManager->getSpecialSheet("winter"), IsEmpty());
}

TEST_F(RemotePicturesTest, StandInUntilTheFileComesAndShowAtOnceTheNextTime) {
    server->files[address] = {png(100, 50), "image/png"};
    auto plain = show(), framed = show({.width = 30, .height = 40}),
         kept = show({.placeholder = "common/coin", .keepFirst = true}),
         first = show({.width = 30, .height = 40, .keepFirst = true});
    EXPECT_EQ(plain->size(), 0u);
    EXPECT_EQ(framed->width(), 30);
    wait(100ms);
    EXPECT_EQ(plain->width(), 50);
    EXPECT_EQ(framed->getImage()->height(), 40);
    EXPECT_EQ(kept->getImage()->name, "common/coin");
    EXPECT_FALSE(first->getImage()->file.empty()) << "nothing could be seen before";
    EXPECT_EQ(loaded, 3);
    EXPECT_EQ(server->count("GET"), 1u);

    auto next = show();
    EXPECT_EQ(loaded, 4) << "before the call returns";
    EXPECT_EQ(next->width(), 50);
    server->files[address].body = png(60, 60);
    wait(100ms);
    EXPECT_EQ(next->width(), 30);
    EXPECT_EQ(loaded, 4) << "once for each";

    server->offline = true;
    auto offline = show();
    wait(10s);
    EXPECT_EQ(offline->width(), 30) << "the copy stays";
    EXPECT_THAT(failed, IsEmpty());
}

TEST_F(RemotePicturesTest, ThatWereNotDrawnYetComeAgainWhenTheSystemHasEmptiedTheFolder) {
    server->files[address] = {png(100, 50), "image/png"};
    auto picture = show({.keepFirst = true});
    wait(100ms);
    removeFolderTree(folder + "/temporary");
    suspend(1min);
    wait(100ms);
    EXPECT_TRUE(fileExists(picture->getImage()->file));
}

TEST_F(RemotePicturesTest, TriesFourTimesThenLeaves) {
    auto first = show({.spinner = true}), second = show();
    wait(3100ms);
    EXPECT_EQ(server->count("HEAD"), 4u);
    EXPECT_FALSE(first);
    EXPECT_FALSE(second);
    EXPECT_THAT(failed, ElementsAre(address, address));
    server->files[address] = {png(10, 10), "image/png"};
    auto later = show();
    wait(100ms);
    EXPECT_EQ(later->width(), 5) << "the address gets another chance";
}

TEST_F(RemotePicturesTest, WhoWaitsHearsOnceAndAfterEightSecondsAtTheLatest) {
    struct {
        const char* what;
        std::string body;  // "": the server has none
        Millis late;
        std::string placeholder;
        Millis notBefore;
        bool stays;
    } cases[] = {
        {"comes", png(10, 10), 1ms, "", 0ms, true},
        {"is no picture", "<html>", 1ms, "", 0ms, false},
        {"is no picture, but something stands there", "<html>", 1ms, "common/coin", 0ms, true},
        {"does not exist", "", 1ms, "", 2900ms, false},
        {"is on its way for long", png(10, 10), 20s, "", 7900ms, true},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        server->late = c.late;
        server->files.clear();
        if (!c.body.empty()) server->files[address] = {c.body};
        int settled = 0;
        auto picture = show({.placeholder = c.placeholder, .onSettled = [&] { ++settled; }});
        wait(c.notBefore);
        EXPECT_EQ(settled, 0);
        wait(300ms);
        EXPECT_EQ(settled, 1);
        EXPECT_EQ(bool(picture), c.stays);
        wait(60s);
        EXPECT_EQ(settled, 1);
        persistantManager->deletePersistFile(address);
    }
}

TEST_F(RemotePicturesTest, OneThatIsGoneLeavesItsDownloadToTheOthers) {
    server->files[address] = {png(100, 50), "image/png"};
    auto first = show(), second = show();
    first->removeSelf();
    wait(100ms);
    EXPECT_EQ(second->width(), 50);
    EXPECT_EQ(loaded, 1);
}

TEST_F(RemotePicturesTest, ManyComeTogether) {
    server->files[address] = {png(100, 50), "image/png"};
    show();
    wait(100ms);
    server->files[content + "star.png"] = {png(20, 20), "image/png"};
    int ready = 0;
    auto images = stage->root()->add<BulkRemoteImages>({},
        {.images = {{"star", {.url = "star.png", .cdn = true}}, {"tower", {.url = address}}},
            .onReady = [&](BulkRemoteImages& all) {
                ++ready;
                stage->root()->insert(all["tower"]);
            }});
    EXPECT_EQ(ready, 0);
    wait(100ms);
    EXPECT_EQ(ready, 1);
    EXPECT_TRUE((*images)["tower"]->isShown());
    EXPECT_FALSE((*images)["star"]->isShown());
}

TEST_F(SoundsTest, ArePlayedOnFreeChannelsAndLoadedOnce) {
    for (std::string id : {"coin", "pop1"}) ship("assets/sounds/sfx/" + id + ".mp3", "");
    start();
    soundManager->playSFX("coin");
    soundManager->playSFX("coin");
    soundManager->playSFXTimed("pop1");
    wait(300ms);
    soundManager->playSFXTimed("pop1");
    wait(1ms);
    soundManager->playSFXTimed("pop1");
    soundManager->playSFX("nothing");
    EXPECT_THAT(sounds->played, ElementsAre("coin.mp3 1", "coin.mp3 2", "pop1.mp3 3", "pop1.mp3 4"));
    EXPECT_EQ(sounds->loaded.size(), 2u);
    EXPECT_THAT(phone->reported->missing(), ElementsAre("sound nothing"));
    for (int i = 0; i < 40; ++i) soundManager->playSFX("coin");
    EXPECT_EQ(sounds->played.back(), "coin.mp3 32");
}

TEST_F(SoundsTest, StoppingOneSilencesNoOther) {
    for (std::string id : {"coin", "pop1"}) ship("assets/sounds/sfx/" + id + ".mp3", "");
    start();
    soundManager->playSFX("coin", {.channel = 5});
    soundManager->playSFX("pop1", {.channel = 5});
    soundManager->stopSound("coin");
    EXPECT_TRUE(sounds->isPlaying(5));
    soundManager->remove("pop1");
    EXPECT_FALSE(sounds->isPlaying(5));
    soundManager->play("pop1");
    EXPECT_EQ(sounds->played.size(), 2u);
}

TEST_F(SoundsTest, ALongOneEndsWithWhoPlaysIt) {
    ship("assets/sounds/sfx/coin.mp3", "");
    start();
    Scope view;
    soundManager->playWhile(view, "coin");
    EXPECT_TRUE(sounds->isPlaying(1));
    view.end();
    EXPECT_FALSE(sounds->isPlaying(1));
}

TEST_F(SoundsTest, DelayedOnesCanBeStoppedAndAllCanBeSwitchedOff) {
    ship("assets/sounds/sfx/coin.mp3", "");
    start();
    soundManager->playDelayedSound("coin", 0ms);
    EXPECT_THAT(sounds->played, IsEmpty());
    wait(1ms);
    EXPECT_EQ(sounds->played.size(), 1u);
    soundManager->playDelayedSound("coin", 500ms);
    soundManager->stopSound("coin");
    wait(1s);
    EXPECT_EQ(sounds->played.size(), 1u);
    soundManager->playDelayedSound("coin", 500ms);
    soundManager->setEnabled(false);
    EXPECT_THAT(sounds->channels, IsEmpty());
    start();
    EXPECT_FALSE(soundManager->isEnabled());
    soundManager->playSFX("coin");
    EXPECT_THAT(sounds->played, IsEmpty());
}

TEST_F(ThemesTest, DifferFromEditionToEdition) {
    struct {
        std::string edition, buyButton, logo, smallLogoInItaly;
        double headAlpha;
    } cases[] = {
        {"kelvarofr", "77e600", "splashscreen/logo_at", "splashscreen/logo_small", 0.5},
        {"kelvarouniversal", "77e600", "splashscreen/logo_universal", "splashscreen/logo_small", 0.5},
        {"orlisk", "77e600", "splashscreen/logo", "splashscreen/logo_small", 0.5},
        {"palvane", "006cf3", "splashscreen/logo_at", "splashscreen/logo_small", 1},
        {"quintrel", "37ff90", "splashscreen/logo_quintrel", "splashscreen/logo_small_quintrel", 0.5},
    };
    for (auto& [edition, buyButton, logo, smallLogoInItaly, headAlpha] : cases) {
        start();
        appConfig->defaultBundleId = "app.casino." + edition;
        Color color = themeManager->getDefaultBuyButtonColor();
        char hex[7];
        std::snprintf(hex, sizeof hex, "%02x%02x%02x", int(color.r * 255), int(color.g * 255), int(color.b * 255));
        EXPECT_EQ(hex, buyButton) << edition;
        EXPECT_EQ(themeManager->getLogoTheme("at"), logo);
        EXPECT_EQ(themeManager->getSmallLogoTheme("it"), smallLogoInItaly);
        EXPECT_EQ(themeManager->getDesignValueById("leaderboard_head_alpha"), headAlpha);
    }
    themeManager->eventCollection = 10;
    EXPECT_EQ(themeManager->getEventDesignById("infoLayer_textTop"), (Color{1, 0x43 / 255.0, 0xcc / 255.0}));
}
TEST_F(SeasonsTest, TheOneThatRunsNowIsTakenForTheWholeRun) {
    start();
    Value seasons =
        Value::list({{{"theme", "summer"}, {"start", "01.06.2017 00:00:00"}, {"end", "31.08.2017 23:59:59"}},
            {{"theme", "broken"}, {"start", "soon"}, {"end", "later"}},
            {{"theme", "xmas"}, {"start", "01.12.2017 00:00:00"}, {"end", "26.12.2017 23:59:59"}, {"background", true},
                {"logo", true}, {"logoBg", true}}});
    std::tm day{.tm_hour = 23, .tm_mday = 26, .tm_mon = 11, .tm_year = 117, .tm_isdst = -1};
    loop->setEpoch(double(std::mktime(&day)));
    server->files[content + "season-events/xmas/logo_orlisk.png"] = {png(200, 80), "image/png"};
    int changes = 0;
    seasonEventManager->changeListener.add("splash", [&] { ++changes; });
    seasonEventManager->init({});
    EXPECT_FALSE(seasonEventManager->eventActive());
    seasonEventManager->init(seasons);
    EXPECT_TRUE(seasonEventManager->eventActive());
    wait(100ms);
    EXPECT_EQ(changes, 1) << "when all have arrived or failed";
    EXPECT_EQ(seasonEventManager->getBackground(), "season-events/xmas/background.png");
    EXPECT_EQ(seasonEventManager->getLogo()->width(), 200);
    EXPECT_FALSE(seasonEventManager->getLogoBg());
    seasonEventManager->init(Value::list({seasons[0]}));
    EXPECT_EQ(seasonEventManager->getBackground(), "season-events/xmas/background.png");
}
