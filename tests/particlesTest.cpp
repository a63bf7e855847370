#include "platform/particles.h"
#include "tests/platformFixture.h"

namespace {
struct ParticlesTest : Platform {
    Ref<Group> group = stage->root()->add<Group>({.x = 284, .y = 160});
    ParticleType spark{.picture = "spark.png", .width = 10, .height = 10};

    Ref<Emitter> begin(double perSecond, Millis duration, Millis delay = 0ms, const Emitter::Options& what = {}) {
        auto emitter = particles->newEmitter("e", {}, what);
        particles->newType("t", spark);
        particles->attach("e", "t", perSecond, duration, delay);
        group->insert(emitter);
        particles->start("e");
        return emitter;
    }
    void step(Millis time) {
        loop->step(time);
        particles->step(double(time.count()) * 30 / 1000);
    }
    const Object& first() { return *group->children()[1]; }
};
}  // namespace

TEST_F(ParticlesTest, AreBornAtTheirRateAndOutliveTheirEmitter) {
    begin(400, 70ms, 100ms, {.removeWhenDone = true});
    for (int i = 0; i < 10; ++i) step(10ms);
    EXPECT_EQ(particles->alive(), 0u);
    for (int i = 0; i < 10; ++i) step(10ms);
    EXPECT_EQ(particles->alive(), 28u);
    EXPECT_FALSE(particles->hasEmitter("e"));
    EXPECT_EQ(group->size(), 28u);
    step(1s);
    EXPECT_EQ(particles->alive(), 0u);
    EXPECT_EQ(group->size(), 0u);
}

TEST_F(ParticlesTest, ALoopRepeatsItsDelayToo) {
    spark.lifeTime = 100s;
    begin(10, 500ms, 500ms, {.loop = true});
    for (int i = 0; i < 30; ++i) step(100ms);
    EXPECT_EQ(particles->alive(), 15u);
    particles->stop("e");
    for (int i = 0; i < 30; ++i) step(100ms);
    EXPECT_EQ(particles->alive(), 15u);
    particles->clear("e");
    EXPECT_EQ(particles->alive(), 0u);
    EXPECT_TRUE(particles->hasEmitter("e"));
}

TEST_F(ParticlesTest, FlyFallFadeAndTurn) {
    spark.speed = {450};
    spark.weight = 1;
    spark.alpha = {0};
    spark.fadeIn = 2, spark.fadeOut = -2, spark.fadeOutDelay = 500ms;
    spark.rotation = {340};
    spark.turn = -380;
    spark.lifeTime = 5s;
    begin(1, 1s);
    step(1s);
    auto emitter = particles->emitter("e");
    emitter->x = 50;  // moves the place of birth only
    for (int i = 0; i < 25; ++i) step(10ms);
    EXPECT_EQ(first().x, 0);
    EXPECT_NEAR(first().y, -450 * 0.25 + 980 * 0.25 * 0.25 / 2, 2);
    EXPECT_NEAR(first().alpha, 0.5, 0.01);
    EXPECT_NEAR(first().rotation, 340 - 95, 0.01);
    for (int i = 0; i < 80; ++i) step(10ms);
    EXPECT_EQ(particles->alive(), 0u);  // faded away long before its time
}

TEST_F(ParticlesTest, DieOutsideTheScreenOrBounceAtItsEdge) {
    spark.speed = {500};
    spark.lifeTime = 10s;
    begin(1, 1s);
    step(1s);
    step(500ms);
    EXPECT_EQ(particles->alive(), 0u);
    spark.bounce = true, spark.bounciness = 0.5;
    begin(1, 1s);
    step(1s);
    step(500ms);
    EXPECT_EQ(first().y, -160);
    step(100ms);
    EXPECT_EQ(first().y, -135);
}

TEST_F(ParticlesTest, StartOnTheirShapeAndFlyOutwards) {
    spark.shape = ParticleType::circle;
    spark.radius = 20, spark.step = 90;
    spark.speed = {100};
    spark.outward = true;
    begin(4, 1s);
    step(1s);
    step(100ms);
    Point expected[] = {{0, -30}, {30, 0}, {0, 30}, {-30, 0}};
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_NEAR(group->children()[i + 1]->x, expected[i].x, 1e-9);
        EXPECT_NEAR(group->children()[i + 1]->y, expected[i].y, 1e-9);
    }
    group->removeSelf();
    step(33ms);
    EXPECT_EQ(particles->alive(), 0u);
    EXPECT_FALSE(particles->hasEmitter("e"));
    particles->start("e");
    particles->attach("none", "t", 1, 1s);
}
