#pragma once
#include "platform/value.h"
#include "src/manager/view.h"

struct SuperTeaserVO {
    Value teaser = {};
    std::string eventSlug = {};
    bool autoHide = true;
};

// A panel that slides in from an edge of the lobby: of a timed event, or the drawer to register. The main bar
// makes it by its name, "src.view.eventsystem.NAME.superteaser", takes its root, whose origin is then the middle of the
// screen's top edge, and closes it when it is no longer wanted.
class SuperTeaser : public View {
public:
    virtual void init(const SuperTeaserVO& what) = 0;
    virtual void showTeaser() = 0;  // slides in, as soon as its pictures are there
    virtual void hide() = 0;        // slides away
    virtual bool isOpen() const = 0;
};
