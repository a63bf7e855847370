
#include "platform/webView.h"

#include <set>

#include "platform/alert.h"
#include "platform/device.h"

void WebView::resize(double width, double height) {
    width_ = width, height_ = height;
    if (page_) page_->resize(width, height);
}

WebView::WebView(const Options& o) : width_(o.width), height_(o.height) {
    if (webEngine)
        page_ =
            webEngine->open(width_, height_, {.loaded = o.onLoaded, .arrived = o.onArrived, .message = o.onMessage});
    onTap = [] {};  // what lies below feels nothing of a page
    // A page may come under a finger. What that one does then has no beginning, which web engines do not survive.
    onTouch = [this, fingers = std::set<int>()](const Touch& touch) mutable {
        if (touch.phase == Touch::began) fingers.insert(touch.id);
        if (!fingers.contains(touch.id)) return;
        if (touch.phase == Touch::ended || touch.phase == Touch::cancelled) fingers.erase(touch.id);
        Point at = contentToLocal({touch.x, touch.y});
        if (page_) page_->touch(touch, {at.x - box().x, at.y - box().y});
    };
    system_.listen(stage->alerts, [this] { show(isShown_); });
    if (device)
        system_.listen(device->system, [this](SystemEvent event) {
            if (event != SystemEvent::suspend && event != SystemEvent::resume) return;
            isAway_ = event == SystemEvent::suspend;
            show(isShown_);
        });
}

void WebView::onRemove() {
    system_.end();
    page_.reset();
    Object::onRemove();
}

void WebView::load(const std::string& url) {
    if (page_) page_->load(url);
}
void WebView::reload() {
    if (page_) page_->reload();
}
void WebView::stop() {
    if (page_) page_->stop();
}
void WebView::call(const std::string& function) {
    if (page_) page_->call(function);
}
void WebView::show(bool shown) {
    isShown_ = shown;
    if (page_) page_->show(isShown_ && !isAway_ && !alertIsOpen());
}
std::string WebView::address() const { return page_ ? page_->address() : ""; }
std::shared_ptr<Picture> WebView::picture() const { return page_ ? page_->picture() : nullptr; }

void WebView::draw(Painter& painter) {
    shown_.picture = picture();
    shown_.anchorX = anchorX, shown_.anchorY = anchorY;
    shown_.resize(width_, height_);
    if (shown_.picture) painter.draw(shown_);
}
