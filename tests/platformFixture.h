#pragma once
#include <gtest/gtest.h>

#include "platform/motion.h"
#include "platform/stage.h"

// A phone without a screen, on a clock that the test moves.
struct Platform : testing::Test {
    Platform() {
        loop.bind(std::make_unique<Loop>());
        motions.bind(std::make_unique<Motions>());
        stage.bind(std::make_unique<Stage>(ScreenArea{}));
    }
    ~Platform() override {
        stage.release();
        motions.release();
        loop.release();
    }
    // Steps of 1/30 s, the last one shorter.
    void wait(Millis time) {
        for (Millis end = loop->now() + time; loop->now() < end;) loop->step(std::min(end - loop->now(), 33ms));
    }
    Ref<Shape> box(double x, double y, double size = 20) {
        return stage->root()->add<Shape>({.x = x, .y = y}, {.width = size, .height = size});
    }
    void tap(double x, double y) {
        stage->touch(Touch::began, {x, y});
        stage->touch(Touch::ended, {x, y});
    }
};
