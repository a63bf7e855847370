#pragma once
#include "platform/display.h"

// Goes through all that is shown, from the back to the front: the stage, then what the device draws above it, such as
// text fields and pages of the web, then the device's own sheets.
class StageWalk : public Painter {
public:
    void show(Object& object) override;
    void draw(const Group& group) override;

protected:
    struct Here {  // where the object that has been reached lies
        Transform toPixels;
        double alpha = 1;
    };
    void walk(const Transform& toPixels);
    virtual void reach(Object& object) { object.draw(*this); }
    double pixelsAUnit() const;  // here

    Here here_;
    bool reachedTop_ = false;

private:
    std::vector<std::pair<Object*, Here>> onTop_;
};
