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
    // Steps of 1/30 s, the last one shorter. What is done beside the loop takes none of its time.
    void wait(Millis time) {
        for (Millis end = loop->now() + time; loop->now() < end;) {
            loop->awaitWorkers();
            loop->step(std::min(end - loop->now(), 33ms));
        }
    }
    Ref<Shape> box(double x, double y, double size = 20) {
        return stage->root()->add<Shape>({.x = x, .y = y}, {.width = size, .height = size});
    }
    void tap(double x, double y) {
        stage->touch(Touch::began, {x, y});
        stage->touch(Touch::ended, {x, y});
    }

    static Ref<Text> find(const Group& group, const std::string& text) {
        for (auto& child : group.children()) {
            if (auto found = std::dynamic_pointer_cast<Text>(child); found && found->text == text) return found;
            auto* inner = dynamic_cast<Group*>(child.get());
            if (inner && inner->visible)
                if (auto found = find(*inner, text)) return found;
        }
        return {};
    }
    // On the device's own sheets or on the stage.
    Ref<Text> find(const std::string& text) {
        auto found = find(*stage->native(), text);
        return found ? found : find(*stage->root(), text);
    }
    bool shows(const std::string& text) { return bool(find(text)); }
    void press(const std::string& label) {
        auto text = find(label);
        ASSERT_TRUE(text) << label;
        Point at = text->contentBox().centre();
        tap(at.x, at.y);
    }
};
