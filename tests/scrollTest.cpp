#include "platform/scroll.h"
#include "tests/platformFixture.h"

namespace {
struct ScrollTest : Platform {
    Ref<ScrollView> view;
    int taps = 0;
    std::string heard;

    // A window of 100 x 100 at the screen's top left corner onto ten buttons below one another.
    ScrollTest() {
        view = stage->root()->add<ScrollView>({.anchorX = 0, .anchorY = 0},
            {.width = 100, .height = 100, .onScroll = [this](const ScrollEvent& event) {
                 if (!event.direction.empty()) heard = event.direction + (event.limitReached ? " end" : "");
             }});
        for (int i = 0; i < 10; ++i) {
            auto button = view->content()->add<Shape>({.x = 50, .y = 20.0 + i * 40}, {.width = 90, .height = 36});
            button->onTap = [this] { ++taps; };
        }
    }
    ~ScrollTest() override { stage->root()->clear(); }

    void drag(Point from, Point to, Millis time) {
        stage->touch(Touch::began, from);
        for (int i = 1; i <= 5; ++i) {
            wait(time / 5);
            stage->touch(Touch::moved, {from.x + (to.x - from.x) * i / 5, from.y + (to.y - from.y) * i / 5});
        }
    }
    void lift(Point at) { stage->touch(Touch::ended, at); }
    double y() { return view->getContentPosition().y; }
};
}  // namespace

TEST_F(ScrollTest, ATapStaysATapWhileTheFingerIsNear) {
    drag({50, 50}, {52, 56}, 100ms);
    lift({52, 56});
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(y(), 0);
    drag({50, 80}, {50, 40}, 100ms);
    lift({50, 40});
    EXPECT_EQ(taps, 1);
    EXPECT_LE(y(), -24);
    EXPECT_EQ(heard, "up");
}

TEST_F(ScrollTest, FlingsSlowsDownAndRestsWithoutFrames) {
    drag({50, 90}, {50, 50}, 100ms);
    double released = y();
    lift({50, 50});
    wait(300ms);
    EXPECT_LT(y(), released - 50);
    EXPECT_GE(y(), -298);
    wait(10s);
    EXPECT_EQ(y(), -298);  // the last button ends at 398
    EXPECT_EQ(heard, "up end");
    EXPECT_EQ(loop->pending(), 0u);

    drag({50, 50}, {50, 80}, 100ms);
    double held = y();
    wait(300ms);  // held still before it is released
    lift({50, 80});
    wait(1s);
    EXPECT_EQ(y(), held);
}

TEST_F(ScrollTest, AFingerStopsWhatGlidesAndTapsWhatHardlyMoves) {
    for (auto& [after, tapped] : {std::pair{500ms, 0}, {2500ms, 1}}) {
        view->scrollToPosition({}, 0);
        drag({50, 90}, {50, 70}, 100ms);
        lift({50, 70});
        wait(after);
        double before = y();
        wait(100ms);
        double caught = y();
        EXPECT_LT(caught, before);
        drag({50, 50}, {50, 50}, 100ms);
        lift({50, 50});
        EXPECT_EQ(std::exchange(taps, 0), tapped);
        wait(1s);
        EXPECT_EQ(y(), caught);
    }
}

TEST_F(ScrollTest, SpringsBackBeyondItsEnds) {
    drag({50, 10}, {50, 90}, 100ms);
    EXPECT_GT(view->content()->y, -50);
    EXPECT_EQ(y(), 0);
    lift({50, 90});
    wait(2s);
    EXPECT_EQ(view->content()->y, -50);
}

TEST_F(ScrollTest, ADragLeavesWhatItBeganOn) {
    std::string phases;
    view->content()->children()[0]->onTouch = [&](const Touch& touch) {
        phases += touch.phase == Touch::began ? "began " : touch.phase == Touch::cancelled ? "cancelled " : "other ";
        if (touch.phase == Touch::began) stage->setFocus(touch.target);
    };
    drag({50, 30}, {50, 5}, 100ms);
    lift({50, 5});
    EXPECT_EQ(phases, "began other cancelled ");
    EXPECT_LT(y(), 0);
}

TEST_F(ScrollTest, GoesWhereItIsTold) {
    int done = 0;
    view->insertContent(Ref<Shape>(std::make_shared<Shape>(Shape::Options{.width = 10, .height = 10})))->y = 900;
    view->scrollToPosition({}, -600, 0ms, [&] { ++done; });
    EXPECT_EQ(y(), -600);
    EXPECT_EQ(done, 0);
    view->scrollToPosition({}, -100, 400ms, [&] { ++done; });
    wait(200ms);
    EXPECT_NEAR(y(), -350, 40);
    wait(300ms);
    EXPECT_EQ(y(), -100);
    EXPECT_EQ(done, 2);
    view->setLocked(true, true);
    drag({50, 90}, {50, 10}, 100ms);
    EXPECT_EQ(y(), -100);
}

TEST_F(ScrollTest, GoesToItsEndsWithRoomRoundTheContent) {
    auto area = stage->root()->add<ScrollView>({.x = 250, .y = 50},
        {.width = 100,
            .height = 100,
            .bounce = false,
            .topPadding = 10,
            .bottomPadding = 20,
            .leftPadding = 30,
            .rightPadding = 40});
    auto sheet = std::make_shared<Shape>(Shape::Options{.width = 300, .height = 400});
    sheet->anchorX = sheet->anchorY = 0;
    area->insertContent(Ref<Shape>(sheet));
    const std::pair<Side, Point> ends[] = {
        {Side::right, {-40, 10}}, {Side::down, {-40, -320}}, {Side::left, {230, -320}}, {Side::up, {230, 10}}};
    for (auto& [end, corner] : ends) {
        area->scrollTo(end, 200ms);
        wait(300ms);
        EXPECT_EQ(sheet->localToContent({}), corner) << int(end);
    }
    drag({250, 20}, {250, 90}, 100ms);
    EXPECT_EQ(sheet->localToContent({}).y, 10) << "it does not give way beyond its end";
    lift({250, 90});

    area->scrollToPosition({}, -50, 100ms, {}, 500ms);
    wait(400ms);
    EXPECT_EQ(sheet->localToContent({}).y, 10);
    wait(300ms);
    EXPECT_EQ(sheet->localToContent({}).y, -50);
}

TEST_F(ScrollTest, TakesOverATouchThatBeganElsewhere) {
    auto handle = stage->root()->add<Shape>({.x = 250, .y = 50}, {.width = 50, .height = 50});
    handle->onTouch = [this](const Touch& touch) {
        if (touch.phase == Touch::began) view->takeFocus(touch);
    };
    drag({250, 70}, {250, 30}, 100ms);
    EXPECT_EQ(y(), -40);
    lift({250, 30});
}

TEST_F(ScrollTest, AListDrawsARowWhenItComesIntoView) {
    int drawn = 0, tapped = -1;
    auto list = stage->root()->add<ListView>({.x = 200, .anchorX = 0, .anchorY = 0},
        {.width = 100,
            .height = 100,
            .rowHeight = 30,
            .drawRow = [&](const Ref<Group>&, int) { ++drawn; },
            .onRowTap = [&](int row) { tapped = row; }});
    list->setRows(1000);
    EXPECT_EQ(drawn, 4);
    tap(250, 65);
    EXPECT_EQ(tapped, 2);
    list->scrollToPosition({}, -3000);
    EXPECT_EQ(drawn, 8);
    tap(250, 5);
    EXPECT_EQ(tapped, 100);
    EXPECT_FALSE(list->row(50));
    list->setRows(2);
    EXPECT_EQ(list->getContentPosition().y, 0);
    EXPECT_TRUE(list->row(1));
}

TEST_F(ScrollTest, MayBeRemovedByItsListener) {
    for (auto phase : {Touch::began, Touch::moved, Touch::ended}) {
        Object* list = nullptr;
        auto listen = [&](const ScrollEvent& event) {
            if (event.phase == phase) list->removeSelf();
        };
        list = stage->root()
                   ->add<ScrollView>(
                       {.x = 250, .y = 50}, {.width = 100, .height = 100, .scrollHeight = 900, .onScroll = listen})
                   .shared()
                   .get();
        drag({250, 90}, {250, 10}, 100ms);
        lift({250, 10});
        EXPECT_EQ(stage->root()->size(), 1u);
    }
}
