#include "platform/random.h"
#include "platform/unicode.h"
#include "tests/platformFixture.h"

namespace {
using TimersTest = Platform;
using MotionTest = Platform;
using DisplayTest = Platform;
using TouchTest = Platform;
}  // namespace

TEST_F(TimersTest, RunInTheOrderOfTheirTimesAndNeverInsideTheCall) {
    std::string order;
    Scope scope;
    scope.after(2ms, [&] { order += "b"; });
    scope.after(0ms, [&] {
        order += "a";
        scope.after(0ms, [&] { order += "c"; });
        order += ".";
    });
    long twice = scope.every(
        10ms, [&] { order += "t"; }, 2);
    EXPECT_EQ(order, "");
    wait(100ms);
    EXPECT_EQ(order, "a.bctt");
    scope.cancel(twice);
}

TEST_F(TimersTest, ASuspensionAndAPauseKeepTheRestOfTheInterval) {
    Scope scope;
    int fired = 0;
    long timer = scope.after(100ms, [&] { ++fired; });
    wait(60ms);
    loop->suspend();
    loop->step(100s);
    loop->unsuspend();
    EXPECT_EQ(loop->sinceStart(), 100060ms);
    wait(30ms);
    EXPECT_EQ(fired, 0);
    loop->pause(timer);
    wait(1s);
    loop->resume(timer);
    wait(9ms);
    EXPECT_EQ(fired, 0);
    wait(1ms);
    EXPECT_EQ(fired, 1);
}

TEST_F(TimersTest, NothingOfAnEndedScopeRuns) {
    int calls = 0;
    auto scope = std::make_unique<Scope>();
    auto shape = box(0, 0);
    scope->after(10ms, [&] { ++calls; });
    scope->eachFrame([&](double) { ++calls; });
    scope->to(shape, {.x = 100}, {.time = 10ms, .onComplete = [&] { ++calls; }});
    auto late = scope->owned([&] { ++calls; });
    scope->onEnd([&] { calls += 100; });
    scope.reset();
    wait(100ms);
    late();
    EXPECT_EQ(calls, 100);
    EXPECT_EQ(shape->x, 0);
}

TEST_F(TimersTest, WhatBeginsAfterALongRestBeginsAtItsBeginning) {
    Scope scope;
    double frames = 0;
    auto shape = box(0, 0);
    scope.after(990ms, [&] { scope.eachFrame([&](double passed) { frames += passed; }); });
    loop->post([&] { scope.to(shape, {.x = 100}, {.time = 100ms}); });
    loop->step(1s);
    EXPECT_NEAR(frames, 0.3, 1e-9);
    EXPECT_EQ(shape->x, 0);
    loop->step(50ms);
    EXPECT_EQ(shape->x, 50);
}

TEST_F(TimersTest, AnErrorIsReportedAndTheRestGoesOn) {
    std::string error;
    loop->onError = [&](const std::string& text) { error = text; };
    bool next = false;
    loop->after(1ms, [] { throw std::runtime_error("oh"); });
    loop->after(2ms, [&] { next = true; });
    wait(10ms);
    EXPECT_EQ(error, "oh");
    EXPECT_TRUE(next);
}

TEST_F(TimersTest, WhoDiesStaysWholeUntilTheOutermostCallbackHasReturned) {
    auto dead = std::make_shared<int>();
    std::weak_ptr<int> body = dead;
    loop->run([&] {
        loop->bury(std::move(dead));
        loop->run([] {});
        EXPECT_FALSE(body.expired());
    });
    EXPECT_TRUE(body.expired());
}

TEST_F(MotionTest, ReadsItsStartAfterTheDelayAndEndsExactly) {
    Scope scope;
    auto shape = box(10, 0);
    int completed = 0;
    scope.to(shape, {.x = 50}, {.time = 100ms, .easing = outQuad});
    scope.to(shape, {.x = 0.1}, {.time = 100ms, .delay = 100ms, .onComplete = [&] { ++completed; }});
    wait(100ms);
    EXPECT_EQ(shape->x, 50);
    wait(50ms);
    EXPECT_NEAR(shape->x, 25, 1);
    wait(60ms);
    EXPECT_EQ(shape->x, 0.1);
    EXPECT_EQ(completed, 1);
}

TEST_F(MotionTest, TheLastOneToBeginOnAPropertyGoesOnAlone) {
    Scope scope;
    auto shape = box(0, 0);
    scope.to(shape, {.x = 1000, .y = 100}, {.time = 400ms});
    wait(33ms);
    scope.to(shape, {.x = -10}, {.time = 100ms});
    wait(400ms);
    EXPECT_EQ(shape->x, -10);
    EXPECT_EQ(shape->y, 100);
}

// So does a slow phone, which has many of them between two pictures, show what the others do.
TEST_F(MotionTest, BeginAndEndInTheirTurnAmongTheTimersHoweverLongAFrameIs) {
    for (Millis frame : {33ms, 800ms}) {
        SCOPED_TRACE(frame.count());
        Scope scope;
        std::string order;
        auto card = box(0, 0), sign = box(0, 0);
        auto turn = [&] { scope.to(card, {.x = 0}, {.time = 200ms, .onComplete = [&] { order += " turned"; }}); };
        scope.to(card, {.x = 100}, {.time = 250ms, .onComplete = [&] { order += " flown", turn(); }});
        scope.after(410ms, [&] { order += " landing"; });
        scope.after(500ms, [&] { order += " landed"; });
        scope.to(sign, {.x = 100}, {.time = 400ms});
        scope.after(100ms, [&] { scope.to(sign, {.x = -10}, {.time = 100ms}); });
        for (Millis passed = 0ms; passed < 800ms; passed += frame) loop->step(frame);
        EXPECT_EQ(order, " flown landing turned landed");
        EXPECT_EQ(sign->x, -10) << "the one that began last goes on alone";
    }
}

TEST_F(MotionTest, CancelledAndOrphanedOnesNeverComplete) {
    Scope scope;
    int completed = 0;
    auto done = [&] { ++completed; };
    auto kept = box(0, 0), removed = box(0, 0);
    long id = scope.to(kept, {.x = 100}, {.time = 100ms, .onComplete = done});
    scope.to(removed, {.x = 100}, {.time = 100ms, .onComplete = done});
    wait(66ms);
    scope.cancel(id);
    double x = kept->x;
    removed->removeSelf();
    wait(200ms);
    EXPECT_EQ(kept->x, x);
    EXPECT_GT(x, 50);
    EXPECT_EQ(completed, 0);
    EXPECT_EQ(motions->size(), 0u);
}

TEST_F(MotionTest, FromRunsToWhatWasThereAndRepeatsJumpBack) {
    Scope scope;
    auto shape = box(40, 0);
    scope.from(shape, {.x = 0}, {.time = 100ms, .delay = 50ms});
    EXPECT_EQ(shape->x, 0);
    wait(151ms);
    EXPECT_EQ(shape->x, 40);
    int rounds = 0;
    scope.to(shape, {.rotation = 360}, {.time = 100ms, .onComplete = [&] { ++rounds; }, .times = 3});
    wait(250ms);
    EXPECT_NEAR(shape->rotation, 180, 20);
    wait(100ms);
    EXPECT_EQ(rounds, 1);
    int blinks = 0;
    scope.progress({.time = 0ms, .delay = 100ms, .times = 3}, [&](double) { ++blinks; });
    wait(150ms);
    EXPECT_EQ(blinks, 1);
}

TEST_F(DisplayTest, AGroupIsAsLargeAsItsChildrenAndRemovalTakesAll) {
    auto group = stage->root()->add<Group>({.x = 100, .xScale = 2, .yScale = 2});
    auto inner = group->add<Shape>({.x = 30, .anchorX = 0}, {.width = 10, .height = 4});
    inner->visible = false;
    group->add<Shape>({.x = -5}, {.width = 10, .height = 10});
    EXPECT_EQ(group->width(), 50);
    EXPECT_EQ(inner->localToContent({10, 0}), (Point{180, 0}));
    Ref<Shape> handle = inner;
    group->removeSelf();
    EXPECT_FALSE(handle);
    handle->x = 5;
    handle->removeSelf();
    EXPECT_FALSE(group->add<Shape>({}, {}));
}

TEST_F(DisplayTest, AMovedChildKeepsItsNumbersAndItsMotions) {
    Scope scope;
    auto a = stage->root()->add<Group>({.x = 50}), b = stage->root()->add<Group>({.x = 100});
    auto child = a->add<Shape>({.x = 3});
    scope.to(child, {.y = 9}, {.time = 30ms});
    b->insert(child, 0);
    a->removeSelf();
    wait(50ms);
    EXPECT_TRUE(child);
    EXPECT_EQ(child->x, 3);
    EXPECT_EQ(child->y, 9);
}

TEST_F(TouchTest, GoesDownUntilSomebodyHandlesIt) {
    std::string heard;
    auto listen = [&](const Ref<Object>& object, std::string name, bool handled) {
        object->onTouch = [&heard, name, handled](const Touch& t) {
            if (t.phase == Touch::began) heard += name;
            return handled;
        };
    };
    listen(box(50, 50), "ground", true);
    auto group = stage->root()->add<Group>({.x = 50, .y = 50});
    listen(group, "group", false);
    listen(group->add<Shape>({}, {.width = 20, .height = 20}), "child", false);
    auto hidden = box(50, 50);
    hidden->alpha = 0;
    listen(hidden, "hidden", true);
    tap(55, 55);
    EXPECT_EQ(heard, "childgroupground");
    hidden->hitTestable = true;
    auto closed = stage->root()->add<Group>({.x = 50, .y = 50, .visible = false})->add<Shape>({}, {.width = 20});
    closed->hitTestable = true;
    listen(closed, "closed", true);
    heard.clear();
    tap(55, 55);
    EXPECT_EQ(heard, "hidden");
}

TEST_F(TouchTest, ATapNeedsPressAndReleaseOnOneObjectAndNoFocus) {
    int taps = 0;
    auto button = box(50, 50), other = box(100, 50);
    button->onTap = [&] { ++taps; };
    tap(50, 50);
    stage->touch(Touch::began, {50, 50});
    stage->touch(Touch::ended, {100, 50});
    EXPECT_EQ(taps, 1);
    stage->touch(Touch::began, {50, 50});
    stage->setFocus(other);
    stage->touch(Touch::ended, {50, 50});
    EXPECT_EQ(taps, 1);
    button->onTap = [&] { button->removeSelf(), ++taps; };
    tap(50, 50);
    tap(50, 50);
    EXPECT_EQ(taps, 2);
}

TEST_F(TouchTest, WhatLiesBelowHearsNothingOfATapOnWhatHasGone) {
    int taps = 0;
    box(50, 50)->onTap = [&] { ++taps; };
    auto above = box(50, 50);
    above->onTap = [] {};
    stage->touch(Touch::began, {50, 50});
    above->removeSelf();
    stage->touch(Touch::ended, {50, 50});
    EXPECT_EQ(taps, 0);
}

TEST_F(TouchTest, AThumbBesideASmallButtonHitsItUnlessItMeetsSomethingElse) {
    std::string heard;
    auto button = [&](double x, double y, const char* name) { box(x, y)->onTap = [&heard, name] { heard += name; }; };
    box(100, 100, 200)->swallowTouches();
    button(50, 50, "button"), button(75, 50, "neighbour"), button(125, 150, "below");
    box(100, 150, 40)->swallowTouches();
    box(30, 50)->onTouch = [](const Touch&) { return true; };
    struct {
        Point at;
        std::string meant;
    } cases[] = {{{50, 50}, "button"}, {{50, 68}, "button"}, {{50, 72}, ""}, {{66, 50}, "neighbour"}, {{39, 50}, ""},
        {{113, 150}, ""}};
    for (auto& [at, meant] : cases) {
        heard.clear();
        wait(1s);
        tap(at.x, at.y);
        EXPECT_EQ(heard, meant) << at.x << " " << at.y;
    }
}

TEST_F(TouchTest, ChildrenAreOnlyFeltInsideTheirWindow) {
    int taps = 0;
    auto window = stage->root()->add<Clip>({.x = 100, .y = 100}, {.width = 40, .height = 40});
    window->add<Shape>({}, {.width = 200, .height = 10})->onTap = [&] { ++taps; };
    tap(115, 100);
    tap(130, 100);
    EXPECT_EQ(taps, 1);
}

TEST(Texts, AreCountedAndRaisedByCharacters) {
    EXPECT_EQ(utf8Length("Grüße 🎰"), 7u);
    EXPECT_EQ(utf8Sub("Żółw", 1, 2), "ół");
    EXPECT_EQ(utf8Upper("żółw привет ñandú ğ"), "ŻÓŁW ПРИВЕТ ÑANDÚ Ğ");
    EXPECT_EQ(utf8Lower("ŻÓŁW ПРИВЕТ Ё ÑANDÚ İ"), "żółw привет ё ñandú i");
    EXPECT_EQ(utf8Length("ab\xc3"), 3u);
    EXPECT_EQ(base64("any"), "YW55");
    EXPECT_EQ(base64("an"), "YW4=");
    EXPECT_EQ(base64Decode("YW4="), "an");
}
