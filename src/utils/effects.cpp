#include "src/utils/effects.h"

#include <charconv>

#include "platform/device.h"
#include "platform/imageSize.h"
#include "platform/motion.h"
#include "platform/screen.h"
#include "platform/stage.h"
#include "platform/unicode.h"

Color hex2rgb(std::string_view hex) {
    if (hex.starts_with('#')) hex.remove_prefix(1);
    unsigned rgb = 0;
    std::from_chars(hex.data(), hex.data() + hex.size(), rgb, 16);
    return {(rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, 1};
}

bool isTablet() {
    auto [shorter, longer] = std::minmax({stage->area.pixelWidth, stage->area.pixelHeight});
    return longer / shorter < 1.5;
}

bool isiPhone4() {
    auto& info = device->info;
    return info.model.starts_with("iP") && std::max(info.pixelWidth, info.pixelHeight) <= 960;
}

// ---- short motions

void pulsate(const Ref<Object>& object, Millis time, Millis delay) {
    auto begin = [object, time] {
        object->alpha = 0.8;
        motions->to(object, {.alpha = 0}, {.time = time});
    };
    delay > 0ms ? void(loop->after(delay, begin)) : begin();
}

void plopIn(const Ref<Object>& object, Millis time) {
    object->xScale = object->yScale = 0.7;
    motions->to(object, {.xScale = 1, .yScale = 1}, {.time = time, .easing = outElastic});
}

void shakeObject(const Ref<Object>& object) {
    auto go = [&, x = object->x, y = object->y](double right, double down, Millis time, Millis delay) {
        motions->to(object, {.x = x + right, .y = y + down}, {.time = time, .delay = delay});
    };
    go(3, 3, 100ms, 0ms);
    for (auto round : {120ms, 240ms, 360ms}) {
        go(2, 2, 40ms, round);
        go(-2, 2, 40ms, round + 40ms);
        go(0, 0, 40ms, round + 80ms);
    }
}

void blinkDisplayObject(const Ref<Object>& object, Millis time, int times) {
    auto life = std::make_shared<Life>();
    auto turn = [=, left = 2 * times]() mutable {
        if (!object) return void(life->over = true);
        bool isLast = --left == 0;  // a tap may have changed it half-way
        motions->to(object, {.alpha = isLast || object->alpha < 1 ? 1 : 0.5}, {.time = time});
    };
    loop->after(time + 100ms, turn, life, time + 100ms, 2 * times);
}

// ---- texts over a layer of their own shape

namespace {
constexpr Point roundAbout[] = {{1, -1}, {-1, 1}, {-1, -1}, {1, 1}, {0, 1}, {0, -1}, {1, 0}, {-1, 0}};

Ref<Group> outlineOf(Text::Options text, const Fill& fill) {
    text.fill = fill;
    Ref<Group> outline = std::make_shared<Group>();
    for (auto [x, y] : roundAbout) outline->add<Text>({.x = x, .y = y}, text);
    return outline;
}

Ref<LayeredText> layered(const Text::Options& text, const Ref<Object>& below, double alpha) {
    Ref<LayeredText> group = std::make_shared<LayeredText>();
    if (below) {
        group->textureBg = group->insert(below);
        below->alpha = alpha;
    }
    group->textureFg = group->add<Text>({}, text);
    return group;
}
}  // namespace

Ref<LayeredText> createBorderText(const Text::Options& text, const std::optional<Fill>& border, double alpha) {
    return layered(text, border ? outlineOf(text, *border) : Ref<Group>(), alpha);
}

// The light is drawn once: blurring it again for every frame would cost more than all texts of a screen.
Ref<LayeredText> createGlowText(const Text::Options& text, const std::optional<Fill>& glow, double alpha, double blur) {
    if (!glow) return layered(text, {}, 1);
    auto outline = outlineOf(text, *glow);
    outline->filter = {.kind = Filter::blur, .amount = blur};
    double width = outline->width() + 4 * blur, height = outline->height() + 4 * blur;
    auto painted = screen ? screen->paint(outline, width, height) : nullptr;
    outline->removeSelf();
    Ref<Image> light = std::make_shared<Image>(Image::Options{.width = width, .height = height, .picture = painted});
    return layered(text, light, alpha);
}

Ref<Group> createShadowText(const Text::Options& text, const Fill& shadow, double anchorX) {
    auto group = outlineOf(text, shadow);
    group->add<Text>({}, text);
    for (auto& layer : group->children()) layer->anchorX = anchorX;
    return group;
}

Ref<LetterRow> buildLetterText(const Text::Options& text, const Fill& border, double spacing) {
    Ref<LetterRow> row = std::make_shared<LetterRow>();
    double end = 0;
    auto letter = text;
    for (auto& character : utf8Chars(text.text)) {
        letter.text = character;
        auto next = row->insert(createBorderText(letter, border, 1));
        double half = next->width() / 2;
        next->x = end + half + (row->letters.empty() ? 0 : spacing);
        end = next->x + half;
        row->letters.push_back(next);
    }
    return row;
}

// ---- shapes

Ref<Group> createEllipse(double radius, double xScale, double yScale, Color color, double blur) {
    Ref<Group> ellipse = std::make_shared<Group>();
    ellipse->add<Shape>({.xScale = xScale, .yScale = yScale},
        {.width = 2 * radius, .height = 2 * radius, .radius = radius, .fill = color});
    if (blur) ellipse->filter = {.kind = Filter::blur, .amount = blur};
    return ellipse;
}

std::shared_ptr<Picture> makeMask(const Ref<Object>& shape) {
    double width = stage->area.actualWidth(), height = stage->area.actualHeight();
    Ref<Group> all = std::make_shared<Group>();
    all->add<Shape>({}, {.width = width, .height = height, .fill = black});
    shape->x = shape->y = 0;
    all->insert(shape);
    auto mask = screen ? screen->paint(all, width, height) : nullptr;
    all->removeSelf();
    return mask;
}

// ---- pictures of pictures

Ref<Image> cutImage(const Ref<Image>& picture, double width, double from) {
    double pixels = imageSize(picture->file).width / picture->width();
    Ref<Image> piece = std::make_shared<Image>(Image::Options{.file = picture->file,
        .width = width,
        .height = picture->height(),
        .part = {from * pixels, 0, width * pixels, picture->height() * pixels}});
    piece->name = picture->name;
    piece->anchorX = 0;
    return piece;
}

Ref<Group> stretchAsset(const Ref<Image>& picture, double left, double slice, double right, double middle) {
    Ref<Group> all = std::make_shared<Group>();
    double end = 0;
    auto add = [&](double from, double width) {
        all->insert(cutImage(picture, width, from))->x = end;
        end += width;
    };
    add(0, left);
    for (double rest = middle; rest > 0; rest -= slice) add(left, std::min(slice, rest));
    add(picture->width() - right, right);
    return all;
}

Ref<Copies> copyDisplayObject(const Ref<Object>& object) {
    double width = object->width(), height = object->height();
    object->x = object->y = 0;
    auto painted = screen ? screen->paint(object, width, height) : nullptr;
    Ref<Copies> copies = std::make_shared<Copies>();
    Image::Options look{.width = width, .height = height, .picture = painted};
    copies->copyOne = copies->add<Image>({}, look);
    copies->copyTwo = copies->add<Image>({}, look);
    return copies;
}

Ref<Copies> makeMaskEffect(const Ref<Object>& object, Callback<Copies&, Ref<Image>> made) {
    auto copies = copyDisplayObject(object);
    double width = object->width() / 10, height = object->height() / 10;
    Ref<Shape> window = std::make_shared<Shape>(Shape::Options{.width = width, .height = height, .fill = white});
    auto painted = screen ? screen->paint(window, width, height) : nullptr;
    made(*copies, copies->copyTwo->setMask({}, painted));
    return copies;
}
