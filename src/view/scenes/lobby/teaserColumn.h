#pragma once
#include "platform/value.h"
#include "src/manager/view.h"
#include "src/view/scenes/lobby/bigTeaserDisplay.h"

// What runs in the casino these days, at the left of the lobby: large teasers that take turns, small ones above them.
// It lies from the upper left corner of the screen.
class TeaserColumn : public Widget {
public:
    TeaserColumn() = default;
    explicit TeaserColumn(const Options&);
    void slideIn();
    void slideOut();

private:
    void drawTeasers();
    void drawBigTeaser();
    void drawSmallTeaser();
    void addSmallTeaser(const Value& entry, const std::string& kind, double y);
    void turnLater(Millis time = 5000ms);

    Ref<BigTeaserDisplay> big_;
    std::vector<std::shared_ptr<Overlay>> small_;
    long turning_ = 0;
};
