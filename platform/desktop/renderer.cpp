#include "platform/desktop/renderer.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include "platform/desktop/shapes.h"
#include "platform/imageSize.h"
#include "platform/stage.h"

namespace {
constexpr double largestLetter = 320;  // pixels; larger ones are stretched
constexpr double spill = 6;            // units by which outlines and edges reach beyond an object's box
constexpr int blurReach = 12;          // pixels; a wider blur is drawn smaller

struct Painted : Picture {
    std::shared_ptr<Texture> texture;
    double unitWidth, unitHeight, density;
    Painted(std::shared_ptr<Texture> texture, double width, double height, double density)
        : texture(std::move(texture)), unitWidth(width), unitHeight(height), density(density) {}
    double width() const override { return unitWidth; }
    double height() const override { return unitHeight; }
};

Transform scaled(double x, double y) { return {x, 0, 0, y, 0, 0}; }
Transform moved(double x, double y) { return {1, 0, 0, 1, x, y}; }

// From pixels to shares of a box.
Transform sharesOf(const Transform& toPixels, const Box& box) {
    return (toPixels * moved(box.x, box.y) * scaled(box.width, box.height)).inverse();
}

// Corners in the order of Batch::quad.
void corners(const Transform& t, const Box& box, Point* points) {
    points[0] = t(Point{box.x, box.y}), points[1] = t(Point{box.right(), box.y});
    points[2] = t(Point{box.right(), box.bottom()}), points[3] = t(Point{box.x, box.bottom()});
}

// Whether each pixel of the texture falls on one of the surface.
bool liesOnPixels(const Point* p, const Texture& texture) {
    auto isNear = [](double a, double b) { return std::abs(a - b) < 0.01; };
    return isNear(p[0].x, std::round(p[0].x)) && isNear(p[0].y, std::round(p[0].y)) &&
           isNear(p[2].x - p[0].x, texture.width) && isNear(p[2].y - p[0].y, texture.height) && isNear(p[0].y, p[1].y);
}

// Whether a group shows nothing that could lie over something else of it.
bool showsOnePicture(const Group& group) {
    const Object* shown = nullptr;
    for (auto& child : group.children()) {
        if (!child->visible || child->alpha <= 0) continue;
        if (shown) return false;
        shown = &*child;
    }
    if (!shown) return true;
    if (shown->mask() || shown->filter.kind != Filter::none || dynamic_cast<const Clip*>(shown)) return false;
    auto* inner = dynamic_cast<const Group*>(shown);
    return inner ? showsOnePicture(*inner) : bool(dynamic_cast<const Image*>(shown));
}

PixelBox around(const Point* p) {
    auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    auto [top, bottom] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return PixelBox::round({left, top, right - left, bottom - top});
}
}  // namespace

Renderer::Renderer(FontBook& fonts) : fonts_(fonts), batch_(textures_) {}

bool Renderer::draw() {
    countFrame();
    auto& area = stage->area;
    PixelBox window{0, 0, int(area.pixelWidth), int(area.pixelHeight)};
    density_ = area.scale();
    Transform toPixels = scaled(density_, density_) * moved(-area.left(), -area.top());
    auto changed = changes_.find(toPixels, window);
    for (auto& file : changes_.newFiles()) textures_.readAhead(file);  // a new screen brings many: all at once
    if (changed.empty()) {
        batch_.getReady(window);  // while nothing moves that could stall
        return false;
    }
    batch_.setSurface({0, window, changed, true});
    drawStage(toPixels);
    return true;
}

void Renderer::forget(const std::string& file) {
    textures_.forget(file);
    changes_.forget();
}

void Renderer::drawStage(const Transform& toPixels) {
    batch_.clear(black);
    walk(toPixels);
    batch_.flush();
}

std::shared_ptr<Picture> Renderer::paint(const Ref<Object>& object, double width, double height) {
    density_ = stage->area.scale();
    int columns = int(std::ceil(width * density_)), rows = int(std::ceil(height * density_));
    if (!object || columns <= 0 || rows <= 0) return {};
    auto texture = textures_.addAlone(columns, rows);
    batch_.setSurface({texture->page->framebuffer(), {0, 0, columns, rows}});
    batch_.clear(black.withAlpha(0));
    Point middle = object->transform()(object->box()).centre();
    here_ = {scaled(density_, density_) * moved(width / 2 - middle.x, height / 2 - middle.y), 1};
    reachedTop_ = true;
    show(*object);
    batch_.flush();
    return std::make_shared<Painted>(texture, width, height, density_);
}

std::vector<uint32_t> Renderer::pixels(const Box& part, int width, int height) {
    std::vector<uint32_t> result(size_t(width) * size_t(height));
    auto texture = textures_.addAlone(width, height);
    batch_.setSurface({texture->page->framebuffer(), {0, 0, width, height}});
    density_ = height / part.height;
    drawStage(scaled(width / part.width, density_) * moved(-part.x, -part.y));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, result.data());
    return result;
}

bool Renderer::save(const std::string& file, const Box& part, int width, int height) {
    if (width <= 0 || height <= 0 || part.width <= 0 || part.height <= 0) return false;
    auto drawn = pixels(part, width, height);
    if (file.ends_with(".png")) {
        png_image image{.version = PNG_IMAGE_VERSION,
            .width = png_uint_32(width),
            .height = png_uint_32(height),
            .format = PNG_FORMAT_RGBA,
            .flags = PNG_IMAGE_FLAG_FAST};
        return png_image_write_to_file(&image, file.c_str(), 0, drawn.data(), 0, nullptr);
    }
    auto* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(drawn.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    bool saved = surface && !IMG_SaveJPG(surface, file.c_str(), 90);
    SDL_FreeSurface(surface);
    return saved;
}

void Renderer::freeUnused() {
    batch_.flush();
    std::erase_if(letters_, [](auto& entry) { return !entry.second.used; });
    for (auto& [key, letter] : letters_) letter.used = false;
    layers_.clear();
    textures_.freeUnused();
}

void Renderer::reach(Object& object) {
    if (object.filter.kind != Filter::none || object.mask())
        showWithEffects(object);
    else
        object.draw(*this);
}

void Renderer::showWithEffects(Object& object) {
    const Filter& filter = object.filter;
    Look look{false, Tones::of(filter), {}};
    bool isBlurred = filter.kind == Filter::blur && filter.amount > 0;
    PixelBox area = areaOf(object, spill, isBlurred ? filter.amount : 0);
    if (auto& mask = object.mask(); mask && (look.mask.texture = textureOf(*mask))) {
        Transform toPixels = here_.toPixels * mask->transform();
        if (toPixels.determinant() == 0 || !mask->width() || !mask->height()) return;
        look.mask.fromPixels = sharesOf(toPixels, mask->box());
        area = area.cut(PixelBox::round(toPixels(mask->box())));
    }
    if (area.isEmpty()) return;
    Here before = here_;
    if (isBlurred) {
        double radius = filter.amount * pixelsAUnit(), zoom = 1;
        while (radius / zoom > blurReach) zoom *= 2;
        here_ = {scaled(1 / zoom, 1 / zoom) * here_.toPixels, 1};
        PixelBox small =
            PixelBox::round({area.left / zoom, area.top / zoom, area.width() / zoom, area.height() / zoom});
        auto layer = blurred(object, small, radius / zoom);
        batch_.setLook(look);
        drawLayer(*layer, small, before.alpha, zoom);
    } else if (auto* group = dynamic_cast<Group*>(&object); group && !showsOnePicture(*group)) {
        bool asOnePicture = filter.kind != Filter::none;
        if (asOnePicture) here_.alpha = 1;
        auto layer = inLayer(area, [&] { object.draw(*this); });
        batch_.setLook(look);
        drawLayer(*layer, area, asOnePicture ? before.alpha : 1);
    } else {
        batch_.setLook(look);
        object.draw(*this);
    }
    batch_.setLook({});
}

PixelBox Renderer::areaOf(const Object& object, double margin, double blur) const {
    double scale = pixelsAUnit();
    PixelBox whole = PixelBox::round(here_.toPixels(object.box()), (margin + blur) * scale);
    return whole.cut(batch_.inSight(whole).grown(int(std::ceil(blur * scale))));  // what lies beyond shines in
}

std::shared_ptr<Texture> Renderer::inLayer(const PixelBox& area, const Callback<>& contents) {
    std::shared_ptr<Texture> layer;
    for (auto& free : layers_) {
        bool fits = free.use_count() == 1 && free->width >= area.width() && free->height >= area.height();
        if (fits && (!layer || free->area() < layer->area())) layer = free;
    }
    if (!layer) {
        auto roomy = [](int size) { return (size + 63) / 64 * 64 + 32; };  // no power of two, as all textures
        layer = textures_.addAlone(roomy(area.width()), roomy(area.height()));
        layers_.push_back(layer);
    }
    Surface outer = batch_.surface();
    PixelBox clip = batch_.clip();
    Look look = batch_.look();
    batch_.setLook({});
    batch_.setSurface({layer->page->framebuffer(), area});
    batch_.clear(black.withAlpha(0));
    contents();
    batch_.setSurface(outer);
    batch_.setClip(clip);
    batch_.setLook(look);
    return layer;
}

std::shared_ptr<Texture> Renderer::blurred(Object& object, const PixelBox& area, double radius) {
    auto sharp = inLayer(area, [&] { object.draw(*this); });
    auto pass = [&](const Texture& from, Point step) {
        return inLayer(area, [&] {
            float right = float(area.width()) / float(from.width), bottom = float(area.height()) / float(from.height);
            float x = float(area.left), y = float(area.top), x2 = float(area.right), y2 = float(area.bottom);
            Vertex points[] = {
                {x, y, 0, 0, ~0u}, {x2, y, right, 0, ~0u}, {x2, y2, right, bottom, ~0u}, {x, y2, 0, bottom, ~0u}};
            batch_.blurred(*from.page, points, step, std::max(0.3, radius / 2));
        });
    };
    auto across = pass(*sharp, {1.0 / sharp->width, 0});
    return pass(*across, {0, 1.0 / across->height});
}

void Renderer::drawLayer(const Texture& layer, const PixelBox& area, double alpha, double zoom) {
    uint32_t color = packed(white, alpha);
    auto corner = [&](int x, int y) {
        return Vertex{float(x * zoom), float(y * zoom), float(x - area.left) / float(layer.width),
            float(y - area.top) / float(layer.height), color};
    };
    Vertex points[] = {corner(area.left, area.top), corner(area.right, area.top), corner(area.right, area.bottom),
        corner(area.left, area.bottom)};
    batch_.quad(*layer.page, points);
    batch_.flush();  // before the layer is used for something else
}

// What is drawn in several goes must first become one picture when it is half transparent, or has a filter or mask.
bool Renderer::flatten(const Object& object, double margin, const Callback<>& contents) {
    if (here_.alpha == 1 && batch_.look().isPlain) return false;
    PixelBox area = areaOf(object, margin);
    if (area.isEmpty()) return true;
    double alpha = std::exchange(here_.alpha, 1);
    auto layer = inLayer(area, contents);
    drawLayer(*layer, area, alpha);
    return true;
}

// Whether what was made for this density now lies straight, one of its pixels on one of the surface.
bool Renderer::isUnscaled(double density) const {
    const Transform& t = here_.toPixels;
    double off = std::abs(t.a - density) + std::abs(t.d - density) + std::abs(t.b) + std::abs(t.c);
    return off < density * 1e-3;
}

void Renderer::draw(const Clip& clip) {
    const Transform& t = here_.toPixels;
    Box box = t(clip.box());
    auto whole = [](double x) { return int(std::lround(std::clamp(x, -1e6, 1e6))); };
    PixelBox before = batch_.clip();
    PixelBox inside = batch_.inSight({whole(box.x), whole(box.y), whole(box.right()), whole(box.bottom())});
    if (inside.isEmpty() || clip.width() <= 0 || clip.height() <= 0 || t.determinant() == 0) return;
    bool isUpright = std::min(std::abs(t.b) + std::abs(t.c), std::abs(t.a) + std::abs(t.d)) < 1e-9;
    if (isUpright) {
        batch_.setClip(inside);
        draw(static_cast<const Group&>(clip));
        batch_.setClip(before);
        return;
    }
    auto layer = inLayer(inside, [&] { draw(static_cast<const Group&>(clip)); });
    batch_.setLook({false, {}, {nullptr, sharesOf(t, clip.box())}});
    drawLayer(*layer, inside, 1);
    batch_.setLook({});
}

void Renderer::draw(const Shape& shape) {
    Point corner[4];
    double edge = shape.strokeWidth / 2 + 1;
    Box box = shape.box();
    corners(here_.toPixels, {box.x - edge, box.y - edge, box.width + 2 * edge, box.height + 2 * edge}, corner);
    if (batch_.inSight(around(corner)).isEmpty() || here_.toPixels.determinant() == 0) return;
    bool isGenerated = shape.fill.kind == Fill::Kind::radial || shape.fill.kind == Fill::Kind::rays;
    if (isGenerated && !batch_.look().isPlain) {
        flatten(shape, edge, [&] { draw(shape); });
        return;
    }
    if (isGenerated) {
        Fill fill = shape.fill;
        for (Color* color : {&fill.from, &fill.to, &fill.base}) *color = *color * shape.tint;
        batch_.generated(insideOf(shape, here_.toPixels, here_.alpha), fill);
    } else if (box.width > 0 && box.height > 0 && (shape.fill.from.a > 0 || shape.fill.to.a > 0)) {
        auto inside = insideOf(shape, here_.toPixels, here_.alpha);
        bool isLarge = box.width * box.height > 100 * 100;
        if (isLarge && batch_.look().isPlain)
            batch_.flatMesh(inside);
        else
            batch_.mesh(inside);
    }
    if (shape.strokeWidth > 0 && shape.stroke.a > 0) batch_.mesh(strokeOf(shape, here_.toPixels, here_.alpha));
}

std::shared_ptr<Texture> Renderer::textureOf(const Image& image) {
    if (auto* painted = dynamic_cast<Painted*>(image.picture.get())) return painted->texture;
    auto& texture = image.texture;
    if (auto* moving = dynamic_cast<PixelPicture*>(image.picture.get())) {
        if (moving->columns <= 0 || moving->rows <= 0) return {};
        bool fits = texture && !texture->lost() && texture->width == moving->columns && texture->height == moving->rows;
        if (!fits) texture = textures_.addAlone(moving->columns, moving->rows);
        if (fits && texture->version == moving->version) return texture;
        Bitmap bitmap{moving->columns, moving->rows, moving->pixels};
        bitmap.premultiply();
        textures_.update(*texture, bitmap);
        texture->version = moving->version;
        return texture;
    }
    if (!texture || texture->lost() || texture->file != image.file || !texture->suits(pixelsOf(image)))
        texture = textures_.load(image.file, image.smooth, pixelsOf(image));
    return texture;
}

// What lies just out of sight may scroll in with the next frames.
void Renderer::readAhead(const Image& image, const Point* corners) {
    if (image.texture || image.picture || !image.smooth) return;
    PixelBox clip = batch_.clip();
    int reach = clip.width() / 2;
    if (!around(corners).cut({clip.left - reach, clip.top, clip.right + reach, clip.bottom}).isEmpty())
        textures_.readAhead(image.file);
}

// How large a file must be to be shown sharp; a part of one, or one with hard pixels, needs all of it.
PixelSize Renderer::pixelsOf(const Image& image) const {
    if (!image.smooth || image.part.width > 0) return {};
    return {image.width() * density_, image.height() * density_};
}

void Renderer::draw(const Image& image) {
    Point corner[4];
    corners(here_.toPixels, image.box(), corner);
    if (batch_.inSight(around(corner)).isEmpty()) return readAhead(image, corner);
    auto found = textureOf(image);
    if (!found) return;
    const Texture& texture = *found;
    double xUnit = 1.0 / texture.page->width, yUnit = 1.0 / texture.page->height;
    Box part = image.part.width > 0 ? image.part : Box{0, 0, double(texture.width), double(texture.height)};
    if (auto* painted = dynamic_cast<Painted*>(image.picture.get())) {
        part = {0, 0, painted->unitWidth * painted->density, painted->unitHeight * painted->density};
        if (isUnscaled(painted->density)) {  // pixel on pixel: it often holds a text
            double x = std::round(corner[0].x) - corner[0].x, y = std::round(corner[0].y) - corner[0].y;
            for (Point& p : corner) p = {p.x + x, p.y + y};
        }
    }
    float left = float((texture.x + part.x) * xUnit), right = float((texture.x + part.right()) * xUnit);
    float top = float((texture.y + part.y) * yUnit), bottom = float((texture.y + part.bottom()) * yUnit);
    uint32_t color = packed(image.tint, here_.alpha);
    Vertex points[] = {{float(corner[0].x), float(corner[0].y), left, top, color},
        {float(corner[1].x), float(corner[1].y), right, top, color},
        {float(corner[2].x), float(corner[2].y), right, bottom, color},
        {float(corner[3].x), float(corner[3].y), left, bottom, color}};
    bool isWhole = !image.picture && image.part.width <= 0 && image.smooth;
    bool hidesAll = texture.page->isOpaque && color == ~0u && batch_.look().isPlain;
    if (isWhole && hidesAll && liesOnPixels(corner, texture))
        batch_.copy(*texture.page, points);
    else
        batch_.quad(*texture.page, points);
}

void Renderer::draw(const Text& text) {
    if (text.text.empty() || areaOf(text, spill).isEmpty()) return;
    if (text.outline > 0 || text.embossed) {
        if (flatten(text, text.outline + spill, [&] { draw(text); })) return;
    }
    if (text.outline > 0) drawLetters(text, {text.outlineColor, {}, text.outline});
    if (text.embossed) {  // lit from above
        double edge = std::max(0.5, text.size / 40);
        drawLetters(text, {black.withAlpha(0.7), {edge, edge}});
        drawLetters(text, {white.withAlpha(0.8), {-edge, -edge}});
    }
    drawLetters(text, {text.fill});
}

const Renderer::Letter& Renderer::letter(const Glyph& glyph, double pixels, int outline) {
    uint64_t key = uint64_t(reinterpret_cast<uintptr_t>(&glyph)) >> 4 << 20 | uint64_t(std::lround(pixels * 4)) << 8 |
                   uint64_t(outline);
    auto [place, isNew] = letters_.try_emplace(key);
    Letter& letter = place->second;
    letter.used = true;
    if (!isNew) return letter;
    auto drawn = fonts_.draw(glyph, pixels, outline);
    letter = {nullptr, drawn.left, drawn.top, drawn.zoom, drawn.coloured};
    Bitmap bitmap{drawn.width, drawn.height, std::move(drawn.pixels)};
    for (; letter.zoom < 0.5; letter.zoom *= 2, letter.left /= 2, letter.top /= 2) bitmap = bitmap.halved();
    letter.texture = textures_.add(bitmap);
    return letter;
}

void Renderer::drawLetters(const Text& text, const Ink& ink) {
    auto& lines = fonts_.lines(text);
    const Transform& t = here_.toPixels;
    double scale = pixelsAUnit(), size = lines.size * scale;
    // As sharp as can be at rest; a text that is being scaled is drawn in few sizes and stretched between them.
    bool isExact = std::abs(scale - density_) < density_ * 1e-3;
    double pixels = isExact ? std::round(size * 4) / 4 : std::exp2(std::ceil(std::log2(std::max(size, 4.0)) * 6) / 6);
    pixels = std::clamp(pixels, 1.0, largestLetter);
    bool isSnapped = isUnscaled(density_) && pixels < largestLetter;
    double unit = lines.size / pixels;
    int outline = ink.outline > 0 ? std::clamp(int(std::lround(ink.outline / unit)), 1, 255) : 0;

    Point origin{-text.anchorX * lines.width + ink.shift.x, -text.anchorY * lines.height + ink.shift.y};
    Point start = t(origin);
    for (auto& [glyph, x, y] : lines.letters) {
        const Letter& drawn = letter(*glyph, pixels, outline);
        if (!drawn.texture || (ink.outline > 0 && drawn.coloured)) continue;
        const Texture& texture = *drawn.texture;
        Box box{origin.x + x + drawn.left * drawn.zoom * unit, origin.y + y + drawn.top * drawn.zoom * unit,
            texture.width * drawn.zoom * unit, texture.height * drawn.zoom * unit};
        Point corner[4];
        if (isSnapped && !drawn.coloured) {  // pixel on pixel
            double left = std::round(start.x) + std::round(x * scale) + drawn.left;
            double top = std::round(start.y) + std::round(y * scale) + drawn.top;
            corners({}, {left, top, double(texture.width), double(texture.height)}, corner);
        } else {
            corners(t, box, corner);
        }
        if (batch_.inSight(around(corner)).isEmpty()) continue;
        float w = float(texture.page->width), h = float(texture.page->height);
        Vertex points[4];
        for (int i = 0; i < 4; ++i) {
            bool right = i == 1 || i == 2, bottom = i >= 2;
            double share = (box.x + (right ? box.width : 0) - origin.x) / lines.width;
            double down = (box.y + (bottom ? box.height : 0) - origin.y) / lines.height;
            Color color = drawn.coloured ? white : colorAt(ink.fill, share, down) * text.tint;
            points[i] = {float(corner[i].x), float(corner[i].y), float(texture.x + (right ? texture.width : 0)) / w,
                float(texture.y + (bottom ? texture.height : 0)) / h, packed(color, here_.alpha)};
        }
        batch_.quad(*texture.page, points);
    }
}
