#include "src/view/scrapbook/spring.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"

namespace {
double halfWidth() { return layoutManager->getWidth() / 2; }
double halfHeight() { return layoutManager->getActualSize().height / 2; }
Millis randomTime(int from, int to) { return Millis(randomly->whole(from, to)); }
}  // namespace

ParachuteEggs::ParachuteEggs(const Options& o) : right_(o.right) {
    for (int i = 0; i < 10; ++i) fall(insert(assetManager->getImageRect("easter2017teaser/parachute_egg")), 0);
}

// The smaller ones are further away and stay higher.
void ParachuteEggs::fall(const Ref<Image>& egg, int earliest) {
    double size = randomly->whole(2, 5) * 0.2, x = randomly->between(-halfWidth(), right_);
    Millis delay = randomTime(earliest, 5000), time = randomTime(9000, 16000);
    static_cast<Place&>(*egg) = {.x = x, .y = -halfHeight() - 60, .xScale = size, .yScale = size};
    to(egg, {.y = 120 * size * size}, {.time = time, .delay = delay});
    to(egg, {.x = x + 100},
        {.time = 2s, .delay = delay, .easing = inOutCubic, .onComplete = [=, this] { swing(egg, x, false); }});
    to(egg, {.alpha = 0}, {.time = 400ms, .delay = delay + time * 4 / 5, .onComplete = [=, this] {
                               motions->cancel(egg);
                               fall(egg, 1000);
                           }});
}

void ParachuteEggs::swing(const Ref<Image>& egg, double x, bool right) {
    to(egg, {.x = right ? x + 100 : x, .rotation = right ? -30 : 30},
        {.time = 2s, .easing = inOutCubic, .onComplete = [=, this] { swing(egg, x, !right); }});
}

SpringClouds::SpringClouds(const Options&) {
    for (double quarter : {-2.0, -0.5, 0.5, 1.5}) {
        auto cloud = insert(assetManager->getImageRect("easter2017teaser/cloud"));
        cloud->x = quarter * halfWidth() / 2;
        drift(cloud);
    }
}

void SpringClouds::drift(const Ref<Image>& cloud) {
    double size = randomly->whole(5, 10) / 10.0, side = randomly->whole(0, 10) > 5 ? -1 : 1;
    double end = halfWidth() + cloud->width() / 2, way = end - cloud->x;
    cloud->xScale = side * size, cloud->yScale = size;
    cloud->rotation = 15 * side;
    cloud->y = randomly->whole(40, 60) - halfHeight();
    to(cloud, {.x = end},
        {.time = std::max(1000ms, Millis(int(way * 100)) + randomTime(-9000, 9000)), .onComplete = [=, this] {
             cloud->x = -end;
             drift(cloud);
         }});
}

Streamers::Streamers(const Options& o) {
    for (int kind : {1, 2, 1, 2, 1}) {
        auto picture = insert(assetManager->getImageRect(o.art + "/airsnake" + std::to_string(kind)));
        picture->anchorY = 0;
        pictures_.push_back(picture);
    }
    drop();
}

void Streamers::drop() {
    double right = halfWidth(), top = -halfHeight();
    struct {
        double x, from, to, shortest, length, side;
        Millis time, delay;
    } const ways[] = {{0, -100, -40, 0.5, 0.5, 1, 3000ms, 0ms}, {right - 40, -10, 0, 0.2, 0.5, 1, 2000ms, 0ms},
        {right - 15, -20, 0, 0.1, 0.6, 1, 1000ms, 0ms}, {right - 105, -40, -40, 0.1, 1, -1, 1500ms, 100ms},
        {85 - right, -20, 0, 0.1, 1, -1, 1500ms, 0ms}};
    for (size_t i = 0; i < pictures_.size(); ++i) {
        auto& way = ways[i];
        motions->cancel(pictures_[i]);
        pictures_[i]->x = way.x, pictures_[i]->y = top + way.from;
        pictures_[i]->xScale = way.side, pictures_[i]->yScale = way.shortest;
        to(pictures_[i], {.y = top + way.to, .yScale = way.length},
            {.time = way.time, .delay = way.delay, .easing = outBack});
    }
}

Peeking::Peeking(const Options& o) : display_(insert(o.display)) { peek(); }

void Peeking::peek() {
    to(display_, {.x = 20, .y = -30},
        {.time = 1200ms, .delay = randomTime(0, 5000), .easing = outBounce, .onComplete = [this] {
             to(display_, {.x = 0, .y = 0},
                 {.time = 400ms, .delay = randomTime(2000, 6000), .easing = outCubic, .onComplete = [this] {
                      peek();
                  }});
         }});
}
