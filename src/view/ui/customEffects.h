#pragma once
#include <map>

#include "platform/particles.h"

// A tinted picture that drifts over the screen for ever, growing, fading and coming back elsewhere.
class CustomEffects : public Widget {
public:
    using Widget::Widget;
    void animCharacter(const Ref<Object>& picture, const std::string& key = "");  // which names it for the next two
    void fadeOut(const Ref<Object>& picture);
    void stopEffect(const std::string& key);
    void startEffect(const std::string& key);

private:
    std::map<std::string, Ref<Object>> pictures_;
};

// Sparkles that rise and fade all over the screen.
class SparkleField : public Widget {
public:
    struct Options {
        std::string small = "common/sparkle-01", large = "common/sparkle-02";  // pictures
    };
    SparkleField() = default;
    explicit SparkleField(const Options& o);
    void startAll();
    void stopAll();

private:
    std::string name(const std::string& part) const { return "sparkleField" + id_ + part; }
    std::string id_;
};
