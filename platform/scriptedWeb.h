#pragma once
#include <vector>

#include "platform/webView.h"

// Web pages without a web: keeps what the app did with each, and a test plays the page. Where no engine can run, pages
// at least report that they have loaded.
class ScriptedWeb : public WebEngine {
public:
    class Page : public WebPage {
    public:
        std::vector<std::string> loads, calls;
        std::vector<Point> taps;
        double width, height;
        bool isShown = true;

        Page(ScriptedWeb& web, double width, double height, Events events)
            : width(width), height(height), web_(&web), events_(std::move(events)) {
            web.pages.push_back(this);
        }
        ~Page() override {
            life_->over = true;
            if (web_) std::erase(web_->pages, this);
        }
        // What a real page would tell the app.
        void arrive() {
            tell([this] { events_.arrived(); });
        }
        void finish(int errorCode = 0) {
            if (!errorCode) arrive();
            tell([this, url = address(), errorCode] { events_.loaded(url, errorCode); });
        }
        void send(const std::string& text) {
            tell([this, text] { events_.message(text, address()); });
        }

        void load(const std::string& url) override {
            loads.push_back(url);
            if (web_ && web_->loadsAtOnce) finish();
        }
        void reload() override { load(address()); }
        void stop() override {}
        std::string address() const override { return loads.empty() ? "" : loads.back(); }
        void call(const std::string& function) override { calls.push_back(function); }
        void show(bool shown) override { isShown = shown; }
        void resize(double w, double h) override { width = w, height = h; }
        void touch(const Touch& touch, Point inPage) override {
            if (touch.phase == Touch::ended) taps.push_back(inPage);
        }
        // A plain area: what the page covers cannot be seen.
        std::shared_ptr<Picture> picture() override {
            static const auto plain = [] {
                auto area = std::make_shared<PixelPicture>();
                area->unitWidth = area->unitHeight = area->columns = area->rows = 1;
                area->pixels = {0xffe8eef0};
                area->version = 1;
                return area;
            }();
            return plain;
        }

    private:
        void tell(Callback<> f) {
            loop->post([life = life_, f] {
                if (!life->over) f();
            });
        }
        friend class ScriptedWeb;
        ScriptedWeb* web_;  // none once it is gone
        Events events_;
        LifeRef life_ = std::make_shared<Life>();
    };

    bool loadsAtOnce = true;
    std::vector<Page*> pages;  // open ones, the oldest first
    ~ScriptedWeb() override {
        for (auto* page : pages) page->web_ = nullptr;
    }
    std::unique_ptr<WebPage> open(double width, double height, WebPage::Events events) override {
        return std::make_unique<Page>(*this, width, height, std::move(events));
    }
};
