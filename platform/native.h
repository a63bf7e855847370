#pragma once
#include <string>
#include <vector>

#include "platform/stage.h"

// What the device itself shows above the app.

// Never blocks. It can only be left by a button; several wait for one another. chosen counts from 1.
void alert(const std::string& title, const std::string& message = "", const std::vector<std::string>& buttons = {},
           Callback<int> chosen = {});
void closeAlerts();  // without an answer

struct InputEvent {
    enum Phase { began, editing, ended, submitted, enter } phase;
    std::string text;
};

// A field for typing. It follows its group, the stage's shift and their visibility, but lies above all drawn objects.
class TextField : public Object {
    double width_ = 0, height_ = 0;

public:
    struct Options {
        double width = 120, height = 24;
        std::string text = {}, placeholder = {};
        std::string font = "Lato-Regular";
        double size = 12;
        Color color = black;
        Align align = Align::left;
        bool background = true, secure = false, lines = false;  // lines: a text box
        std::string keyboard = "default";                       // "default", "number", "email"
        std::string returnKey = "default";                      // "default", "done"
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

protected:
    void onRemove() override;
};

// What is typed goes to the field that has the focus.
class Keyboard {
public:
    void focus(const Ref<TextField>& field);  // none closes the keyboard
    const Ref<TextField>& focused() const { return field_; }
    size_t cursor() const { return cursor_; }  // in characters
    void type(const std::string& text);
    void press(const std::string& key);  // "backspace", "delete", "left", "right", "home", "end", "return", "tab"

private:
    Ref<TextField> field_;
    size_t cursor_ = 0;
};
inline Service<Keyboard> keyboard;

// A page of the web, loaded and drawn by the device.
class WebPage {
public:
    struct Events {
        // errorCode 0: loaded; -999: cancelled, which counts as loaded
        Callback<const std::string& /*url*/, int /*errorCode*/> loaded = {};
        Callback<const std::string& /*text*/, const std::string& /*address of the page*/> message = {};
    };
    virtual ~WebPage() = default;
    virtual void load(const std::string& url) = 0;
    virtual void reload() = 0;
    virtual void stop() = 0;
    virtual std::string address() const = 0;
    virtual void call(const std::string& function) = 0;  // of the page, without arguments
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
    std::unique_ptr<WebPage> page_;

public:
    struct Options {
        double width = 0, height = 0;
        Callback<const std::string&, int> onLoaded = {};
        Callback<const std::string&, const std::string&> onMessage = {};  // text, address of the page
    };
    WebView() = default;
    explicit WebView(const Options& o);
    WebPage& page() const { return *page_; }
    double width() const override { return width_; }
    double height() const override { return height_; }
    void resize(double width, double height) override;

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
