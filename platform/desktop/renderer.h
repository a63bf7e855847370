#pragma once
#include "platform/desktop/changes.h"
#include "platform/desktop/fonts.h"
#include "platform/imageSize.h"
#include "platform/screen.h"

// Draws the stage with the graphics card, in whatever window is current.
class Renderer : public Screen, StageWalk {
public:
    explicit Renderer(FontBook& fonts);

    bool draw() override;
    void drawAllNext() override { changes_.forget(); }
    std::shared_ptr<Picture> paint(const Ref<Object>& object, double width, double height) override;
    bool save(const std::string& file, const Box& part, int width, int height) override;
    void forget(const std::string& file) override;
    void freeUnused() override;
    size_t textureBytes() const override { return textures_.bytes(); }

    // A part of the screen (content units), drawn at this size: RGBA, row by row.
    std::vector<uint32_t> pixels(const Box& part, int width, int height);
    long drawCalls() const { return batch_.drawCalls; }  // since the start

private:
    struct Letter {
        std::shared_ptr<Texture> texture;
        double left = 0, top = 0;  // of its corner from the pen
        double zoom = 1;
        bool coloured = false, used = true;
    };
    struct Ink {  // how the letters of a text are drawn, once or several times over each other
        Fill fill;
        Point shift = {};  // units
        double outline = 0;
    };

    using StageWalk::draw;
    void draw(const Clip& clip) override;
    void draw(const Shape& shape) override;
    void draw(const Image& image) override;
    void draw(const Text& text) override;
    void reach(Object& object) override;

    void drawStage(const Transform& toPixels);
    void showWithEffects(Object& object);
    // Draws into a picture of its own that lies over this area.
    std::shared_ptr<Texture> inLayer(const PixelBox& area, const Callback<>& contents);
    std::shared_ptr<Texture> blurred(Object& object, const PixelBox& area, double radius);
    void drawLayer(const Texture& layer, const PixelBox& area, double alpha, double zoom = 1);
    bool flatten(const Object& object, double margin, const Callback<>& contents);
    PixelBox areaOf(const Object& object, double margin, double blur = 0) const;

    std::shared_ptr<Texture> textureOf(const Image& image);
    void readAhead(const Image& image, const Point* corners);
    PixelSize pixelsOf(const Image& image) const;
    bool isUnscaled(double density) const;
    void drawLetters(const Text& text, const Ink& ink);
    const Letter& letter(const Glyph& glyph, double pixels, int outline);

    FontBook& fonts_;
    Textures textures_;
    Batch batch_;
    Changes changes_;
    double density_ = 1;  // pixels a unit of the stage
    std::unordered_map<uint64_t, Letter> letters_;
    std::vector<std::shared_ptr<Texture>> layers_;
};
