#include "src/view/multiwheel/wheel.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/soundManager.h"

namespace {
constexpr double step = 30, home = step / 2;  // degrees; turned by `home` the first field points up

double rotationFor(size_t field) { return home - step * double(field); }
}  // namespace

MultiWheel::MultiWheel(const Options&) {
    face_ = add<Group>({.rotation = home});
    for (double half : {0, 180})
        assetManager->getImageRectAdd(face_, "multiwheel/wheel", {.anchorY = 1, .rotation = half});
    auto& kinds = multiWheelManager->getMultiWheelValues();
    auto& multipliers = multiWheelManager->getMultiplierValues();
    std::vector<Ref<MultiWheelBorderLight>> lights;
    for (size_t i = 0; i < kinds.size(); ++i)
        lights.push_back(face_->add<MultiWheelBorderLight>({.rotation = step * double(i)}));
    for (size_t i = 0; i < multipliers.size(); ++i)
        fields_.push_back(face_->add<MultiWheelField>({.rotation = -rotationFor(i)},
            {.kind = kinds[i],
                .multiplier = multipliers[i],
                .left = lights[(i + kinds.size() - 1) % kinds.size()],
                .right = lights[i]}));
    glow_ = insert(assetManager->getImageRect("multiwheel/rim_glow"));
}

// ---------------------------------------------------------------- by itself

void MultiWheel::turnIn() {
    Motion how{.time = 800ms, .delay = 150ms, .easing = inQuad};
    to(face_, {.rotation = 40}, how);
    how.onComplete = [this] {
        turn();
        chase();
    };
    to(glow_, {.rotation = -60}, how);
}

void MultiWheel::turn(Easing easing, Millis pause) {
    turnBy(365, {.time = 11s, .delay = pause, .easing = easing, .onComplete = [this] {
                     turnBy(120.45, {.time = 5500ms, .easing = outQuad, .onComplete = [this] { turn(inQuad, 6s); }});
                 }});
}

void MultiWheel::turnBy(double angle, const Motion& how) {
    to(glow_, {.rotation = glow_->rotation - angle}, {.time = how.time, .delay = how.delay, .easing = how.easing});
    to(face_, {.rotation = face_->rotation + angle}, how);
}

void MultiWheel::darken() {
    for (auto& field : fields_) field->highlight(false);
}

void MultiWheel::chase() {
    darken();
    chase_ = every(150ms, [this] {
        fields_[lit_]->highlight(false);
        lit_ = (lit_ + 1) % fields_.size();
        fields_[lit_]->highlight(true);
    });
}

void MultiWheel::stop() {
    cancel(chase_);
    motions->cancel(face_);
    motions->cancel(glow_);
    darken();
}

// ---------------------------------------------------------------- the spin

void MultiWheel::spin(size_t field, Callback<> done) {
    stop();
    double goal = 6 * 360 + rotationFor(field);
    face_->rotation = std::fmod(face_->rotation, 360);
    glow_->rotation = std::fmod(glow_->rotation, 360);
    soundManager->playWhile(*this, "multiwheel_spin");
    chase_ = every(25ms, [this] { lightTop(); });
    to(glow_, {.rotation = -goal}, {.time = 10s, .easing = outSine});
    to(face_, {.rotation = goal}, {.time = 10s, .easing = outCirc, .onComplete = done});
}

void MultiWheel::lightTop() {
    int count = int(fields_.size()), turned = int(std::lround((home - face_->rotation) / step)) % count;
    auto top = size_t((turned + count) % count);
    if (top == lit_) return;
    fields_[lit_]->highlight(false);
    fields_[lit_ = top]->highlight(true, true);
}

void MultiWheel::land(size_t field) {
    stop();
    soundManager->stopSound("multiwheel_spin");
    soundManager->playSFX("big_win2");
    face_->rotation = rotationFor(field);
    fields_[field]->partyHighlight();
}
