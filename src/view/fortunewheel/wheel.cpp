#include "src/view/fortunewheel/wheel.h"

#include "src/manager/soundManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/pulse.h"

WheelFace::WheelFace(const Options& o) {
    insert(assetManager->getImageRect("puzzle_wheel/pw_wheel"));
    fields_ = shuffleTable(o.layout.items());
    for (size_t i = 0; i < fields_.size(); ++i) addField(fields_[i], field * double(i) + field / 2);
}

// A field without rotation lies to the left of the hub.
void WheelFace::addField(const Value& content, double rotation) {
    constexpr double coin = 117.5;
    auto spoke = add<Group>({.rotation = rotation});
    if (content["type"] == "prize") {
        assetManager->getImageRectAdd(
            spoke, "puzzle_wheel/pw_jackpot_slice", {.anchorX = 1, .anchorY = 0, .rotation = field / 2});
        spoke->add<Text>({.x = -95},
            {.text = _S("fortunewheel.prize"), .font = boldFont, .size = 12, .fit = 66, .fill = black.withAlpha(0.7)});
        return;
    }
    assetManager->getImageRectAdd(
        spoke, "topbar4/magic_bonus_coin", {.x = -coin, .rotation = 90, .xScale = 0.4, .yScale = 0.4});
    spoke->add<Text>({.x = 12 - coin, .anchorX = 0},
        {.text = formatNumber(content["amount"]), .font = boldFont, .size = 12, .fit = 50, .outline = 2});
}

int WheelFace::placeOf(const Value& fieldId) const {
    for (size_t i = 0; i < fields_.size(); ++i)
        if (fields_[i]["fieldId"].number() == fieldId.number()) return int(i) + 1;
    return 0;
}

FortuneWheel::FortuneWheel(const Options& o) : onSpin_(o.onSpin) {
    auto place = [this](const char* picture, const Place& where = {}) {
        auto image = insert(assetManager->getImageRect(std::string("puzzle_wheel/") + picture));
        static_cast<Place&>(*image) = where;
        return image;
    };
    place("pw_wheel_bg", {.y = -65.5});
    addLamps(o);
    face_ = add<WheelFace>({.rotation = WheelFace::home}, {.layout = o.layout});
    place("pw_wheel_shine");
    stopper_ = place("pw_wheel_stopper", {.y = -166.25, .anchorY = 0.25});
    button_ = add<SpinButton>({}, {.onTap = [this] { spin(); }});
    after(1200ms, [this] { idle(); });
}

// It turns slowly, and a light runs along the lamps.
void FortuneWheel::idle() {
    if (button_->isBlocked) return;
    turning_ = to(face_, {.rotation = face_->rotation + 360}, {.time = 45s, .times = 0});
    pulse(button_, {.xScale = 0.9, .yScale = 0.9}, {.xScale = 1, .yScale = 1}, {2500ms, 2500ms, linear});
    auto run = [this] {
        for (size_t i = 0; i < lamps_.size(); ++i)
            after(Millis(200 * long(i)), [lamp = lamps_[i]] { flare(lamp, 1, {.time = 900ms}); });
    };
    run();
    every(4700ms, run);
}

// One is lit for every 40 levels, and one for a start.
void FortuneWheel::addLamps(const Options& o) {
    constexpr Place lamps[] = {{.x = -128, .y = 0, .rotation = -51}, {.x = -92, .y = -32, .rotation = -36},
        {.x = -48, .y = -53, .rotation = -18}, {.x = 48, .y = -53, .rotation = 18}, {.x = 92, .y = -32, .rotation = 36},
        {.x = 128, .y = 0, .rotation = 51}};
    auto arc = add<Group>({.y = -105.5});
    for (int i = 0; i < 6; ++i) {
        bool isLit = i == 0 || (o.level + 1) / 40 >= i + 1;
        if (!isLit && !o.hasDarkLamps) continue;
        lamps_.push_back(assetManager->getImageRectAdd(arc, "puzzle_wheel/pw_levelbar_filler", lamps[i]));
        if (!isLit) lamps_.back()->alpha = 0.4;
    }
}

void FortuneWheel::spin() {
    if (button_->isBlocked) return;  // tapped twice
    button_->rest();
    cancel(turning_);
    motions->cancel(Ref<Object>(button_));
    to(button_, {.xScale = 1, .yScale = 1}, {.time = 200ms});
    onSpin_();
}

bool FortuneWheel::land(const Value& fieldId, Callback<> done) {
    int place = face_->placeOf(fieldId);
    if (!place) return false;
    lastTick_ = face_->rotation;
    ticker_ = eachFrame([this](double frames) { tick(frames); });
    double turns = face_->rotation > WheelFace::home + 90 ? 4 : 3;
    to(face_, {.rotation = WheelFace::home + turns * 360 - WheelFace::field * (place - 1)},
        {.time = 6500ms, .easing = outExpo});
    soundManager->playMusic("wheel_spannung");
    onEnd([] { soundManager->stopSound("wheel_spannung"); });
    after(8200ms, [this, done] {
        cancel(ticker_);
        done();
    });
    return true;
}

// The stopper is knocked aside and falls back.
void FortuneWheel::tick(double frames) {
    if (face_->rotation > lastTick_ + 27) {
        stopper_->rotation = -30;
        lastTick_ = face_->rotation;
    }
    stopper_->rotation = std::min(0.0, stopper_->rotation + 2 * frames);
}
