#pragma once
#include "platform/display.h"

// The bright line between two fields.
class MultiWheelBorderLight : public Widget {
public:
    struct Options {};
    explicit MultiWheelBorderLight(const Options& = {});
    void highlight(bool on, bool fast);

private:
    bool isLit_ = true;
};

// A field of the wheel: how many times it pays, and lamps that light up with the lines beside it. Its origin is the
// hub, and it points up.
class MultiWheelField : public Widget {
public:
    struct Options {
        std::string kind = "small";
        double multiplier = 0;
        Ref<MultiWheelBorderLight> left = {}, right = {};
    };
    MultiWheelField() = default;
    explicit MultiWheelField(const Options& o);
    void highlight(bool on, bool withSound = false);
    void partyHighlight();  // it has won

private:
    void light(bool on, bool fast);

    Ref<MultiWheelBorderLight> left_, right_;
    Ref<Image> far_, near_, rim_, innerRim_;
    Ref<Group> bright_;
    std::string sound_;
    bool isLit_ = true;
    long party_ = 0;
};
