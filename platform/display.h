#pragma once
#include <cassert>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/geometry.h"
#include "platform/ref.h"
#include "platform/scope.h"
#include "platform/touch.h"

// Where an object stands and how it lies there. Content units, x right, y down, degrees clockwise. The anchor is a
// point of the object's own size (0.5, 0.5 = its middle); the object turns and grows about it.
struct Place {
    double x = 0, y = 0, anchorX = 0.5, anchorY = 0.5, rotation = 0, xScale = 1, yScale = 1, alpha = 1;
    bool visible = true;
};

// Changes the colours of an object; on a group it takes the whole group as one picture. A motion can move the amount.
struct Filter {
    enum Kind { none, brightness, exposure, saturation, grayscale, duotone, blur };
    Kind kind = none;
    double amount = 0;  // brightness adds, exposure multiplies by 2^amount; saturation 1 = unchanged; blur: its radius
    Color dark = {}, light = {};  // duotone
    bool operator==(const Filter&) const = default;
};

class Group;
class Clip;
class Shape;
class Image;
class Text;
class Object;
class Picture;
class Texture;  // a picture on the graphics card

// Who draws: each object shows itself by one of these.
class Painter {
public:
    virtual ~Painter() = default;
    virtual void draw(const Group&) = 0;
    virtual void draw(const Clip&) = 0;
    virtual void draw(const Shape&) = 0;
    virtual void draw(const Image&) = 0;
    virtual void draw(const Text&) = 0;
    virtual void show(Object& part) = 0;  // what the object being drawn is made of, in its units
};

class Object : public Place, public std::enable_shared_from_this<Object> {
public:
    Callback<> onTap;          // a press and release on this object; what lies below gets neither
    TouchListener onTouch;     // every phase of a touch; gives whether that is all there is to do with it
    bool hitTestable = false;  // takes touches even when invisible
    Color tint = white;        // multiplied
    Filter filter;

    Object() = default;
    Object(const Object&) = delete;
    virtual ~Object() = default;

    Ref<Object> self() { return shared_from_this(); }
    Group* parent() const { return parent_; }
    // Leaves the display for good, with all that it holds. A second time does nothing.
    void removeSelf();
    bool gone() const { return gone_; }
    void toFront();
    void toBack();
    void swallowTouches();  // nothing below this object feels anything

    virtual double width() const { return 0; }
    virtual double height() const { return 0; }
    virtual void resize(double /*width*/, double /*height*/) {}
    virtual double letterSize() const { return 0; }
    virtual void setLetterSize(double) {}

    // A mask is an object of its own in this object's coordinates: white shows; black and all outside hides.
    Ref<Image> setMask(const Place& where, const std::string& file, bool smooth = true);
    Ref<Image> setMask(const Place& where, const std::shared_ptr<Picture>& picture);
    const std::shared_ptr<Image>& mask() const { return mask_; }

    virtual Box box() const;      // its size round its own origin, in its own units
    Transform transform() const;  // from its units to its parent's
    Transform toContent() const;  // … to the stage's, through all parents
    Point localToContent(Point p) const { return toContent()(p); }
    Point contentToLocal(Point p) const;
    Box contentBox() const { return toContent()(box()); }
    bool isShown() const;  // it and all its parents are visible, and it is on the display

    // Drawn by the device above everything that the app draws, and felt first: pages of the web.
    virtual bool liesOnTop() const { return false; }
    // Whether a point in its own units lies on it; groups ask their children instead.
    virtual bool covers(Point p) const { return box().contains(p); }
    virtual void draw(Painter&) {}

protected:
    friend class Group;
    friend class Motions;
    friend class Stage;
    virtual void onRemove();  // runs for every object of a removed subtree
    virtual Point anchorPoint() const { return {}; }

    Group* parent_ = nullptr;
    bool gone_ = false;
    int motions_ = 0;
    std::shared_ptr<Image> mask_;
};

class Group : public Object {
public:
    struct Options {};
    bool anchorChildren = false;  // its anchor counts, as a point of the box round its children
    Group() = default;
    explicit Group(const Options&) {}

    // A child that stands elsewhere moves here with the same numbers, and all that it started goes on.
    template <class T>
    Ref<T> insert(const Ref<T>& child, int index = -1) {
        take(child.shared(), index);
        return child;
    }
    // add<Text>({.x = 78, .anchorX = 1}, {.font = bold, .size = 11}): first where, then what.
    template <class T>
    Ref<T> add(const Place& where = {}, const typename T::Options& what = {}) {
        auto object = std::make_shared<T>(what);
        static_cast<Place&>(*object) = where;
        take(object, -1);
        return object;
    }
    void clear();  // removes all children
    size_t size() const { return children_.size(); }
    const std::vector<std::shared_ptr<Object>>& children() const { return children_; }

    double width() const override { return box().width; }
    double height() const override { return box().height; }
    void resize(double width, double height) override;  // by its scale
    Box box() const override;
    bool covers(Point) const override { return false; }
    void draw(Painter& painter) override { painter.draw(*this); }

protected:
    friend class Object;
    void onRemove() override;
    Point anchorPoint() const override;
    void take(const std::shared_ptr<Object>& child, int index);
    void moveTo(Object& child, size_t index);

    std::vector<std::shared_ptr<Object>> children_;
};

// What can be given when an object is made, and is read and changed at the object itself. Its size is asked by width()
// and height() and changed by resize().

struct ClipLook {
    double width = 0, height = 0;
};

// Cuts its children at its edges. They lie relative to its middle, whatever its anchor.
class Clip : public Group, public ClipLook {
public:
    using Options = ClipLook;
    Clip() = default;
    explicit Clip(const Options& look) : ClipLook(look) {}
    double width() const override { return ClipLook::width; }
    double height() const override { return ClipLook::height; }
    void resize(double width, double height) override { ClipLook::width = width, ClipLook::height = height; }
    Box box() const override { return {-width() / 2, -height() / 2, width(), height()}; }
    void draw(Painter& painter) override { painter.draw(*this); }

protected:
    Point anchorPoint() const override { return {(anchorX - 0.5) * width(), (anchorY - 0.5) * height()}; }
};

struct ShapeLook {
    double width = 0, height = 0, radius = 0;
    Fill fill = {};
    Color stroke = {1, 1, 1, 0};
    double strokeWidth = 0;
};

// A rectangle, with or without round corners; a circle is one whose radius is half its size.
class Shape : public Object, public ShapeLook {
public:
    using Options = ShapeLook;
    Shape() = default;
    explicit Shape(const Options& look) : ShapeLook(look) {}
    double width() const override { return ShapeLook::width; }
    double height() const override { return ShapeLook::height; }
    void resize(double width, double height) override { ShapeLook::width = width, ShapeLook::height = height; }
    void draw(Painter& painter) override { painter.draw(*this); }
};

// Something drawn once that images can show, also through a filter. It lives as long as one of them.
class Picture {
public:
    virtual ~Picture() = default;
    virtual double width() const = 0;  // in units
    virtual double height() const = 0;
};

// Given by its pixels, such as a page of the web. Whoever draws it reads it again when its version has changed.
class PixelPicture : public Picture {
public:
    double width() const override { return unitWidth; }
    double height() const override { return unitHeight; }
    double unitWidth = 0, unitHeight = 0;
    int columns = 0, rows = 0;
    std::vector<uint32_t> pixels;  // row by row, bytes in the order R G B A, colours not multiplied with alpha
    long version = 0;
};

struct ImageLook {
    std::string file = {};         // full path
    double width = 0, height = 0;  // none: the size of the file, or of its part, in pixels
    Box part = {};                 // the piece of the file that shows, in pixels; empty = all
    std::shared_ptr<Picture> picture = {};
    bool smooth = true;
};

class Image : public Object, public ImageLook {
public:
    using Options = ImageLook;
    std::string name;                          // by which the app asked for it
    mutable std::shared_ptr<Texture> texture;  // kept here by who draws
    Image() = default;
    explicit Image(const Options&);
    double width() const override { return ImageLook::width; }
    double height() const override { return ImageLook::height; }
    void resize(double width, double height) override { ImageLook::width = width, ImageLook::height = height; }
    void draw(Painter& painter) override { painter.draw(*this); }
};

enum class Align { left, center, right };

inline const std::string regularFont = "Lato-Regular", boldFont = "Lato-Black", ledFont = "LEDCalculator";

struct TextLook {
    std::string text = {};
    std::string font = regularFont;
    double size = 12;
    double fit = 0;  // its room: has smaller letters for as long as it is more than a tenth wider; 0 = as given
    Fill fill = {};
    double width = 0, height = 0;  // 0 = as needed; what does not fit a given height is cut off
    Align align = Align::left;
    double outline = 0;  // width of a line round the letters
    Color outlineColor = black;
    bool embossed = false;  // with a light and a dark edge
    double shadow = 0;      // how dark it is: a unit below and beside the letters
};

// One line at its natural width, or wrapped in a given one. All fields can change at any time.
class Text : public Object, public TextLook {
public:
    using Options = TextLook;
    LifeRef writer;  // who goes on writing this text, such as a count; the next one ends it
    Text() = default;
    explicit Text(const Options& look) : TextLook(look) {}
    double width() const override;  // as it is drawn
    double height() const override;
    void resize(double width, double height) override { TextLook::width = width, TextLook::height = height; }
    double letterSize() const override { return size; }
    void setLetterSize(double s) override { size = s; }
    void draw(Painter& painter) override;
};

// Measures texts as they will be drawn. Bound by whoever draws.
class Fonts {
public:
    virtual ~Fonts() = default;
    virtual Box measure(const TextLook&) = 0;  // width and height
};
inline Service<Fonts> fonts;

// A piece that several views use: a group that also owns what it starts. It ends when it leaves the display, its memory
// when the running callback has returned.
class Widget : public Group, protected Scope {
public:
    using Group::Group;
    // One that was never on the display ends only now, when its members are gone already.
    ~Widget() override { assert(ended() || !hasEndings()); }

protected:
    void onRemove() override {
        Scope::end();
        Group::onRemove();
        loop->bury(shared_from_this());  // it may be in the middle of a function
    }
};
