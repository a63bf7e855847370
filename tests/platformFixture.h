#pragma once
#include <gtest/gtest.h>

#include "platform/motion.h"
#include "tests/phone.h"

// A test with a phone of its own.
struct Platform : testing::Test {
    const TemporaryFolder temporary;
    const std::string& folder = temporary.path;
    std::optional<TestPhone> phone;  // none while it is switched off
    explicit Platform(const PhoneOptions& options = {}) : phone(std::in_place, folder, options) {}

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
