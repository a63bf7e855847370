#pragma once
#include "platform/desktop/batch.h"

// Remembers how the stage looked when it was drawn last, and finds the parts of the screen that look different now:
// nothing else has to be drawn again.
class Changes : Painter {
public:
    // In pixels; none when all looks as before.
    std::vector<PixelBox> find(const Transform& toPixels, const PixelBox& screen);
    void forget() { drawn_.clear(); }  // all is new the next time

private:
    struct Here {  // where the object that is being looked at lies
        Transform toPixels;
        double alpha = 1;
        uint64_t effects = 0;
        PixelBox clip;
    };
    struct Drawn {  // one thing that was drawn: the same look means the same pixels
        uint64_t look;
        PixelBox box;
    };

    void show(Object& object) override;
    void draw(const Group& group) override;
    void draw(const Clip& clip) override;
    void draw(const Shape& shape) override;
    void draw(const Image& image) override;
    void draw(const Text& text) override;
    void add(const Object& object, uint64_t look, double edge = 0);

    Here here_;
    std::vector<std::pair<Object*, Here>> onTop_;
    bool reachedTop_ = false, isBlurred_ = false;
    std::vector<Drawn> drawn_;
    std::vector<std::shared_ptr<Picture>> pictures_;  // kept, so that no new one lies at the place of an old one
};
