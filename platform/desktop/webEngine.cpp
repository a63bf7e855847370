#include "platform/desktop/webEngine.h"

#include <EGL/egl.h>
#include <gtk/gtk.h>
#include <webkit2/webkit2.h>

#include <algorithm>
#include <cmath>

#include "platform/alert.h"
#include "platform/desktop/glib.h"
#include "platform/screen.h"
#include "platform/scriptedWeb.h"

namespace {
// Pages hand texts to the app by appMessage(text). The channel itself lies in a world of its own and only in the page
// that is shown, so that what is framed in a page cannot speak in its name.
constexpr const char *forPages =
                         "window.appMessage = text => "
                         "dispatchEvent(new CustomEvent('appMessage', {detail: String(text)}));",
                     *forChannel =
                         "addEventListener('appMessage', "
                         "event => webkit.messageHandlers.app.postMessage(event.detail));"
                         "let hasScrolled;"  // then the finger has tapped nothing
                         "addEventListener('mousedown', () => hasScrolled = false, true);"
                         "addEventListener('scroll', () => hasScrolled = true, true);"
                         "addEventListener('click', event => {"
                         "  if (hasScrolled && event.detail) event.stopImmediatePropagation(), event.preventDefault();"
                         "}, true);",
                     *channelWorld = "app";
constexpr int silent = -1001, unreachable = -1004;
constexpr Millis patience = 20s;
constexpr double slack = 8;  // units a finger may stray and still tap

class DesktopPage : public WebPage {
    Events events_;
    LifeRef life_ = std::make_shared<Life>();
    GtkWidget* window_ = gtk_offscreen_window_new();
    WebKitWebView* view_;
    std::shared_ptr<PixelPicture> picture_ = std::make_shared<PixelPicture>();
    bool changed_ = false, failed_ = false;
    bool isBlank_ = true;  // hidden, or shown without having drawn anything yet
    long waiting_ = 0;     // the timer of a page of which nothing has come yet
    std::string shown_;    // the address whose page speaks; while another one is on its way that is not address()
    Point grip_, finger_;  // where it came down, and where it was when the page last followed it

    void tell(Callback<> f) {
        loop->post([life = life_, f = std::move(f)] {
            if (!life->over) f();
        });
    }
    void tellLoaded(const std::string& url, int errorCode) {
        tell([this, url, errorCode] { events_.loaded(url, errorCode); });
    }

    static WebKitUserContentManager* newChannel() {
        auto* manager = webkit_user_content_manager_new();
        auto add = [&](WebKitUserScript* script) {
            webkit_user_content_manager_add_script(manager, script);
            webkit_user_script_unref(script);
        };
        auto where = WEBKIT_USER_CONTENT_INJECT_TOP_FRAME;
        auto when = WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START;
        add(webkit_user_script_new(forPages, where, when, nullptr, nullptr));
        add(webkit_user_script_new_for_world(forChannel, where, when, channelWorld, nullptr, nullptr));
        webkit_user_content_manager_register_script_message_handler_in_world(manager, "app", channelWorld);
        return manager;
    }

    static void onMessage(WebKitUserContentManager*, WebKitJavascriptResult* result, gpointer self) {
        char* text = jsc_value_to_string(webkit_javascript_result_get_js_value(result));
        auto* page = static_cast<DesktopPage*>(self);
        page->tell([page, text = std::string(text), from = page->shown_] { page->events_.message(text, from); });
        g_free(text);
    }
    static void onLoad(WebKitWebView*, WebKitLoadEvent event, gpointer self) {
        auto* page = static_cast<DesktopPage*>(self);
        if (event == WEBKIT_LOAD_STARTED) page->expect();
        if (event == WEBKIT_LOAD_COMMITTED) page->arrived();
        if (event == WEBKIT_LOAD_FINISHED && !page->failed_) page->tellLoaded(page->address(), page->refusal());
    }
    void expect() {
        failed_ = false;
        loop->cancel(waiting_);
        waiting_ = loop->after(
            patience, [this] { giveUp(); }, life_);
    }
    void arrived() {
        loop->cancel(waiting_);
        shown_ = address();
        if (isBlank_) awaitPicture();  // the page before it no longer answers
        if (!refusal()) tell([this] { events_.arrived(); });
    }
    void giveUp() {
        failed_ = true;  // so the stop is not told as well, which would count as loaded
        tellLoaded(address(), silent);
        stop();
    }
    int refusal() const {  // the status of HTTP when it is one
        auto* resource = webkit_web_view_get_main_resource(view_);
        auto* response = resource ? webkit_web_resource_get_response(resource) : nullptr;
        int status = response ? int(webkit_uri_response_get_status_code(response)) : 0;
        return status >= 400 ? status : 0;
    }
    static gboolean onFailure(WebKitWebView*, WebKitLoadEvent, char* url, GError* error, gpointer self) {
        auto* page = static_cast<DesktopPage*>(self);
        loop->cancel(page->waiting_);
        if (std::exchange(page->failed_, true)) return true;  // it "finishes" all the same
        bool byApp = g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED);
        page->tellLoaded(url, byApp ? WebPage::cancelled : unreachable);
        return true;
    }
    static void onLoss(WebKitWebView*, WebKitWebProcessTerminationReason, gpointer self) {
        auto* page = static_cast<DesktopPage*>(self);
        loop->cancel(page->waiting_);
        page->failed_ = true;
        page->tellLoaded(page->address(), WebPage::lost);
    }
    // No finger reaches the engine's own boxes, and the page stands still below them. So what it says is the device's
    // alert, and what it asks is declined; but it may always be left.
    static gboolean onBox(WebKitWebView*, WebKitScriptDialog* box, gpointer self) {
        auto kind = webkit_script_dialog_get_dialog_type(box);
        if (kind == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM) webkit_script_dialog_confirm_set_confirmed(box, true);
        if (kind == WEBKIT_SCRIPT_DIALOG_ALERT)
            static_cast<DesktopPage*>(self)->tell([text = std::string(webkit_script_dialog_get_message(box))] {
                if (!alertIsOpen()) alert("", text);
            });
        return true;
    }
    // A link that asks for a window of its own opens here.
    static GtkWidget* onNewWindow(WebKitWebView* view, WebKitNavigationAction* action, gpointer) {
        webkit_web_view_load_request(view, webkit_navigation_action_get_request(action));
        return nullptr;
    }
    static gboolean onDamage(GtkWidget*, GdkEvent*, gpointer self) {
        static_cast<DesktopPage*>(self)->changed_ = true;
        loop->redraw();
        screen->hurry();
        return false;
    }

public:
    DesktopPage(WebKitWebContext* context, WebKitSettings* settings, double width, double height, Events events)
        : events_(std::move(events)) {
        GlibRef<WebKitUserContentManager> channel(newChannel());
        view_ = WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "web-context", context, "settings", settings,
            "user-content-manager", channel.get(), nullptr));
        g_signal_connect(channel.get(), "script-message-received::app", G_CALLBACK(onMessage), this);
        g_signal_connect(view_, "load-changed", G_CALLBACK(onLoad), this);
        g_signal_connect(view_, "load-failed", G_CALLBACK(onFailure), this);
        g_signal_connect(view_, "web-process-terminated", G_CALLBACK(onLoss), this);
        g_signal_connect(view_, "script-dialog", G_CALLBACK(onBox), this);
        g_signal_connect(view_, "create", G_CALLBACK(onNewWindow), nullptr);
        g_signal_connect(view_, "context-menu", G_CALLBACK(+[] { return true; }), nullptr);
        g_signal_connect(window_, "damage-event", G_CALLBACK(onDamage), this);
        gtk_container_add(GTK_CONTAINER(window_), GTK_WIDGET(view_));
        resize(width, height);
        gtk_widget_show_all(window_);
    }
    ~DesktopPage() override {
        life_->over = true;
        g_signal_handlers_disconnect_by_data(webkit_web_view_get_user_content_manager(view_), this);
        g_signal_handlers_disconnect_by_data(view_, this);
        g_signal_handlers_disconnect_by_data(window_, this);
        gtk_widget_destroy(window_);
    }

    void load(const std::string& url) override { webkit_web_view_load_uri(view_, url.c_str()); }
    void reload() override { webkit_web_view_reload(view_); }
    void stop() override { webkit_web_view_stop_loading(view_); }
    std::string address() const override {
        const char* url = webkit_web_view_get_uri(view_);
        return url ? url : "";
    }
    void call(const std::string& function) override {
        bool isName = std::all_of(
            function.begin(), function.end(), [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '.'; });
        if (!isName) return;
        std::string script = "typeof " + function + " === 'function' && void " + function + "()";
        webkit_web_view_evaluate_javascript(view_, script.c_str(), -1, nullptr, nullptr, nullptr, nullptr, nullptr);
    }

    void show(bool shown) override {
        if (shown == bool(gtk_widget_get_visible(GTK_WIDGET(view_)))) return;
        gtk_widget_set_visible(GTK_WIDGET(view_), shown);
        isBlank_ = true;
        if (shown) awaitPicture();
    }

    // A unit is a pixel of the page's own; it is drawn as finely as the screen shows it.
    void resize(double width, double height) override {
        picture_->unitWidth = width, picture_->unitHeight = height;
        webkit_web_view_set_zoom_level(view_, density());
        gtk_widget_set_size_request(GTK_WIDGET(view_), std::max(1, int(std::lround(width * density()))),
            std::max(1, int(std::lround(height * density()))));
    }

    void touch(const Touch& touch, Point inPage) override {
        GdkEventType kinds[] = {GDK_TOUCH_BEGIN, GDK_TOUCH_UPDATE, GDK_TOUCH_END, GDK_TOUCH_CANCEL};
        bool scrolls =
            touch.phase == Touch::moved && std::hypot(touch.x - touch.xStart, touch.y - touch.yStart) > slack;
        GdkEvent* event = newEvent(kinds[touch.phase], touch.time);
        event->touch.x = event->touch.x_root = inPage.x * density();
        event->touch.y = event->touch.y_root = inPage.y * density();
        event->touch.sequence = reinterpret_cast<GdkEventSequence*>(size_t(touch.id) + 1);
        event->touch.emulating_pointer = !scrolls;  // a mouse that leaves a list with its button down scrolls it back
        send(event);
        if (scrolls)
            scroll(touch.time, inPage);
        else if (touch.phase == Touch::began)
            grip_ = finger_ = inPage;
    }

    std::shared_ptr<Picture> picture() override {
        if (!isBlank_ && std::exchange(changed_, false)) copyPixels();
        return picture_->version ? picture_ : nullptr;
    }

private:
    // A hidden page loses its pixels: until it has drawn itself again, its last picture stands.
    void awaitPicture() {
        using Waiting = std::pair<LifeRef, DesktopPage*>;
        auto whenDrawn = [](GObject*, GAsyncResult*, gpointer sent) {
            std::unique_ptr<Waiting> waiting(static_cast<Waiting*>(sent));
            auto& [life, page] = *waiting;
            if (life->over || !gtk_widget_get_visible(GTK_WIDGET(page->view_))) return;
            page->isBlank_ = page->changed_ = false;
            gtk_widget_queue_draw(GTK_WIDGET(page->view_));
        };
        webkit_web_view_call_async_javascript_function(view_,
            "await new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn)))", -1, nullptr,
            nullptr, nullptr, nullptr, whenDrawn, new Waiting(life_, this));
    }

    static double density() { return stage->area.scale(); }

    GdkEvent* newEvent(GdkEventType kind, Millis time) {
        GdkEvent* event = gdk_event_new(kind);
        auto* pointer = gdk_seat_get_pointer(gdk_display_get_default_seat(gdk_display_get_default()));
        event->any.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(GTK_WIDGET(view_))));
        gdk_event_set_device(event, pointer);
        gdk_event_set_source_device(event, pointer);
        (kind == GDK_SCROLL ? event->scroll.time : event->touch.time) = guint32(time.count());
        return event;
    }
    void send(GdkEvent* event) {
        gtk_widget_event(GTK_WIDGET(view_), event);
        gdk_event_free(event);
    }
    // What the finger came down on follows it, also beyond its own edge. The engine knows steps of a wheel, which are
    // longer on a large page, and drops parts of a pixel: they are left for the next move.
    void scroll(Millis time, Point finger) {
        auto follow = [](double& from, double to, double side) {
            double pixels = std::trunc((from - to) * density());
            from -= pixels / density();
            return 1.001 * pixels / std::floor(std::pow(side * density(), 2 / 3.));
        };
        GdkEvent* event = newEvent(GDK_SCROLL, time);
        event->scroll.x = grip_.x * density();
        event->scroll.y = grip_.y * density();
        event->scroll.direction = GDK_SCROLL_SMOOTH;
        event->scroll.delta_x = follow(finger_.x, finger.x, picture_->unitWidth);
        event->scroll.delta_y = follow(finger_.y, finger.y, picture_->unitHeight);
        send(event);
    }
    void copyPixels() {
        cairo_surface_t* drawn = gtk_offscreen_window_get_surface(GTK_OFFSCREEN_WINDOW(window_));
        if (!drawn) return;
        int columns = gtk_widget_get_allocated_width(window_), rows = gtk_widget_get_allocated_height(window_);
        auto& picture = *picture_;
        picture.columns = columns, picture.rows = rows;
        picture.pixels.resize(size_t(columns) * size_t(rows));
        auto* bytes = reinterpret_cast<unsigned char*>(picture.pixels.data());
        cairo_surface_t* image =
            cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, columns, rows, columns * 4);
        cairo_t* copier = cairo_create(image);
        cairo_set_operator(copier, CAIRO_OPERATOR_SOURCE);
        cairo_set_source_surface(copier, drawn, 0, 0);
        cairo_paint(copier);
        cairo_destroy(copier);
        cairo_surface_finish(image);
        cairo_surface_destroy(image);
        for (auto& pixel : picture.pixels)  // from B G R A; pages are opaque
            pixel = (pixel & 0xff) << 16 | (pixel & 0xff00) | (pixel >> 16 & 0xff) | 0xff000000;
        ++picture.version;
    }
};

class DesktopWeb : public WebEngine {
    GlibRef<WebKitWebsiteDataManager> kept_;
    GlibRef<WebKitWebContext> context_{webkit_web_context_new_with_website_data_manager(kept_.get())};
    GlibRef<WebKitSettings> settings_{webkit_settings_new()};

public:
    explicit DesktopWeb(const std::string& folder)
        : kept_(webkit_website_data_manager_new(
              "base-data-directory", folder.c_str(), "base-cache-directory", folder.c_str(), nullptr)) {
        webkit_settings_set_hardware_acceleration_policy(settings_.get(), WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
        webkit_settings_set_enable_smooth_scrolling(settings_.get(), false);  // pages follow the finger at once
    }
    std::unique_ptr<WebPage> open(double width, double height, WebPage::Events events) override {
        return std::make_unique<DesktopPage>(context_.get(), settings_.get(), width, height, std::move(events));
    }
};

std::unique_ptr<WebEngine> startEngine(const std::string& folder) {
    gdk_set_allowed_backends("x11");
    if (!gtk_init_check(nullptr, nullptr)) return std::make_unique<ScriptedWeb>();
    return std::make_unique<DesktopWeb>(folder);
}

// The engine takes as long to start as the rest of the app, so it does for the first page only.
class WebOnDemand : public WebEngine {
    std::string folder_;
    std::unique_ptr<WebEngine> engine_;

public:
    explicit WebOnDemand(const std::string& folder) : folder_(folder) {}
    std::unique_ptr<WebPage> open(double width, double height, WebPage::Events events) override {
        if (!engine_) start();
        return engine_->open(width, height, std::move(events));
    }

private:
    // It takes the window's drawing context away.
    void start() {
        EGLDisplay display = eglGetCurrentDisplay();
        EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
        EGLContext context = eglGetCurrentContext();
        engine_ = startEngine(folder_);
        if (context != EGL_NO_CONTEXT) eglMakeCurrent(display, surface, surface, context);
    }
};
}  // namespace

std::unique_ptr<WebEngine> openWebEngine(const std::string& folder) { return std::make_unique<WebOnDemand>(folder); }
