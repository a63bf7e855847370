#include "platform/desktop/textures.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <algorithm>
#include <semaphore>

#include "platform/files.h"
#include "platform/imageSize.h"

namespace {
constexpr int largestPicture = 8192;
constexpr int pageSize = 2000, largestShared = 512;  // some drivers compile all programs again for a power of two
constexpr int whiteCorner = 4;
constexpr double worthAThread = 5'000;  // bytes of a file; a smaller one is read in less time than a thread begins
}  // namespace

void Bitmap::premultiply() {
    for (auto& pixel : pixels) {
        uint32_t alpha = pixel >> 24;
        if (alpha == 255) continue;
        auto part = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
        pixel = alpha << 24 | part(16) | part(8) | part(0);
    }
}

Bitmap Bitmap::halved() const {
    Bitmap half{std::max(1, width / 2), std::max(1, height / 2), {}};
    half.pixels.reserve(size_t(half.width) * size_t(half.height));
    auto at = [&](int x, int y) { return pixels[size_t(std::min(y, height - 1) * width + std::min(x, width - 1))]; };
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            uint32_t four[] = {at(2 * x, 2 * y), at(2 * x + 1, 2 * y), at(2 * x, 2 * y + 1), at(2 * x + 1, 2 * y + 1)};
            uint32_t mean = 0;
            for (int shift = 0; shift < 32; shift += 8) {
                uint32_t sum = 2;
                for (uint32_t pixel : four) sum += pixel >> shift & 255;
                mean |= sum / 4 << shift;
            }
            half.pixels.push_back(mean);
        }
    return half;
}

Bitmap readBitmap(const std::string& file) {
    Bitmap bitmap;
    auto [width, height] = imageSize(file);  // a few bytes can claim any size
    if (!width || std::max(width, height) > largestPicture) return bitmap;
    png_image png{.version = PNG_IMAGE_VERSION};
    if (png_image_begin_read_from_file(&png, file.c_str())) {  // straight into the form that is needed
        png.format = PNG_FORMAT_RGBA;
        bitmap = {int(png.width), int(png.height), std::vector<uint32_t>(size_t(png.width) * png.height)};
        if (!png_image_finish_read(&png, nullptr, bitmap.pixels.data(), 0, nullptr)) return {};
        bitmap.premultiply();
        return bitmap;
    }
    SDL_Surface* surface = IMG_Load(file.c_str());
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        SDL_Surface* read = std::exchange(surface, SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0));
        SDL_FreeSurface(read);
    }
    if (!surface) return bitmap;
    bitmap = {surface->w, surface->h, std::vector<uint32_t>(size_t(surface->w) * size_t(surface->h))};
    for (int y = 0; y < surface->h; ++y)
        memcpy(&bitmap.pixels[size_t(y) * size_t(surface->w)], (char*)surface->pixels + y * surface->pitch,
            size_t(surface->w) * 4);
    SDL_FreeSurface(surface);
    bitmap.premultiply();
    return bitmap;
}

TexturePage::TexturePage(int width, int height, bool smooth) : width(width), height(height) {
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    skyline_ = {{0, 0, width}};
}

void TexturePage::release() {
    if (framebuffer_) glDeleteFramebuffers(1, &framebuffer_);
    if (id) glDeleteTextures(1, &id);
    id = framebuffer_ = 0;
}

GLuint TexturePage::framebuffer() {
    if (framebuffer_) return framebuffer_;
    GLint before;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
    return framebuffer_;
}

// Finds the lowest place along the skyline and raises it there.
bool TexturePage::place(int w, int h, int& x, int& y) {
    size_t best = skyline_.size();
    int lowest = height - h + 1;
    for (size_t i = 0; i < skyline_.size() && skyline_[i].x + w <= width; ++i) {
        int top = 0;
        for (size_t k = i; k < skyline_.size() && skyline_[k].x < skyline_[i].x + w; ++k)
            top = std::max(top, skyline_[k].y);
        if (top < lowest) lowest = top, best = i;
    }
    if (best == skyline_.size()) return false;
    x = skyline_[best].x, y = lowest;
    auto at = skyline_.insert(skyline_.begin() + long(best), {x, y + h, w}) + 1;
    while (at != skyline_.end() && at->x < x + w) {
        int hidden = std::min(at->width, x + w - at->x);
        at->x += hidden, at->width -= hidden;
        at = at->width ? at + 1 : skyline_.erase(at);
    }
    return true;
}

Texture::Texture(std::shared_ptr<TexturePage> on, int x, int y, int width, int height)
    : page(std::move(on)), x(x), y(y), width(width), height(height) {
    page->used += area();
}

Textures::~Textures() {
    for (auto& page : shared_) page->release();
    for (auto& page : alone_)
        if (auto alive = page.lock()) alive->release();
}

std::shared_ptr<Texture> Textures::place(int width, int height) {
    int x = 0, y = 0;
    for (auto& page : shared_)
        if (page->place(width + 2, height + 2, x, y))
            return std::make_shared<Texture>(page, x + 1, y + 1, width, height);
    shared_.push_back(std::make_shared<TexturePage>(pageSize, pageSize, true));
    shared_.back()->isShared = true;
    std::vector<uint32_t> white(whiteCorner * whiteCorner, ~0u);
    shared_.back()->place(whiteCorner, whiteCorner, x, y);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, whiteCorner, whiteCorner, GL_RGBA, GL_UNSIGNED_BYTE, white.data());
    return place(width, height);
}

std::shared_ptr<Texture> Textures::addAlone(int width, int height, bool smooth) {
    auto page = std::make_shared<TexturePage>(width, height, smooth);
    alone_.push_back(page);
    return std::make_shared<Texture>(page, 0, 0, width, height);
}

void Textures::update(Texture& texture, const Bitmap& bitmap) {
    glBindTexture(GL_TEXTURE_2D, texture.page->id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, texture.x, texture.y, bitmap.width, bitmap.height, GL_RGBA, GL_UNSIGNED_BYTE,
        bitmap.pixels.data());
}

std::shared_ptr<Texture> Textures::add(const Bitmap& bitmap, bool smooth) {
    int w = bitmap.width, h = bitmap.height;
    if (!w || !h) return {};
    if (!smooth || std::max(w, h) > largestShared) {
        auto texture = addAlone(w, h, smooth);
        update(*texture, bitmap);
        texture->page->isOpaque =
            std::all_of(bitmap.pixels.begin(), bitmap.pixels.end(), [](uint32_t pixel) { return pixel >> 24 == 255; });
        return texture;
    }
    // Its edge is repeated round it: nothing of its neighbours shines in when it is stretched.
    Bitmap framed{w + 2, h + 2, std::vector<uint32_t>(size_t(w + 2) * size_t(h + 2))};
    for (int y = 0; y < h + 2; ++y)
        for (int x = 0; x < w + 2; ++x)
            framed.pixels[size_t(y * (w + 2) + x)] =
                bitmap.pixels[size_t(std::clamp(y - 1, 0, h - 1) * w + std::clamp(x - 1, 0, w - 1))];
    auto texture = place(w, h);
    glBindTexture(GL_TEXTURE_2D, texture->page->id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, texture->x - 1, texture->y - 1, w + 2, h + 2, GL_RGBA, GL_UNSIGNED_BYTE,
        framed.pixels.data());
    small_.push_back(texture);
    return texture;
}

void Textures::readAhead(const std::string& file) {
    if (files_.contains(file) || ahead_.contains(file) || fileSize(file) < worthAThread) return;
    ahead_[file] = std::async(std::launch::async, [file] {
        static std::counting_semaphore hands(4);  // more would only wait for one another's memory
        hands.acquire();
        Bitmap bitmap = readBitmap(file);
        hands.release();
        return bitmap;
    });
}

Bitmap Textures::read(const std::string& file) {
    auto begun = ahead_.extract(file);
    return begun ? begun.mapped().get() : readBitmap(file);
}

std::shared_ptr<Texture> Textures::load(const std::string& file, bool smooth, const PixelSize& needed) {
    auto [place, isNew] = files_.try_emplace((smooth ? "" : "*") + file);
    if (isNew && !fileExists(file)) {  // it may come later
        files_.erase(place);
        return {};
    }
    auto& known = place->second;
    if (!isNew && (!known || (!known->lost() && known->suits(needed)))) return known;
    Bitmap bitmap = read(file);
    bool isReduced = false;
    while (needed.width > 0 && bitmap.width >= 2 * needed.width && bitmap.height >= 2 * needed.height) {
        bitmap = bitmap.halved();
        isReduced = true;
        if (bitmap.width < 2 || bitmap.height < 2) break;
    }
    known = add(bitmap, smooth);
    if (known) known->file = file, known->isReduced = isReduced;
    return known;
}

void Textures::forget(const std::string& file) {
    ahead_.erase(file);
    std::erase_if(files_, [&](auto& known) {
        bool same = known.second && known.second->file == file;
        if (same) known.second->stale = true;
        return same || !known.second;  // also what was missing: it may be there now
    });
}

void Textures::freeUnused() {
    ahead_.clear();
    std::erase_if(files_, [](auto& known) { return known.second.use_count() < 2; });
    std::erase_if(alone_, [](auto& page) { return page.expired(); });
    std::erase_if(small_, [](auto& texture) { return texture.expired(); });
    compact();
}

// Moves what is left on half-empty pages together.
void Textures::compact() {
    auto isSparse = [](auto& page) { return page->used < long(pageSize) * pageSize / 3; };
    if (std::count_if(shared_.begin(), shared_.end(), isSparse) < 2) return;
    auto old = std::move(shared_);
    shared_.clear();
    for (auto& page : old)
        if (!isSparse(page)) shared_.push_back(page);
    GLint before;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    for (auto& weak : small_) {
        auto texture = weak.lock();
        if (std::count(shared_.begin(), shared_.end(), texture->page)) continue;
        auto moved = place(texture->width, texture->height);
        glBindFramebuffer(GL_FRAMEBUFFER, texture->page->framebuffer());
        glBindTexture(GL_TEXTURE_2D, moved->page->id);
        glCopyTexSubImage2D(GL_TEXTURE_2D, 0, moved->x - 1, moved->y - 1, texture->x - 1, texture->y - 1,
            texture->width + 2, texture->height + 2);
        std::swap(texture->page, moved->page);
        std::swap(texture->x, moved->x);
        std::swap(texture->y, moved->y);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
}

size_t Textures::bytes() const {
    size_t pixels = 0;
    for (auto& page : shared_) pixels += size_t(page->width) * size_t(page->height);
    for (auto& page : alone_)
        if (auto alive = page.lock()) pixels += size_t(alive->width) * size_t(alive->height);
    return pixels * 4;
}
