#pragma once
#include <string>
#include <vector>

#include "platform/stage.h"

// What the device itself shows above the app.

// Never blocks. It can only be left by a button, "OK" when none is given; several wait for one another. chosen counts
// from 1.
void alert(const std::string& title, const std::string& message = "", const std::vector<std::string>& buttons = {},
    Callback<int> chosen = {});
Ref<Object> openAlert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
    Callback<int> chosen);                // one that may be closed again
void closeAlert(const Ref<Object>& one);  // without an answer
void closeAlerts();                       // all of them
bool alertIsOpen();

struct InputEvent {
    enum Phase { began, editing, ended, submitted, enter } phase;  // enter: a new line in a text box
    std::string text;
};

// A field for typing. It follows its group, the stage's shift and their visibility, but lies above all drawn objects.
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
    bool liesOnTop() const override { return true; }
    bool hasFocus() const;
    void focus();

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
    double textTop() const;
    void putCursor(Point at);

    double width_ = 0, height_ = 0;
    Point scroll_;  // so that the cursor stays in sight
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
    void press(const std::string& key);  // "backspace", "delete", "left", "right", "home", "end", "return", "tab"

    // How much of the screen it covers while it is open, in pixels. Nothing on a desktop; with a height it tells of
    // its coming and going by the event "onKeyboardHeightChanged", and again when another field gets the focus.
    double height = 0;

private:
    friend class TextField;
    void tell(InputEvent::Phase phase);
    void close();
    void showHeight(double pixels);
    void pressReturn();
    void goToNextField();

    Ref<TextField> field_;
    size_t cursor_ = 0;
    std::string written_;  // when the cursor was put there; behind a text that the app has changed it stands at the end
    Millis moved_{0};
    Scope open_;
};
inline Service<Keyboard> keyboard;

// A page of the web, loaded and drawn by the device. Its events come in the loop, never inside a call.
class WebPage {
public:
    static constexpr int cancelled = -999;  // another address takes its place, which counts as loaded
    struct Events {
        // errorCode 0: loaded; cancelled; from 400 on: what HTTP says; others: no answer
        Callback<const std::string& /*url*/, int /*errorCode*/> loaded = {};
        Callback<> arrived = {};  // the first of a page that can be shown
        Callback<const std::string& /*text*/, const std::string& /*address of the page*/> message = {};
    };
    virtual ~WebPage() = default;  // no event comes after that
    virtual void load(const std::string& url) = 0;
    virtual void reload() = 0;
    virtual void stop() = 0;
    virtual std::string address() const = 0;
    virtual void call(const std::string& function) = 0;  // of the page, without arguments
    virtual void show(bool shown) = 0;                   // it is told so; one that is not shown draws nothing
    virtual void resize(double width, double height) = 0;
    virtual void touch(const Touch& touch, Point inPage) = 0;
    virtual std::shared_ptr<Picture> picture() = 0;  // as it looks now
};

class WebEngine {
public:
    virtual ~WebEngine() = default;
    virtual std::unique_ptr<WebPage> open(double width, double height, WebPage::Events events) = 0;
};
inline Service<WebEngine> webEngine;

// Shows a page above everything drawn. Moving it, also off the screen, does not stop the page.
class WebView : public Object {
    double width_ = 0, height_ = 0;
    std::unique_ptr<WebPage> page_;  // none once it is removed
    Image shown_;
    bool isShown_ = true, isAway_ = false;  // away: with the whole app
    Scope system_;

public:
    struct Options {
        double width = 0, height = 0;
        Callback<const std::string& /*url*/, int /*errorCode*/> onLoaded = {};
        Callback<> onArrived = {};
        Callback<const std::string&, const std::string&> onMessage = {};  // text, address of the page
    };
    WebView() = default;
    explicit WebView(const Options& o);
    void load(const std::string& url);
    void reload();
    void stop();
    void call(const std::string& function);  // of the page, without arguments
    void show(bool shown);                   // a page that is not shown rests, as it does while the app is away
    std::string address() const;
    std::shared_ptr<Picture> picture() const;  // the page as it looks now; none before there is anything to see
    double width() const override { return width_; }
    double height() const override { return height_; }
    void resize(double width, double height) override;
    bool liesOnTop() const override { return true; }
    void draw(Painter& painter) override;

protected:
    void onRemove() override;
};

// The player's photos: gives a picture file, or nothing.
class PhotoLibrary {
public:
    virtual ~PhotoLibrary() = default;
    virtual void pick(const Box& beside, Callback<const std::string& /*file*/> done) = 0;
};
inline Service<PhotoLibrary> photoLibrary;  // absent: not available
