#include "src/view/ui/confettiCannon.h"

#include <cmath>
#include <numbers>

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/utils/effects.h"

namespace {
const Color colors[] = {hex2rgb("fca32d"), hex2rgb("ffcd8b"), hex2rgb("ff0080"), hex2rgb("00a06d")};

template <class List>
auto& anyOf(const List& list) {
    return list[size_t(randomly->whole(0, int(std::size(list)) - 1))];
}
}  // namespace

ConfettiCannon::ConfettiCannon(const Options& o) : pictures_(o.particles) {}

void ConfettiCannon::fire(int count, double angle, double distance) {
    for (int i = 0; i < count && !gone(); ++i) launch(angle, distance * (1 + 0.07 * i));  // each flies further
    if (frames_ || flying_.empty()) return;
    frames_ = eachFrame([this](double frames) {
        std::erase_if(flying_, [](auto& paper) { return !paper.picture; });
        for (auto& paper : flying_) flutter(paper, frames);
        if (flying_.empty()) cancel(frames_);
    });
}

void ConfettiCannon::launch(double direction, double distance) {
    double drift = randomly->whole(-30, 35);
    auto paper = insert(assetManager->getImageRect(anyOf(pictures_)));
    paper->tint = anyOf(colors);
    paper->anchorX = randomly->whole(0, 1);
    paper->anchorY = randomly->whole(0, 1);
    flying_.push_back({.picture = paper,
        .sway = double(randomly->whole(2, 12)),
        .drift = drift,
        .angle = drift,
        .tilt = 0,
        .tiltStep = randomly->whole(5, 7) / 100.0 + 0.0005 * drift,
        .turn = double(randomly->whole(0, 360)),
        .turnSpeed = double(randomly->whole(20, 50))});

    double far = randomly->whole(0, 100) < 20 ? 1 + randomly->whole(2, 5) / 10.0 : 1;
    double flight = distance * far, angle = (direction + drift) * std::numbers::pi / 180;
    double x = flight * std::cos(angle), y = flight * std::sin(angle);
    Millis grow(randomly->whole(200, 400)), way = grow + Millis(int(flight));
    auto rest = [&](int time) { return Millis(std::max(0, time - int(flight))); };
    paper->yScale = 0.1;
    to(paper, {.yScale = 1}, {.time = grow});
    to(paper, {.x = x, .y = y}, {.time = way, .easing = outQuad});
    to(paper, {.y = y + 500 * far}, {.time = rest(randomly->whole(2700, 3500)), .delay = grow, .easing = inQuad});
    to(paper, {.width = 0, .height = 0},
        {.time = 1s, .delay = rest(2000), .onComplete = [paper] { paper->removeSelf(); }});
}

void ConfettiCannon::flutter(Paper& paper, double frames) const {
    paper.angle -= paper.drift * 0.01 * frames;
    paper.tilt += paper.tiltStep * frames;
    paper.picture->rotation = paper.turnSpeed * std::cos(1.2 * paper.tilt) + paper.turn;
    paper.picture->xScale = std::cos(paper.tilt) + 0.3;  // below 0 it shows its back
    paper.picture->y += 2 * std::sin(paper.angle + paper.sway / 2);
    paper.picture->x += std::cos(paper.angle) / 2;
}
