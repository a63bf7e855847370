#include "platform/alert.h"
#include "platform/screen.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/particleManager.h"
#include "src/view/scenes/lobby/teaserHolder.h"
#include "src/view/ui/bottombar/infoBar.h"
#include "src/view/ui/bottombar/regInfoView.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/components/iconGrid.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/customEffects.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/imageCropper.h"
#include "src/view/ui/infoBubble.h"
#include "src/view/ui/lend.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/pushButton.h"
#include "src/view/ui/spinButton.h"
#include "tests/bars.h"
#include "tests/realViews.h"
#include "tests/widgets.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct WidgetsTest : Widgets {
    using Platform::tap;
    const Ref<Group>& root() { return stage->root(); }
    void tap(const Ref<Object>& object) {
        Point at = object->contentBox().centre();
        tap(at.x, at.y);
    }
    // The topmost text or picture of that name that can be seen.
    static Ref<Object> find(const std::string& name, const Ref<Object>& in = stage->root()) {
        if (!in->isShown()) return {};
        auto* image = dynamic_cast<Image*>(in.shared().get());
        auto* text = dynamic_cast<Text*>(in.shared().get());
        if ((image && image->name == name) || (text && text->text == name)) return in;
        if (auto* group = dynamic_cast<Group*>(in.shared().get()))
            for (size_t i = group->size(); i-- > 0;)
                if (auto found = find(name, Ref<Object>(group->children()[i]))) return found;
        return {};
    }
};
}  // namespace

TEST_F(WidgetsTest, AButtonClicksAndCallsBackABitLaterUnlessItIsBlocked) {
    int below = 0, taps = 0;
    box(100, 100, 80)->onTap = [&] { ++below; };
    auto button =
        root()->add<TouchGroupButton>({.x = 100, .y = 100}, {.picture = "popup/btn_close", .onTap = [&] { ++taps; }});
    tap(button);
    tap(button);
    wait(90ms);
    EXPECT_EQ(taps, 0);
    wait(20ms);
    EXPECT_EQ(taps, 2);
    EXPECT_THAT(heard(), ElementsAre("click1", "click1"));

    button->block();
    tap(button);
    wait(1s);
    EXPECT_EQ(taps, 2);
    EXPECT_EQ(phone->sounds->played.size(), 2u);
    button->unblock();
    tap(button);
    button->removeSelf();
    wait(1s);
    EXPECT_EQ(taps, 2) << "nobody is there any more to be called";
    EXPECT_EQ(below, 0);
}

TEST_F(WidgetsTest, ATapThatFollowsTooSoonStartsNothingUnderAWaitBlocker) {
    int requests = 0;
    auto button = root()->add<TouchGroupButton>({.x = 100, .y = 100},
        {.picture = "popup/btn_close", .onTap = [&] {
             ++requests;
             uiManager->showWaitBlocker();
         }});
    for (int request = 1; request <= 2; ++request) {
        tap(button);
        wait(50ms);
        tap(button);
        wait(1s);
        EXPECT_EQ(requests, request);
        uiManager->hideWaitBlocker();
    }
}

TEST_F(WidgetsTest, AToggleShowsItsStateAndLeavesTheDecisionToOthersIfAsked) {
    struct {
        bool autoToggleOff, deactivated;
        std::vector<bool> told;
        bool endsOn;
        int below;
    } cases[] = {{false, false, {true, false, true}, true, 0}, {true, false, {false, false, false}, false, 0},
        {false, true, {}, false, 3}};
    for (auto& c : cases) {
        int below = 0;
        std::vector<bool> told;
        box(100, 100, 80)->onTap = [&] { ++below; };
        auto on = std::make_shared<Shape>(Shape::Options{20, 20}),
             off = std::make_shared<Shape>(Shape::Options{20, 20});
        auto toggle = root()->add<TouchToggleButton>({.x = 100, .y = 100},
            {.displayOn = Ref<Shape>(on),
                .displayOff = Ref<Shape>(off),
                .onChange = [&](bool is) { told.push_back(is); },
                .autoToggleOff = c.autoToggleOff,
                .deactivated = c.deactivated});
        EXPECT_EQ(off->alpha, 1);
        for (int i = 0; i < 3; ++i) tap(100, 100);
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(toggle->state(), c.endsOn);
        EXPECT_EQ(on->alpha, c.endsOn);
        EXPECT_EQ(below, c.below);
        root()->clear();
        wait(400ms);
    }
    EXPECT_EQ(phone->sounds->played.size(), 9u) << "each of them clicks";
}

TEST_F(WidgetsTest, APlainButtonCountsWhatIsReleasedOnIt) {
    int pressed = 0;
    for (bool toggles : {false, true}) {
        auto button =
            root()->add<PushButton>({.x = 100, .y = 100}, {.listener = [&] { ++pressed; }, .toggles = toggles});
        stage->touch(Touch::began, {100, 100});
        EXPECT_TRUE(button->isSelected());
        stage->touch(Touch::moved, {300, 100});
        EXPECT_FALSE(button->isSelected());
        stage->touch(Touch::ended, {300, 100});
        tap(100, 100);
        EXPECT_EQ(button->isSelected(), toggles);
        for (bool isSilent : {true, false}) {  // by the app, and there again
            button->toggle(isSilent);
            button->toggle(isSilent);
        }
        button->removeSelf();
    }
    EXPECT_EQ(pressed, 4);
}

namespace {
struct Waiting : Layer {
    void init(const Params&) override { showWaitBlocker(); }
};
const ViewModule<Waiting> waiting{"src.view.test.waiting"};
}  // namespace

TEST_F(WidgetsTest, TheWaitBlockerIsFeltAtOnceAndGoesWithTheViewThatShowedIt) {
    int taps = 0;
    box(100, 100)->onTap = [&] { ++taps; };
    uiManager->showWaitBlocker();
    uiManager->showWaitBlocker();
    tap(100, 100);
    EXPECT_EQ(taps, 0);
    EXPECT_FALSE(find("common/loading")) << "a quick answer is not worth a flicker";
    wait(400ms);
    EXPECT_TRUE(find("common/loading"));
    uiManager->hideWaitBlocker();
    tap(100, 100);
    EXPECT_EQ(taps, 1);

    auto view = uiManager->showLayer("src.view.test.waiting").lock();
    wait(100ms);
    view->close();
    EXPECT_FALSE(find("common/loading"));
    view = uiManager->showLayer("src.view.test.waiting").lock();
    uiManager->hideWaitBlocker();
    uiManager->showWaitBlocker();
    view->close();
    wait(29s);
    EXPECT_TRUE(find("common/loading")) << "that one is somebody else's";
    wait(2s);
    EXPECT_FALSE(find("common/loading")) << "an answer that never comes";
}

TEST_F(WidgetsTest, ABadConnectionIsToldOnceInTwentySeconds) {
    auto tell = [&] {
        uiManager->showBadConnectionLayer();
        return bool(find(_S("general.bad_internet")));
    };
    EXPECT_TRUE(tell());
    wait(6s);
    EXPECT_FALSE(tell());
    wait(15s);
    uiManager->showWaitBlocker();
    EXPECT_TRUE(tell());
    wait(2s);
    EXPECT_TRUE(find(_S("general.bad_internet"), Ref<Object>(stage->root()->children().back())))
        << "the darkness covers it";
}

TEST_F(WidgetsTest, AMessageRunsItsButtonOnceAndIsCountedOnce) {
    std::string told;
    MessageLayerVO message{.title = "Title", .desc = "Text", .button = "Go"};
    message.onButton = [&] { told += "button "; };
    message.onClose = [&] { told += "close "; };
    uiManager->displayGroupShown();

    uiManager->showMessageLayer(message);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 2);
    auto button = find("Go");
    tap(button);
    tap(button);
    wait(1s);
    EXPECT_EQ(told, "button ");
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    EXPECT_FALSE(find("Title"));

    message.autoClose = false;
    uiManager->showMessageLayer(message);
    tap(find("Go"));
    wait(1s);
    EXPECT_TRUE(find("Title"));
    tap(find("popup/btn_close"));
    wait(1s);
    EXPECT_EQ(told, "button button close ");
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);

    message.onClose = {};
    message.autoClose = true;
    uiManager->showMessageLayer(message);
    EXPECT_FALSE(find("popup/btn_close"));
    device->onKey({.name = "back", .up = true});
    EXPECT_EQ(told, "button button close button ") << "the back key takes the only answer";
    wait(1s);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
}

TEST_F(WidgetsTest, APictureIsSeenToBeAwaitedAndOneThatNeverComesCanBeClosed) {
    static_cast<ServiceNetwork&>(*network).online = false;
    uiManager->showMessageLayer({.type = "spins1500"});
    wait(1s);
    EXPECT_TRUE(find("common/loading"));
    wait(9s);
    tap(find("popup/btn_close"));
    wait(1s);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
}

TEST_F(WidgetsTest, AmountsOfChipsCountUpToTheLast) {
    uiManager->showMessageLayer({.type = "coinpurchase", .amount = 1234567, .animate = true});
    wait(500ms);
    EXPECT_FALSE(find("1 234 567"));
    wait(600ms);
    EXPECT_TRUE(find("1 234 567"));
}

TEST_F(WidgetsTest, ThanksForAPurchaseComeWithOrWithoutTheArtOfTheParty) {
    static_cast<ServiceNetwork&>(*network).online = false;
    int collected = 0;
    MessageLayerVO thanks{.type = "coinpurchase", .amount = 7000003, .onButton = [&] { ++collected; }};
    uiManager->showAdvPayResponse(thanks);
    ASSERT_TRUE(waitFor([] { return uiManager->getDisplayGroupCount() == 1; }));
    EXPECT_TRUE(find("defaultlayer/layerhead_chips"));
    tap(find(_S("button.collect")));
    wait(1s);
    EXPECT_EQ(collected, 1);

    static_cast<ServiceNetwork&>(*network).online = true;
    uiManager->showAdvPayResponse(thanks);
    ASSERT_TRUE(waitFor([&] { return bool(find("1 000 001")); })) << "what was bought";
    ASSERT_TRUE(waitFor([&] { return bool(find("7 000 003")); })) << "and what it became";
    tap(find(_S("button.collect")));
    wait(1s);
    EXPECT_EQ(collected, 2);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
}

TEST_F(WidgetsTest, AFeatureOpensOnceItsPicturesAreThere) {
    std::vector<bool> told;
    FeatureLoaderParamsVO feature{
        .featureName = "advpaylayer", .onCompleteCallback = [&](bool ok, int) { told.push_back(ok); }};
    feature.forceDownload = true;
    uiManager->initFeature(feature);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.featureLoader.overlay");
    ASSERT_TRUE(waitFor([&] { return !told.empty() && !uiManager->isOverlayOnTop(); }));
    uiManager->initFeature(feature);
    EXPECT_EQ(told, (std::vector<bool>{true, true}));
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "nothing to load any more";

    EXPECT_TRUE(uiManager->checkAndOpenRealPrizeLayer({.prizepot = {{"slug", "chips-500k"}}}));
    EXPECT_FALSE(uiManager->checkAndOpenRealPrizeLayer({.prizepot = {{"slug", "tv"}}}));
}

TEST_F(WidgetsTest, ScratchCardsOpenOnceThePicturesOfEachKindAreThere) {
    struct Cards : Overlay {
        void init(const Params&) override {}
    };
    RealViews real;
    ViewModule<Cards>{"src.view.magiccards.overlay"};
    device->info.connectionType = 2;
    uiManager->showMagicCards();  // the player has none
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    dataManager->whenInventory({{"available", {{"scratch-card", 1}}}, {"active", {{"scratch-card-spin", 1}}}});
    uiManager->showMagicCards();
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.featureLoader.overlay");
    EXPECT_TRUE(waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.magiccards.overlay"; }));
    for (auto* package : {"magiccard1pack", "magiccard2pack"})
        EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState(package).ready) << package;
    uiManager->hideOverlay();
}

TEST_F(WidgetsTest, AWelcomeCountsTheRewardsAndTrustsNoSlug) {
    auto reward = [](const char* type, const char* currency, double amount) {
        return Value{{"type", type}, {"currency", currency}, {"amount", amount}};
    };
    uiManager->showWelcomeMessage({{"slug", "../../other"},
        {"rewards",
            Value::list({reward("currency", "chips", 1000), reward("points", "", 888'888'888'888),
                reward("currency", "chips", 500), reward("premium", "", 43200), reward("premium", "", 43200)})}});
    wait(900ms);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
    wait(3s);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    for (auto text : {std::string("1 500"), std::string("888 888 888 888"), "2 " + _S("journey.overlay_days"),
             _S("welcome.welcomeback_button_text")})
        EXPECT_TRUE(find(text)) << text;
    EXPECT_LE(find("888 888 888 888")->width(), 76) << "it runs over its field";

    uiManager->showWelcomeMessage({{"slug", "welcomeback"}});
    wait(2s);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    EXPECT_FALSE(find("1 500"));
    tap(find(_S("welcome.welcomeback_button_text")));
    wait(200ms);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
}

TEST_F(WidgetsTest, AnInfoBubbleStaysForItsTimeAndWrapsLongTexts) {
    auto bubble = root()->add<Group>({.x = 300, .y = 100})->add<InfoBubble>();
    bubble->show("Short");
    wait(900ms);
    bubble->show("Short");
    wait(900ms);
    EXPECT_EQ(bubble->alpha, 1);
    wait(500ms);
    EXPECT_EQ(bubble->alpha, 0);
    bubble->show("A longer text that does not fit on one line of such a small bubble", 1s, false, true);
    wait(400ms);
    EXPECT_EQ(bubble->alpha, 1);
    EXPECT_EQ(bubble->y, -41);
    EXPECT_LT(bubble->width(), 200);
}

TEST_F(WidgetsTest, ALentObjectGoesHomeWhenItsLastBorrowerLeaves) {
    auto home = root()->add<Group>(), first = root()->add<Group>(), outer = root()->add<Group>();
    auto second = outer->add<Group>();
    auto wallet = home->add<Shape>({}, {.width = 10, .height = 10});
    auto bringHome = [&] { home->insert(wallet); };
    lend(wallet, first, bringHome);
    lend(wallet, second, bringHome);
    first->removeSelf();
    EXPECT_EQ(wallet->parent(), &*second);
    outer->removeSelf();
    EXPECT_EQ(wallet->parent(), &*home);
    EXPECT_TRUE(wallet);
}

TEST_F(WidgetsTest, AStackOfChipsTakesThreeCoinsAndAHeapComesToRest) {
    auto stack = root()->add<CoinStack>();
    for (bool taken : {true, true, true, false, false}) {
        EXPECT_EQ(stack->raise(), taken);
        EXPECT_FALSE(stack->raise()) << "one at a time";
        wait(1100ms);
    }
    int given = 0;
    auto full = root()->add<CoinStack>();
    EXPECT_FALSE(full->collect()) << "nobody wants its coins";
    full->addCollector([&] { ++given; });
    while (full->collect()) {}
    EXPECT_EQ(given, 12);
    auto heap = root()->add<CoinHeap>({.x = 284, .y = 110});
    auto raised = [&] {
        int sum = 0;
        for (auto& stack : heap->stacks()) sum += stack->getRaise();
        return sum;
    };
    wait(20s);
    int sum = raised();
    EXPECT_GT(sum, 35);
    wait(5s);
    EXPECT_EQ(raised(), sum);
}

namespace {
struct Purse : TestMainBar {
    Ref<Group> home = stage->root()->add<Group>(), wallet = home->add<Group>();
    Ref<Group> lendWallet(const Ref<Group>& to, double, double) override {
        lend(wallet, to, [this] { home->insert(wallet); });
        return wallet;
    }
};
}  // namespace

TEST_F(WidgetsTest, CollectedChipsFlyIntoTheWalletOnce) {
    auto& purse = static_cast<Purse&>(mainBar.bind(std::make_unique<Purse>()));
    std::string told;
    int updates = 0;
    connectionManager->updates.add([&](const ChangeEventVO&) { ++updates; });
    Ref<AnimatedCoinStackLayer> layer;
    auto show = [&] {
        layer = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = root()->add<Group>(),
                .bonusChips = 5000,
                .onBeforeMoveStackToWallet = [&] { told += "claim ", layer->moveStackToWallet(); },
                .onStackMovedToWallet = [&] { told += "done "; }});
        wait(5s);
        EXPECT_TRUE(find("5 000"));
        auto collect = find(_S("scratchcards.collectrewardbutton"));
        tap(collect);
        tap(collect);
        wait(1s);
        EXPECT_EQ(told, "claim ");
        EXPECT_NE(purse.wallet->parent(), &*purse.home);
    };
    show();
    wait(2s);
    EXPECT_EQ(told, "claim done ");
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(purse.wallet->parent(), &*purse.home);

    told = "";
    show();
    layer->removeSelf();
    EXPECT_EQ(purse.wallet->parent(), &*purse.home) << "closed in the middle of the flight";
    wait(2s);
    EXPECT_EQ(told, "claim ");
    EXPECT_EQ(updates, 2) << "the wallet shows the new chips all the same";
}

TEST_F(WidgetsTest, ConfettiFallsAndIsGone) {
    auto cannon = root()->add<ConfettiCannon>({.x = 284, .y = 160});
    cannon->fire(30, 270, 140);
    cannon->fire(20, 270, 100);
    wait(500ms);
    EXPECT_EQ(cannon->size(), 50u);
    EXPECT_LT(cannon->contentBox().y, 60) << "straight up";
    wait(4s);
    EXPECT_EQ(cannon->size(), 0u);
    EXPECT_FALSE(loop->hasFrames());
}

TEST_F(WidgetsTest, APopupSelectsOneTabAndClosesOnce) {
    struct Settings : Overlay {
        void init(const Params&) override { root()->add<PopupFrame>(layoutManager->getCenter()); }
    };
    static const ViewModule<Settings> module{"src.view.test.popup"};
    int hidden = 0;
    uiManager->showOverlay("src.view.test.popup", {}, {.onHide = [&] { ++hidden; }});
    wait(200ms);
    auto close = find("popup/btn_close");
    tap(close);
    tap(close);
    wait(1s);
    EXPECT_EQ(hidden, 1);

    std::string opened;
    auto frame = root()->add<PopupFrame>(layoutManager->getCenter());
    double wide = frame->getInnerWidth();
    frame->addMenu({{.icon = "friends", .label = "A", .onSelect = [&] { opened += "A"; }, .active = true},
        {.icon = "gift",
            .label = "B",
            .onSelect = [&] { opened += "B"; },
            .badge = 3,
            .onBadgeSeen = [&] { opened += "!"; }}});
    EXPECT_LT(frame->getInnerWidth(), wide);
    EXPECT_TRUE(frame->getMenu(0)->state());
    EXPECT_TRUE(find("3"));
    tap(frame->getMenu(1));
    EXPECT_EQ(opened, "B!");
    EXPECT_FALSE(frame->getMenu(0)->state());
    EXPECT_TRUE(frame->getMenu(1)->state());
    EXPECT_FALSE(find("3"));
    tap(frame->getMenu(1));
    EXPECT_EQ(opened, "B!B");
}

namespace {
// Notes what would be in the picture.
struct Camera : Screen {
    bool works = false;
    int saved = 0;
    Box part;
    Ref<Object> onTop;
    bool draw() override { return false; }
    std::shared_ptr<Picture> paint(const Ref<Object>&, double, double) override { return {}; }
    bool save(const std::string& file, const Box& of, int, int) override {
        part = of;
        onTop = stage->root()->children().back();
        ++saved;
        return works && writeFile(file, "a photo");
    }
    void forget(const std::string&) override {}
    void freeUnused() override {}
    size_t textureBytes() const override { return 0; }
};
}  // namespace

TEST_F(WidgetsTest, APhotoIsMovedZoomedAndSavedOnceWithNothingElseInIt) {
    auto& camera = static_cast<Camera&>(screen.bind(std::make_unique<Camera>()));
    Ref<Shape> photo = std::make_shared<Shape>(Shape::Options{4000, 2000});
    std::vector<std::string> files;
    makeFolder(folder + "/temporary");
    auto cropper = root()->add<ImageCropper>(layoutManager->getCenter(),
        {.photo = photo, .onSaved = [&](const std::string& file) { files.push_back(file); }});
    auto zoom = [&] { return photo->parent()->xScale; };
    EXPECT_DOUBLE_EQ(zoom(), 0.425);

    stage->touch(Touch::began, {284, 160});
    stage->touch(Touch::moved, {900, 900});
    EXPECT_NEAR(photo->contentBox().x, 284 - 127.5, 0.01) << "the photo ends where the square does";
    EXPECT_NEAR(photo->contentBox().y, 160 - 127.5, 0.01);
    stage->touch(Touch::began, {300, 160}, 1);
    for (int i = 0; i < 500; ++i) stage->touch(Touch::moved, {300.0 + 5 * i, 160}, 1);
    EXPECT_DOUBLE_EQ(zoom(), 1.7);
    for (int i = 500; i > 0; --i) stage->touch(Touch::moved, {895.0 + 5 * i, 900}, 1);
    EXPECT_DOUBLE_EQ(zoom(), 0.425);
    stage->touch(Touch::ended, {900, 900}, 1);
    stage->touch(Touch::ended, {900, 900});

    auto save = [&] {
        tap(find(_S("imagecrop.savebutton")));
        tap(find(_S("imagecrop.savebutton")));
        wait(2s);
    };
    save();
    EXPECT_TRUE(find(_S("connection.server_error"), stage->native()));
    EXPECT_THAT(files, IsEmpty());
    closeAlerts();
    camera.works = true;
    camera.saved = 0;
    save();
    EXPECT_EQ(camera.saved, 1);
    EXPECT_EQ(camera.onTop, photo->parent()->self());
    EXPECT_EQ(camera.part, (Box{156.5, 32.5, 255, 255}));
    EXPECT_THAT(files, ElementsAre(::files->path("__capture.jpg", Folder::temporary)));
    cropper->removeSelf();
    EXPECT_FALSE(stage->multitouch);
    screen.release();
}

TEST_F(WidgetsTest, AGridTellsWhichIconWasTappedAndShowsThemAll) {
    std::vector<int> told;
    auto grid = root()->add<IconGrid>(
        {.x = 284, .y = 160}, {.width = 250, .height = 250, .onTap = [&](int icon) { told.push_back(icon); }});
    auto makeIcon = [] { return Ref<Object>(Ref<Shape>(std::make_shared<Shape>(Shape::Options{110, 110}))); };
    std::vector<Ref<Object>> icons;
    for (int i = 0; i < 5; ++i) icons.push_back(makeIcon());
    grid->fill(icons);
    wait(3s);
    auto column = [&](size_t i) { return std::round(icons[i]->contentBox().centre().x); };
    EXPECT_EQ(column(0), column(1));
    EXPECT_LT(column(1), column(2));
    EXPECT_EQ(column(2), column(3));
    EXPECT_LT(column(3), column(4));

    for (auto [icon, pause] : {std::pair{0, 500ms}, {1, 600ms}, {1, 1100ms}}) {
        tap(icons[size_t(icon)]);
        wait(pause);
    }
    EXPECT_THAT(told, ElementsAre(0, 1)) << "one that follows too soon is nobody's wish";
    Point from = icons[1]->contentBox().centre();
    stage->touch(Touch::began, from);
    for (int i = 1; i <= 5; ++i) stage->touch(Touch::moved, {from.x - 10 * i, from.y});
    stage->touch(Touch::ended, {from.x - 50, from.y});
    wait(2s);
    EXPECT_EQ(told.size(), 2u) << "a drag taps nothing";

    grid->scrollTo(Side::right, 0ms);
    EXPECT_LT(icons[4]->contentBox().x + 110, 284 + 125);
    Point place = icons[4]->contentBox().centre();
    auto other = makeIcon();
    grid->replaceIcon(4, other);
    wait(3s);
    EXPECT_FALSE(icons[4]);
    EXPECT_EQ(other->contentBox().centre(), place);
    tap(other);
    wait(100ms);
    EXPECT_EQ(told.back(), 4);
}

TEST_F(WidgetsTest, ATeaserTurnsUpOnTheBackOfTheLast) {
    auto holder = root()->add<TeaserHolder>({.x = 284, .y = 160});
    auto teaser = [](const char* text) { return Ref<Text>(std::make_shared<Text>(Text::Options{.text = text})); };
    holder->init(teaser("first"));
    holder->init(teaser("second"), true);
    wait(100ms);
    EXPECT_TRUE(find("first"));
    wait(500ms);
    EXPECT_FALSE(find("first"));
    EXPECT_EQ(find("second")->xScale, 1);
}

TEST_F(WidgetsTest, PicturesDriftAndSparklesRiseUntilTheyAreStopped) {
    auto effects = root()->add<CustomEffects>();
    auto picture = effects->add<Shape>({.x = 284, .y = 160}, {.width = 10, .height = 10});
    auto moves = [&] {
        Point before{picture->x, picture->y};
        wait(1s);
        return before != Point{picture->x, picture->y};
    };
    effects->animCharacter(picture, "star");
    EXPECT_TRUE(moves());
    effects->stopEffect("star");
    EXPECT_FALSE(moves());
    effects->startEffect("star");
    EXPECT_TRUE(moves());

    auto field = root()->add<SparkleField>();
    wait(3s);
    EXPECT_GT(particles->alive(), 5u);
    field->stopAll();
    EXPECT_EQ(particles->alive(), 0u);
    field->startAll();
    wait(3s);
    EXPECT_GT(particles->alive(), 5u);
    field->removeSelf();
}

TEST_F(WidgetsTest, ParticlesMoveWhileAnyViewHasRegistered) {
    particles->newType("dust", {.speed = {10}, .lifeTime = 99s});
    root()->insert(particles->newEmitter("dust", {.x = 284, .y = 160}, {.loop = true}));
    particles->attach("dust", "dust", 30, 99s);
    particles->start("dust");
    auto born = [&] {
        size_t before = particles->alive();
        wait(500ms);
        return particles->alive() > before;
    };
    EXPECT_FALSE(born());
    for (auto* view : {"one", "one", "other"}) particleManager->registerParticleUpdate(view);
    EXPECT_TRUE(born());
    particleManager->unRegisterParticleUpdate("one");
    EXPECT_TRUE(born());
    particleManager->unRegisterParticleUpdate("other");
    EXPECT_FALSE(born());
    particleManager->unRegisterAllParticleUpdates();
    EXPECT_EQ(particles->alive(), 0u);
}

TEST_F(WidgetsTest, GuestsAreInvitedToRegisterUntilTheyHave) {
    auto tab = root()->add<RegInfoView>({.x = 100, .y = 100});
    std::string words = capitals(_S("login.label_register"));
    EXPECT_TRUE(find(words));
    dataManager->setUser({{"id", "1"}, {"email", "anna@example.com"}});
    connectionManager->_dispatchChangeEvent();
    EXPECT_FALSE(find(words));
    root()->add<RegInfoView>({.x = 100, .y = 100});
    EXPECT_FALSE(find(words));
}

TEST_F(WidgetsTest, TheNewsRunThroughTheirStrip) {
    dataManager->config.set("newsticker", Value::list({"A new game", "Double chips"}));
    root()->add<InfoBar>({.x = 10, .y = 100});
    auto news = find("  ##  A new game  ##  Double chips");
    ASSERT_TRUE(news);
    double before = news->x;
    wait(1s);
    EXPECT_LT(news->x, before);
}

TEST_F(WidgetsTest, APhotoIsMovedFromTheEdgeOfTheLongestScreen) {
    stage->area.pixelWidth = 21.0 / 9 * stage->area.pixelHeight;
    Ref<Shape> photo = std::make_shared<Shape>(Shape::Options{4000, 2000});
    root()->add<ImageCropper>(layoutManager->getCenter(), {.photo = photo});
    double edge = layoutManager->getLeft() + 1;
    stage->touch(Touch::began, {edge, 160});
    stage->touch(Touch::moved, {edge + 40, 160});
    EXPECT_GT(photo->x, 0);
}

TEST_F(WidgetsTest, APhotoThatIsNotWantedIsNotSaved) {
    int saved = 0;
    auto cropper = root()->add<ImageCropper>(layoutManager->getCenter(),
        {.photo = Ref<Shape>(std::make_shared<Shape>(Shape::Options{600, 600})),
            .onSaved = [&](const std::string&) { ++saved; }});
    tap(find("popup/btn_close"));
    wait(1s);
    EXPECT_FALSE(cropper);
    EXPECT_EQ(saved, 0);
}

TEST_F(WidgetsTest, ALongWordFitsTheButtonThatSpins) {
    for (auto* language : {"en", "es"}) {
        dataManager->setLocalConfigValue("locale", language);
        localizationManager->reload({});
        wait(1s);
        auto button = root()->add<SpinButton>();
        auto label = find(_S("fortunewheel.newFortune_spin_label"));
        ASSERT_TRUE(label);
        EXPECT_LE(label->width(), 75) << language;
        button->removeSelf();
    }
}

TEST_F(WidgetsTest, AGamesPictureSpeaksTheLanguageIfThereAreSeveral) {
    for (bool isMultilingual : {false, true}) {
        root()->add<GamePicture>(
            {}, {.game = {{"slug", "talker"}, {"mobile", {{"multilingual", isMultilingual ? 1 : 0}}}}});
        wait(1s);
        std::string path =
            std::string("/production/games-live/talker/thumbnail") + (isMultilingual ? "_en" : "") + "@2x.png";
        EXPECT_EQ(service.received(path).size(), 1u) << path;
    }
}
