#pragma once
#include <GLES2/gl2.h>

#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/imageSize.h"

// Pixels on their way to the graphics card: RGBA, colours multiplied with alpha.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    void premultiply();
    Bitmap halved() const;
};
Bitmap readBitmap(const std::string& file);  // empty when it is missing or no picture

// A texture of the graphics card that holds one large picture, or shares its room among small ones; then its first
// pixels are white.
class TexturePage {
public:
    TexturePage(int width, int height, bool smooth);
    ~TexturePage() { release(); }
    TexturePage(const TexturePage&) = delete;
    bool place(int width, int height, int& x, int& y);
    void release();
    GLuint framebuffer();  // to draw into it

    GLuint id = 0;
    int width, height;
    long used = 0;  // pixels of living pictures
    bool isShared = false;
    bool isOpaque = false;  // hides all behind it

private:
    GLuint framebuffer_ = 0;
    struct Step {
        int x, y, width;
    };
    std::vector<Step> skyline_;  // the upper edge of what is placed, from left to right
};

// A picture on a page. The room is free again when nobody holds it any more.
class Texture {
public:
    Texture(std::shared_ptr<TexturePage> page, int x, int y, int width, int height);
    ~Texture() { page->used -= area(); }
    Texture(const Texture&) = delete;
    long area() const { return long(width) * height; }
    bool lost() const { return stale || !page->id; }
    // Whether it is large enough to cover so many pixels; none: only the whole file will do.
    bool suits(const PixelSize& size) const {
        return !isReduced || (size.width > 0 && size.width <= width + 1 && size.height <= height + 1);
    }

    std::shared_ptr<TexturePage> page;
    int x, y, width, height;
    std::string file;
    long version = 0;
    bool isReduced = false;  // smaller than its file
    bool stale = false;      // its file was replaced
};

// All pictures on the graphics card. Small ones share pages, so that many can be drawn in one go.
class Textures {
public:
    Textures() = default;
    ~Textures();
    std::shared_ptr<Texture> add(const Bitmap& bitmap, bool smooth = true);
    std::shared_ptr<Texture> addAlone(int width, int height, bool smooth = true);
    void update(Texture& texture, const Bitmap& bitmap);
    // None when the file is missing or no picture. One that is much larger than needed is made smaller first: it would
    // flicker, and lose fine lines.
    std::shared_ptr<Texture> load(const std::string& file, bool smooth, const PixelSize& needed);
    // It will be needed soon: a worker reads it meanwhile.
    void readAhead(const std::string& file);
    void forget(const std::string& file);
    void freeUnused();
    size_t bytes() const;

private:
    std::shared_ptr<Texture> place(int width, int height);
    Bitmap read(const std::string& file);
    void compact();

    std::vector<std::shared_ptr<TexturePage>> shared_;
    std::vector<std::weak_ptr<TexturePage>> alone_;
    std::vector<std::weak_ptr<Texture>> small_;
    std::unordered_map<std::string, std::shared_ptr<Texture>> files_;
    std::unordered_map<std::string, std::future<Bitmap>> ahead_;
};
