#pragma once
#include <cmath>
#include <vector>

#include "platform/stage.h"

struct ScrollEvent {
    Touch::Phase phase = Touch::began;
    Point start;                 // of the touch
    std::string direction = {};  // where the content went: "up", "down", "left", "right"; "" for a mere touch
    bool limitReached = false;   // … and cannot go further
};

// The motion of a dragged area along one line: follows the finger, flings with friction, springs back at the ends.
class Momentum {
public:
    double friction = 0.972;                       // share of the speed that is left after a frame of 1/30 s
    double position = 0, lowest = 0, highest = 0;  // position 0 = start, below 0 when scrolled on
    double speed = 0;                              // units a millisecond, at most 1.5
    bool bounces = true;                           // over its ends

    void press(double at, Millis now);
    void drag(double to, Millis now);  // beyond an end it follows half as far
    void release(Millis now);          // more than 250 ms after the last move it does not fling
    bool step(double frames);          // false: at rest
    bool beyondEnd() const { return position > highest || position < lowest; }
    bool isQuick() const { return beyondEnd() || std::abs(speed) > 0.05; }  // else what creeps by is easily hit

private:
    void stayInside();

    double finger_ = 0, sample_ = 0;  // where the finger is, and where it was when the speed was last taken
    Millis sampled_{0};
};

// A piece of a long list: filled when it first comes into view, and drawn only while it is there.
class Tile : public Group {
public:
    struct Options {
        Box room = {};  // that it takes, filled or not
        Callback<const Ref<Group>&> fill = {};
    };
    Tile() = default;
    explicit Tile(const Options& o) : room_(o.room), fill_(o.fill) {}
    Box box() const override { return room_; }
    void fillAnew(Callback<const Ref<Group>&> fill);

private:
    friend class ScrollView;
    void show(bool inView);

    Box room_;
    Callback<const Ref<Group>&> fill_;  // none: it is filled
};

// A window onto something larger. Children lie from its top left corner; the extent grows with them or is set. A touch
// that strays scrolls, whatever it began on, and what it began on is left alone from then on.
class ScrollView : public Clip {
public:
    struct Options {
        double width = 0, height = 0, scrollWidth = 0, scrollHeight = 0;  // the extent is at least this large
        bool horizontal = true, vertical = true, hideScrollBar = false;
        double friction = 0.972;
        double slack = 8;  // how far a finger may stray and still tap
        bool bounce = true;
        double topPadding = 0, bottomPadding = 0, leftPadding = 0, rightPadding = 0;  // round the content
        Callback<const ScrollEvent&> onScroll = {};
    };
    ScrollView() = default;
    explicit ScrollView(const Options& o);

    const Ref<Group>& content() const { return content_; }
    template <class T>
    Ref<T> insertContent(const Ref<T>& child) {
        if (!x_.beyondEnd() && !y_.beyondEnd()) stop();  // else it has yet to spring back
        return content_->insert(child);
    }
    Ref<Tile> addTile(const Place& where, const Tile::Options& what);
    Point getContentPosition() const;  // x <= 0 when scrolled right
    void scrollToPosition(std::optional<double> x, std::optional<double> y, Millis time = 0ms,
        Callback<> onComplete = {}, Millis delay = 0ms);
    void scrollTo(Side end, Millis time = 400ms, Callback<> onComplete = {});
    void setScrollSize(double width, double height);  // 0: as large as the content
    void contentRenewed();                            // it stays where it was, or at its end if that is nearer now
    void setLocked(bool horizontal, bool vertical);
    void takeFocus(const Touch& touch);  // scrolls with a touch that began elsewhere
    void stop();                         // ends the momentum and an animated scroll

    void resize(double width, double height) override;
    bool covers(Point p) const override { return box().contains(p); }

protected:
    void onRemove() override;
    virtual void moved() {}  // other content may have come into view

private:
    void touched(const Touch& touch);
    void press(const Touch& touch);
    void drag(const Touch& touch);
    void release(const Touch& touch);
    void grab(const Touch& touch);
    void glide(double frames);
    void updateLimits();
    void moveTo(Point position);
    void showTile(Tile& tile) const;
    void tellMove(Point before);
    void showBar();
    void hideBar();
    Point fingerAt(const Touch& touch) const { return contentToLocal({touch.x, touch.y}); }

    Options options_;
    Ref<Group> content_;
    Ref<Shape> bar_;
    Momentum x_, y_;
    Point extent_;  // set by hand; 0 = by the content
    ScrollEvent event_;
    std::optional<int> finger_;  // the touch that began here
    bool dragging_ = false;
    long frames_ = 0, moving_ = 0, barFades_ = 0;
    Scope scope_;
};

// Rows of one height, each drawn when it first comes into view. A row's children lie from its top left corner.
class ListView : public ScrollView {
public:
    struct Options {
        double width = 0, height = 0, rowHeight = 0;
        Callback<const Ref<Group>&, int /*row*/> drawRow = {};
        Callback<int> onRowTap = {};
    };
    ListView() = default;
    explicit ListView(const Options& o);
    void setRows(int count);          // draws them afresh
    Ref<Group> row(int index) const;  // none when it was never in view

private:
    void drawRow(const Ref<Group>& row, int index);

    Options list_;
    std::vector<Ref<Group>> rows_;
};
