#pragma once
#include <vector>

#include "platform/stage.h"

struct ScrollEvent {
    Touch::Phase phase = Touch::began;
    Point start;                 // of the touch
    std::string direction = {};  // "up", "down", "left", "right" when scrolled
    bool limitReached = false;
};

// The motion of a dragged area: follows the finger, flings with friction, springs back at the ends.
class Momentum {
public:
    double friction = 0.972;                       // of the speed that is left after a frame of 1/30 s
    double position = 0, lowest = 0, highest = 0;  // position 0 = start, below 0 when scrolled on
    double speed = 0;                              // units a millisecond, at most 1.5
    bool dragged = false;

    void press(double at, Millis now);
    void drag(double to, Millis now);
    void release(Millis now);  // more than 250 ms after the last move it does not fling
    bool step(double frames);  // false: at rest
    void stop() { speed = 0, settling_ = false; }
    bool beyondEnd() const { return position > highest || position < lowest; }

private:
    double finger_ = 0;
    Millis moved_{0};
    bool settling_ = false;
};

// A window onto something larger. Children lie from its top left corner; the extent grows with them or is set.
class ScrollView : public Clip {
public:
    struct Options {
        double width = 0, height = 0, scrollWidth = 0, scrollHeight = 0;  // 0: as large as the content
        bool horizontal = true, vertical = true, hideScrollBar = false;
        double friction = 0.972;
        Callback<const ScrollEvent&> onScroll = {};
    };
    ScrollView() = default;
    explicit ScrollView(const Options& o);

    const Ref<Group>& content() const { return content_; }
    template <class T>
    Ref<T> insertContent(const Ref<T>& child) {
        stop();
        return content_->insert(child);
    }
    Point getContentPosition() const;  // x <= 0 when scrolled right
    void scrollToPosition(std::optional<double> x, std::optional<double> y, Millis time = 0ms,
                          Callback<> onComplete = {});
    void setScrollSize(double width, double height);
    void setLocked(bool horizontal, bool vertical);
    void takeFocus(const Touch& touch);  // goes on with a touch that began on something else
    void stop();                         // ends the momentum

protected:
    void onRemove() override;

private:
    bool touched(const Touch& touch);
    void step(double frames);
    void updateLimits();

    Options options_;
    Ref<Group> content_;
    Ref<Shape> bar_;
    Momentum x_, y_;
    Scope scope_;
    long moving_ = 0, jump_ = 0;
};

// Rows of one height, each drawn when it first comes into view.
class ListView : public ScrollView {
public:
    struct Options {
        double width = 0, height = 0, rowHeight = 0;
        Callback<const Ref<Group>&, int /*row*/> drawRow = {};
        Callback<int> onRowTap = {};
    };
    ListView() = default;
    explicit ListView(const Options& o);
    void setRows(int count);
    Ref<Group> row(int index) const;
};
