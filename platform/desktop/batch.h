#pragma once
#include <array>

#include "platform/desktop/textures.h"
#include "platform/display.h"

struct Vertex {
    float x, y;      // pixels
    float u, v;      // of the texture, 0 to 1
    uint32_t color;  // RGBA, multiplied with alpha
};

struct Mesh {
    std::vector<Vertex> points;
    std::vector<uint16_t> corners;  // three for each triangle
};

// Whole pixels of the surface.
struct PixelBox {
    int left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const PixelBox&) const = default;
    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool isEmpty() const { return right <= left || bottom <= top; }
    PixelBox cut(const PixelBox& o) const {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    }
    PixelBox grown(int by) const { return {left - by, top - by, right + by, bottom + by}; }
    PixelBox with(const PixelBox& o) const {  // the smallest box round both
        if (isEmpty() || o.isEmpty()) return isEmpty() ? o : *this;
        return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
    }
    static PixelBox round(const Box& box, double margin = 0);
};

// How colours change: each new one is a mix of the old ones, and some light.
struct Tones {
    std::array<float, 9> mix = {1, 0, 0, 0, 1, 0, 0, 0, 1};  // a column for each old colour
    std::array<float, 3> light = {};
    bool operator==(const Tones&) const = default;
    static Tones of(const Filter& filter);
};

// A picture that hides what lies under its black parts and outside of it.
struct MaskPicture {
    std::shared_ptr<Texture> texture = {};          // none: all white
    Transform fromPixels = {0, 0, 0, 0, 0.5, 0.5};  // to 0 … 1 across the mask; as it is: hides nothing
};

// What happens to all that is drawn until the next look.
struct Look {
    bool isPlain = true;
    Tones tones = {};
    MaskPicture mask = {};
};

// Where is drawn: the window, or a picture that lies over a part of it.
struct Surface {
    GLuint framebuffer = 0;
    PixelBox area;
    std::vector<PixelBox> parts = {area};  // only these are drawn; no two share a pixel
    bool isWindow = false;
};

// Collects what is drawn one after another with the same texture, and hands it to the graphics card in one go.
class Batch {
public:
    explicit Batch(Textures& textures);
    ~Batch();
    void setSurface(const Surface& surface);
    const Surface& surface() const { return surface_; }
    void clear(const Color& color);
    void setClip(const PixelBox& clip);
    const PixelBox& clip() const { return clip_; }
    PixelBox inSight(const PixelBox& box) const;  // the smallest box round all that is drawn of it
    void setLook(const Look& look);
    const Look& look() const { return look_; }

    void quad(const TexturePage& page, const Vertex* corners) {  // top left, top right, bottom right, bottom left
        if (&page != page_ || vertexCount_ + 4 > maxVertices) startWith(page);
        auto first = uint16_t(vertexCount_);
        std::copy_n(corners, 4, &vertices_[vertexCount_]);
        for (int i : {0, 1, 2, 0, 2, 3}) indices_[indexCount_++] = uint16_t(first + i);
        vertexCount_ += 4;
    }
    void copy(const TexturePage& page, const Vertex* corners);  // opaque, and pixel on pixel: much quicker
    void mesh(const Mesh& mesh);                                // in the colours of its points
    void flatMesh(const Mesh& mesh);                            // without filter or mask: quicker when it is large
    void generated(const Mesh& mesh, const Fill& fill);  // each pixel computed; u and v say where in the box it lies
    void blurred(const TexturePage& page, const Vertex* corners, Point step, double sigma);  // along one direction
    void flush();
    void getReady(const PixelBox& window);  // makes all programs, once
    long drawCalls = 0;

private:
    enum Kind { plain, flat, toned, masked, blur, fill, kinds };
    static constexpr size_t maxVertices = 40000;
    void use(Kind kind);
    void startWith(const TexturePage& page);
    void addTriangles(const Mesh& mesh);
    void send();
    void setScissor(const PixelBox& box);
    GLint uniform(const char* name) const { return glGetUniformLocation(programs_[kind_], name); }

    std::array<GLuint, kinds> programs_{};
    bool isReady_ = false;
    Kind kind_ = plain;
    bool copies_ = false;
    Surface surface_;
    PixelBox clip_;
    Look look_;
    std::shared_ptr<Texture> white_;
    const TexturePage* page_ = nullptr;
    GLuint buffer_ = 0;
    std::vector<Vertex> vertices_;
    std::vector<uint16_t> indices_, reaching_;  // of all, and of what reaches into one part of the surface
    size_t vertexCount_ = 0, indexCount_ = 0;
};
