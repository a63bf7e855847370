#pragma once
#include <memory>
#include <string>

#include "platform/stage.h"

// A page of the web, loaded and drawn by the device. Its events come in the loop, never inside a call.
class WebPage {
public:
    static constexpr int cancelled = -999;  // another address takes its place, which counts as loaded
    static constexpr int lost = -1000;      // the system has ended its program, perhaps long after it had loaded
    struct Events {
        // errorCode 0: loaded; cancelled; lost; from 400 on: what HTTP says; others: no answer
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
    void show(bool shown);  // a page that is not shown rests, as it does below an alert and while the app is away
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
