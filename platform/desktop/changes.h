#pragma once
#include "platform/desktop/batch.h"
#include "platform/desktop/stageWalk.h"

// Remembers how the stage looked when it was drawn last, and finds the parts of the screen that look different now:
// nothing else has to be drawn again.
class Changes : StageWalk {
public:
    // In pixels; none when all looks as before. No two share one.
    std::vector<PixelBox> find(const Transform& toPixels, const PixelBox& screen);
    void forget() { drawn_.clear(); }                                       // all is new the next time
    const std::vector<std::string>& newFiles() const { return newFiles_; }  // of pictures never drawn before

private:
    struct Drawn {  // one thing that was drawn: the same look means the same pixels
        uint64_t look;
        PixelBox box;
    };

    using StageWalk::draw;
    void reach(Object& object) override;
    void draw(const Clip& clip) override;
    void draw(const Shape& shape) override;
    void draw(const Image& image) override;
    void draw(const Text& text) override;
    void add(const Object& object, uint64_t look, double edge = 0);

    uint64_t effects_ = 0;  // filters and masks of all groups round the object that has been reached
    PixelBox clip_;         // what they let through
    bool isBlurred_ = false;
    std::vector<Drawn> drawn_;
    std::vector<std::string> newFiles_;
    std::vector<std::shared_ptr<Picture>> pictures_;  // kept, so that no new one lies at the place of an old one
};
