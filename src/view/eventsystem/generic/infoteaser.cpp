#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/touchButtons.h"

namespace {
// A page about an event: a picture above, what it is about below, and a button that leads there.
class InfoTeaser : public Overlay {
public:
    InfoTeaser() = default;

protected:
    // What the pages of some events do in another way.
    struct Style {
        const char *sound = "info_intro", *texts = "_splash_";
        double band = 0.3, lower = 0, roomForMore = 52;  // darkness behind the title; place and height of the texts
        bool isWide = false;                             // the picture grows with the screen
        bool hasWords = true;                            // the picture, in several languages
        bool mayBorrowTexts = true;                      // of the event that the service names
    };
    explicit InfoTeaser(const Style& style) : style_(style) {}
    virtual void addPictures(std::map<std::string, RemoteSourceImage::Options>&) {}
    virtual void dress(BulkRemoteImages&, const Ref<Group>& /*splash*/, const Ref<Group>& /*title*/) {}

    Value teaser_, config_;
    double width_ = layoutManager->getActualSize().width, height_ = layoutManager->getActualSize().height;

private:
    Style style_;

    void init(const Params& params) override {
        teaser_ = params.as<Value>()["teaser"];
        config_ = teaser_["config"];
        root()->x = layoutManager->getCenterX();
        root()->y = layoutManager->getCenterY();
        root()->add<Darkener>();
        auto splash = teaserPicture(style_.hasWords ? teaser_ : Value{{"slug", teaser_["slug"]}}, "info_splash");
        splash.width = 570, splash.height = 180;
        BulkRemoteImages::Options pictures{
            .images = {{"splash", splash}, {"button", teaserPicture(teaser_, "info_button")}},
            .onReady = awaited([this](BulkRemoteImages& ready) { build(ready); }),
            .onFailed = [] {
                uiManager->showBadConnectionLayer();
                uiManager->hideOverlay();
            }};
        if (config_["closebutton"].isTrue()) pictures.images["close"] = teaserPicture(teaser_, "info_closebutton");
        addPictures(pictures.images);
        root()->add<BulkRemoteImages>({}, pictures);
    }

    void build(BulkRemoteImages& pictures) {
        Ref<Group> splash = root()->add<Group>(), panel = root()->add<Group>(), title = root()->add<Group>(),
                   texts = root()->add<Group>();
        auto picture = splash->insert(pictures["splash"]);
        picture->xScale = picture->yScale = std::max({1.0, style_.isWide ? width_ / 570 : 0, height_ / 360});
        picture->y = -90 * picture->yScale;
        if (!style_.isWide) fillSides(splash);
        panel->add<Shape>({.y = height_ / 4}, {.width = width_, .height = height_ / 2, .fill = panelFill()});
        title->add<Shape>({.y = 15}, {.width = width_, .height = 30, .fill = black.withAlpha(style_.band)});
        addText(title, 15, "title", {.font = boldFont, .size = 15, .fill = {white, textColor("generic_title_color")}});
        addText(texts, 41 + style_.lower, "info",
            {.font = boldFont, .size = 13, .fill = textColor("generic_description_color")});
        addText(texts, 81 + style_.lower, "desc",
            {.font = regularFont,
                .size = 13,
                .fill = textColor("generic_description2_color"),
                .width = 0.88 * width_,
                .height = style_.roomForMore,
                .align = Align::center});
        addButtons(pictures);

        dress(pictures, splash, title);
        soundManager->playWhile(*this, style_.sound);
        drop(title, 0ms);
        drop(panel, 150ms);
        drop(texts, 150ms);
        drop(splash, 300ms);
    }

    // Letters are white and the panel is black where the service names no colour that can be read.
    Color color(const char* name, Color otherwise) const {
        std::string hex = config_[name].text();
        if (hex.starts_with('#')) hex.erase(0, 1);
        bool isColor = hex.size() == 6 && hex.find_first_not_of("0123456789abcdefABCDEF") == hex.npos;
        return isColor ? hex2rgb(hex) : otherwise;
    }
    Color textColor(const char* name) const { return color(name, white); }
    Fill panelFill() const {
        Fill fill(color("generic_bg_top_color", black), color("generic_bg_bottom_color", black));
        fill.kind = Fill::Kind::radial;
        fill.y = 0.1, fill.inner = 0.45, fill.outer = 0.95;
        fill.base = color("generic_bg_base_color", black);
        return fill;
    }

    // On wide screens the picture melts into the dark at both ends.
    void fillSides(const Ref<Group>& splash) const {
        constexpr double end = 285, soft = 60;
        Color dark = color("generic_bg_bottom_color", black);
        if (width_ <= 2 * end) return;
        for (int side : {-1, 1}) {
            splash->add<Shape>({.x = side * (end - soft / 2), .y = -90},
                {.width = soft, .height = 180, .fill = {dark.withAlpha(0), dark, side > 0 ? Side::right : Side::left}});
            splash->add<Shape>({.x = side * (end + soft), .y = -90}, {.width = 2 * soft, .height = 180, .fill = dark});
        }
    }

    void addText(const Ref<Group>& to, double y, const char* part, Text::Options look) {
        std::string stem = style_.mayBorrowTexts ? teaser_["textSlug"].text() : "";
        std::string key = "eventsystem." + (stem.empty() ? teaser_["slug"].text() : stem) + style_.texts + part;
        if (!localizationManager->hasText(key)) return;  // the event is newer than the texts
        look.text = _S(key);
        look.shadow = 0.8;
        to->add<Text>({.y = y}, look);
    }

    void addButtons(BulkRemoteImages& pictures) {
        auto add = [&](const char* name, Callback<> onTap, Millis delay) {
            Ref<Object> picture = pictures[name];
            auto button = root()->add<TouchGroupButton>({.alpha = 0}, {.display = picture, .onTap = onTap});
            to(button, {.alpha = 1}, {.time = 500ms, .delay = delay, .easing = outQuad});
            return button;
        };
        auto go = add(
            "button", [this] { leave(config_["button_action"]); }, 800ms);
        go->y = (height_ - go->height()) / 2 - 5;
        if (!config_["closebutton"].isTrue()) return;
        auto close = add(
            "close", [this] { leave({}); }, 500ms);
        close->x = (width_ - close->width()) / 2 - 5;
        close->y = (close->height() - height_) / 2 + 5;
    }

    void drop(const Ref<Object>& part, Millis delay) {
        from(part, {.y = part->y - height_}, {.time = 1000ms, .delay = delay, .easing = outBack});
    }

    // Closed first: the action may open another overlay.
    void leave(const Value& action) {
        uiManager->hideOverlay();
        if (action) teaserAction(action)();
    }
};
const ViewModule<InfoTeaser> module{"src.view.eventsystem.generic.infoteaser"};

struct PresentHunt : InfoTeaser {
    PresentHunt() : InfoTeaser({.sound = "geschenkejagd", .mayBorrowTexts = false}) {}
};
const ViewModule<PresentHunt> presentHunt{"src.view.eventsystem.present-hunter.infoteaser"};

// Its headline is a picture over the tree, with a ribbon along the title.
struct Christmas : InfoTeaser {
    Christmas()
        : InfoTeaser({.sound = "xmas2016_intro",
              .texts = "_mobile_splash_",
              .band = 0,
              .lower = 9,
              .roomForMore = 56,
              .isWide = true,
              .hasWords = false,
              .mayBorrowTexts = false}) {}

    void addPictures(std::map<std::string, RemoteSourceImage::Options>& pictures) override {
        pictures["headline"] = teaserPicture(teaser_, "info_splash_text");
    }

    void dress(BulkRemoteImages& pictures, const Ref<Group>& splash, const Ref<Group>& title) override {
        soundManager->stopAll();
        auto headline = splash->insert(pictures["headline"]);
        static_cast<Place&>(*headline) = {.y = -80, .xScale = 5, .yScale = 5, .alpha = 0};
        to(headline, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 700ms, .delay = 1s, .easing = outBack});
        auto line = assetManager->getImageRectAdd(title, "xmas2016Teaser/superteaser_display/line", {.y = 25});
        line->resize(std::max(width_, line->width()), line->height());
        auto ribbon = assetManager->getImageRectAdd(
            title, "xmas2016Teaser/superteaser_display/ribbon", {.y = 25, .rotation = 30, .xScale = 2, .yScale = 2});
        ribbon->x = (ribbon->width() - width_) / 2;
        to(ribbon, {.rotation = 0, .xScale = 1, .yScale = 1}, {.time = 1s, .delay = 500ms, .easing = outElastic});
        line->toBack();
    }
};
const ViewModule<Christmas> christmas{"src.view.eventsystem.xmas2016.infoteaser"};
}  // namespace
