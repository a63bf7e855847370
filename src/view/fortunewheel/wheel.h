#pragma once
#include <vector>

#include "platform/display.h"
#include "platform/value.h"
#include "src/view/ui/spinButton.h"

// The wheel's twenty fields, in an order that only chance knows. Its origin is the hub.
class WheelFace : public Group {
public:
    struct Options {
        Value layout = {};  // [{fieldId, type, amount}]
    };
    WheelFace() = default;
    explicit WheelFace(const Options& o);
    int placeOf(const Value& fieldId) const;        // from 1; 0: there is no such field
    static constexpr double home = 81, field = 18;  // degrees; turned by `home` the first field points up

private:
    void addField(const Value& field, double rotation);
    std::vector<Value> fields_;
};

// The fortune wheel in its frame, with the button that spins it. Its origin is the hub.
class FortuneWheel : public Widget {
public:
    struct Options {
        Value layout = {};
        double level = 0;           // lights the lamps
        bool hasDarkLamps = false;  // shows the others too
        Callback<> onSpin = {};
    };
    FortuneWheel() = default;
    explicit FortuneWheel(const Options& o);
    bool land(const Value& fieldId, Callback<> done);  // false: there is no such field

private:
    void addLamps(const Options& o);
    void idle();
    void spin();
    void tick(double frames);

    Callback<> onSpin_;
    Ref<WheelFace> face_;
    Ref<Image> stopper_;
    std::vector<Ref<Image>> lamps_;
    Ref<SpinButton> button_;
    double lastTick_ = 0;
    long turning_ = 0, ticker_ = 0;
};
