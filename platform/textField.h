#pragma once
#include <string>
#include <vector>

#include "platform/stage.h"

struct InputEvent {
    enum Phase { began, editing, ended, submitted, enter } phase;  // enter: a new line in a text box
    std::string text;
};

// A field for typing.
class TextField : public Object {
public:
    struct Options {
        double width = 120, height = 24;
        std::string text = {}, placeholder = {};
        std::string font = regularFont;
        double size = 12;
        Color color = black;
        Align align = Align::left;
        bool background = true, secure = false, lines = false;  // lines: a text box
        std::string keyboard = "default";                       // "default", "number", "email"
        std::string returnKey = "default";                      // "done" also closes the keyboard
        Callback<const InputEvent&> onInput = {};
    };
    Options options;
    std::string text;  // can be read and written at any time, also while typing
    TextField() = default;
    explicit TextField(const Options& o);
    double width() const override { return width_; }
    double height() const override { return height_; }
    void resize(double width, double height) override { width_ = width, height_ = height; }
    bool hasFocus() const;
    void focus();
    bool runsLeftAtCursor();  // there the next letter stands at the left, as in Hebrew and Arabic
    void showCursor() { isPulled_ = false; }

    const Ref<Group>& face();  // how it looks now, in its own units
    void draw(Painter& painter) override { painter.show(*face()); }

protected:
    void onRemove() override;

private:
    struct Line {
        size_t from, to;  // letters
    };
    std::vector<std::string> shownLetters() const;
    void breakLines(const std::vector<std::string>& letters, double room);
    void showLines(const std::vector<std::string>& letters);
    void scrollToCursor(const std::vector<std::string>& letters);
    size_t cursorLine() const;
    double measure(const std::string& line) const;
    double lineHeight() const;
    double lineStart(const std::string& line) const;
    double cursorAt(const std::vector<std::string>& letters, const Line& line, size_t letter) const;
    double textTop() const;
    void putCursor(Point at);
    void touched(const Touch& touch);
    void pull(const Touch& touch);

    double width_ = 0, height_ = 0;
    Point scroll_;           // so that the cursor stays in sight
    bool isPulled_ = false;  // or where a finger has pulled the text, until the player writes on
    Point held_;             // its place when the finger came
    std::vector<Line> lines_;
    Ref<Group> face_;
    Ref<Shape> ground_, cursor_;
    Ref<Clip> window_;
    Ref<Group> texts_;
};

// What is typed goes to the field that has the focus. Its events come later in the loop, in their order.
class Keyboard {
public:
    void focus(const Ref<TextField>& field);  // none closes the keyboard
    const Ref<TextField>& focused() const { return field_; }
    size_t cursor() const;  // in letters
    void setCursor(size_t letter);
    bool cursorIsLit() const;
    void type(const std::string& text);
    // "backspace", "delete", "left", "right", "home", "end", "return", "tab", "shift tab"
    void press(const std::string& key);

    // How much of the screen it covers while it is open, in pixels. Nothing on a desktop; with a height it tells of
    // its coming and going by the event "onKeyboardHeightChanged", and again when another field gets the focus.
    double height = 0;

private:
    friend class TextField;
    void tell(InputEvent::Phase phase);
    void close();
    void showHeight(double pixels);
    void pressReturn();
    void changeField(int step);

    Ref<TextField> field_;
    size_t cursor_ = 0;
    // When the cursor was put there. The app may cut what is too long; behind any other text of its own it stands at
    // the end.
    std::string written_;
    Millis moved_{0};
    Scope open_;
};
inline Service<Keyboard> keyboard;
