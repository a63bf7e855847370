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
    Value teaser_, config_;
    double width_ = layoutManager->getActualSize().width, height_ = layoutManager->getActualSize().height;

    void init(const Params& params) override {
        teaser_ = params.as<Value>()["teaser"];
        config_ = teaser_["config"];
        root()->x = layoutManager->getCenterX();
        root()->y = layoutManager->getCenterY();
        root()->add<Darkener>();
        showWaitBlocker();
        auto splash = teaserPicture(teaser_, "info_splash");
        splash.width = 570, splash.height = 180;
        BulkRemoteImages::Options pictures{
            .images = {{"splash", splash}, {"button", teaserPicture(teaser_, "info_button")}},
            .onReady = [this](BulkRemoteImages& ready) { build(ready); },
            .onFailed = [] { uiManager->hideOverlay(); }};
        if (config_["closebutton"].isTrue()) pictures.images["close"] = teaserPicture(teaser_, "info_closebutton");
        root()->add<BulkRemoteImages>({}, pictures);
    }

    void build(BulkRemoteImages& pictures) {
        uiManager->hideWaitBlocker();
        Ref<Group> splash = root()->add<Group>(), panel = root()->add<Group>(), title = root()->add<Group>(),
                   texts = root()->add<Group>();
        splash->insert(pictures["splash"])->y = -90;
        fillSides(splash);
        panel->add<Shape>({.y = height_ / 4}, {.width = width_, .height = height_ / 2, .fill = panelFill()});
        title->add<Shape>({.y = 15}, {.width = width_, .height = 30, .fill = black.withAlpha(0.3)});
        addText(title, 15, "title",
            {.font = uiManager->getBoldFont(), .size = 15, .fill = {white, color("generic_title_color")}});
        addText(texts, 38, "info",
            {.font = uiManager->getBoldFont(), .size = 11, .fill = color("generic_description_color")});
        addText(texts, 75, "desc",
            {.font = uiManager->getRegularFont(),
                .size = 10,
                .fill = color("generic_description2_color"),
                .width = 0.76 * width_,
                .height = 52,
                .align = Align::center});
        addButtons(pictures);

        soundManager->playSFX(teaser_["slug"] == "present-hunter" ? "geschenkejagd" : "info_intro");
        drop(title, 0ms);
        drop(panel, 150ms);
        drop(texts, 150ms);
        drop(splash, 300ms);
    }

    Color color(const char* name) const { return hex2rgb(config_[name].text("ffffff")); }
    Fill panelFill() const {
        Fill fill(color("generic_bg_top_color"), color("generic_bg_bottom_color"));
        fill.kind = Fill::Kind::radial;
        fill.y = 0.1, fill.inner = 0.45, fill.outer = 0.95;
        fill.base = color("generic_bg_base_color");
        return fill;
    }

    // On wide screens the picture melts into the dark at both ends.
    void fillSides(const Ref<Group>& splash) const {
        constexpr double end = 285, soft = 60;
        Color dark = color("generic_bg_bottom_color");
        if (width_ <= 2 * end) return;
        for (int side : {-1, 1}) {
            splash->add<Shape>({.x = side * (end - soft / 2), .y = -90},
                {.width = soft, .height = 180, .fill = {dark.withAlpha(0), dark, side > 0 ? Side::right : Side::left}});
            splash->add<Shape>({.x = side * (end + soft), .y = -90}, {.width = 2 * soft, .height = 180, .fill = dark});
        }
    }

    void addText(const Ref<Group>& to, double y, const char* part, Text::Options look) {
        std::string stem = teaser_["textSlug"].text();
        look.text = _S("eventsystem." + (stem.empty() ? teaser_["slug"].text() : stem) + "_splash_" + part);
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
}  // namespace
