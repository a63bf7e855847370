#include <gtest/gtest.h>

#include "src/manager/scenes.h"

namespace {
std::string phases;

template <char id>
struct TestScene : Scene {
    void note(const char* phase) { phases += std::string(" ") + id + phase; }
    void create() override { note("create"); }
    void show(const Params& params) override {
        note("show");
        root()->template add<Shape>({}, {.width = params.as<double>()});
        every(100ms, [this] { note("tick"); });
    }
    void shown() override { note("shown"); }
    void willHide() override { note("willHide"); }
    void hidden() override { note("hidden"); }
};
const ViewModule<TestScene<'A'>> a{"src.view.test.a"};
const ViewModule<TestScene<'B'>> b{"src.view.test.b"};
}  // namespace

TEST(Scenes, PassThroughTheirPhasesInOrderAndAreKept) {
    loop.bind(std::make_unique<Loop>());
    motions.bind(std::make_unique<Motions>());
    stage.bind(std::make_unique<Stage>(ScreenArea{}));
    scenes.bind(std::make_unique<Scenes>());
    phases.clear();

    EXPECT_FALSE(scenes->goTo("src.view.test.none"));
    EXPECT_TRUE(scenes->goTo("src.view.test.a", 5.0));
    scenes->goTo("src.view.test.b", {}, {SceneEffect::slideLeft, 500ms});
    EXPECT_EQ(scenes->currentName(), "src.view.test.b");
    EXPECT_EQ(phases, " Acreate Ashow Ashown AwillHide Bcreate Bshow");
    phases.clear();
    for (int i = 0; i < 18; ++i) loop->step(30ms);
    EXPECT_EQ(phases, " Atick Btick Atick Btick Atick Btick Atick Btick Atick Btick Ahidden Bshown");
    phases.clear();
    scenes->goTo("src.view.test.a", {}, {SceneEffect::fade, 80ms});
    EXPECT_EQ(double(scenes->current()->root()->x), 0) << "it had slid away";
    for (int i = 0; i < 3; ++i) loop->step(30ms);
    EXPECT_EQ(phases, " BwillHide Ashow Btick Bhidden Ashown");
    scenes->remove("src.view.test.a");
    EXPECT_EQ(scenes->currentName(), "");
    phases.clear();
    scenes->goTo("src.view.test.a");
    EXPECT_EQ(phases, " Acreate Ashow Ashown");

    scenes.release();
    stage.release();
    motions.release();
    loop.release();
}
