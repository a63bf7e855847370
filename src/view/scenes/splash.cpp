#include "platform/device.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/teaserView.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Covers the app while it starts and while the player logs in.
class Splash : public Overlay, public ShowsProgress, public ShowsLoginFallback, public TakesBackKey {
    Ref<Group> content_, wall_, art_, logo_, fallbackHost_;
    Ref<Image> empty_, full_, shine_, pointer_;
    Ref<Clip> filled_;  // its right half is the part of the bar that is full
    Ref<Text> status_;
    std::shared_ptr<View> teaser_, fallback_;
    double progress_ = 0;
    long filling_ = 0, pointing_ = 0;

    void init(const Params&) override {
        root_->x = layoutManager->getCenterX();
        root_->y = layoutManager->getCenterY();
        content_ = root_->add<Group>();
        fallbackHost_ = root_->add<Group>();

        wall_ = content_->add<Group>();
        wall_->swallowTouches();
        layoutManager->fillScreen(*assetManager->getImageRectAdd(wall_, "background/background"));
        art_ = content_->add<Group>();
        assetManager->getImageRectAdd(art_, "splashscreen/splash");
        logo_ = content_->add<Group>();
        assetManager->getImageRectAdd(logo_, themeManager->getLogoTheme(deviceConfig->getDeviceLocale()), {.y = 45});
        buildBar();
        updateProgressBar(0);

        showSeason();
        listen(seasonEventManager->changeListener, "background_theme_change_splash", [this] { showSeason(); });
        showTeaser();
        listen(eventManager->updates, "splashteaser_listener", [this] { showTeaser(); });
        addHelpButton();
        assetHdLoadManager->setProgressCallbackFunc(owned([this](const PackageProgress& now) { showDownload(now); }));
        onEnd([this] {
            assetHdLoadManager->setProgressCallbackFunc({});
            hideFallbackLogin();
            if (teaser_) teaser_->close(teaser_);
        });
        every(1900ms, [this] { shine(); });
    }

    void addHelpButton() {
        auto button = content_->add<TouchGroupButton>(
            {}, {.picture = "splashscreen/help_btn2", .onTap = [] { gameManager->openHelpSupport(); }});
        auto [width, height] = layoutManager->getActualSize();
        button->x = width / 2 - button->width() / 2 - 3;
        button->y = height / 2 - button->height() / 2 - 3;
    }

    void buildBar() {
        empty_ = assetManager->getImageRectAdd(content_, "splashscreen/bar_empty", {.y = 130});
        status_ = content_->add<Text>({.x = 1, .y = 111}, {.font = boldFont, .size = 14, .fill = hex2rgb("ffd8a9")});
        full_ = assetManager->getImageRect("splashscreen/bar_full");
        filled_ = content_->add<Clip>({.x = -full_->width() / 2, .y = 130}, {.height = full_->height()});
        filled_->insert(full_);
        shine_ = assetManager->getImageRectAdd(filled_, "splashscreen/bar_effect");
        for (auto& part : {full_, shine_}) {
            part->anchorX = 0;
            part->y = -0.5;
        }
        shine_->alpha = 0;
        pointer_ =
            assetManager->getImageRectAdd(content_, "splashscreen/bar_pointer", {.x = filled_->x - 5, .y = 129.5});
        if (device->info.preciseShaders) empty_->filter = full_->filter = {Filter::exposure};
    }

    void updateProgressBar(double part) override {
        status_->text = "";  // of a download that may have broken off
        progress_ = part;
        cancel(filling_);
        cancel(pointing_);
        double width = 2 * full_->width() * part, tip = filled_->x + full_->width() * part - 10;
        pointer_->visible = part > 0.01;
        if (part <= 0.01) {
            filled_->resize(width, filled_->height());
            pointer_->x = tip;
            return;
        }
        filling_ = to(filled_, {.width = width}, {.time = 300ms, .easing = outCirc});
        pointing_ = to(pointer_, {.x = tip}, {.time = 300ms, .easing = outCirc});
    }

    // A light runs along the bar and flares up where the filled part ends.
    void shine() {
        constexpr Millis wait = 1000ms, run = 800ms;
        Millis arrives = wait + Millis(long(double(run.count()) * progress_));
        motions->cancel(shine_);
        shine_->x = 0;
        shine_->alpha = 0.2;
        shine_->xScale = shine_->yScale = 0.8;
        to(shine_, {.alpha = 0.8}, {.time = 50ms, .delay = wait});
        to(shine_, {.x = full_->width() - 10}, {.time = run, .delay = wait});
        to(shine_, {.xScale = 1.3, .yScale = 1.5, .alpha = 1}, {.time = 200ms, .delay = arrives});
        flash(full_, 0.75, wait + run / 2);
        flash(empty_, 0.4, wait + run / 2);
        to(pointer_, {.xScale = 1.2, .yScale = 1.5}, {.time = 400ms, .delay = arrives - 200ms});
        to(pointer_, {.xScale = 1, .yScale = 1}, {.time = 400ms, .delay = arrives + 200ms});
    }
    void flash(const Ref<Image>& bar, double exposure, Millis at) {
        to(bar, {.filter = exposure}, {.time = 200ms, .delay = at - 150ms});
        to(bar, {.filter = 0}, {.time = 200ms, .delay = at + 150ms});
    }

    void showDownload(const PackageProgress& now) {
        switch (now.step) {
            case PackageProgress::download:
                updateProgressBar(now.expected > 0 ? now.bytes / now.expected : 0);
                status_->text = _S("login.load_hd_graphics");
                break;
            case PackageProgress::unzip:
                updateProgressBar(0);
                status_->text = _S("login.prepare_hd_graphics");
                break;
            case PackageProgress::finished:
                updateProgressBar(0);
                break;
            default:
                break;
        }
    }

    void showSeason() {
        if (!seasonEventManager->eventActive() || !seasonEventManager->loaded()) return;
        if (std::string picture = seasonEventManager->getBackground(); !picture.empty()) {
            auto former = wall_->children();
            wall_->add<RemoteSourceImage>({}, {.url = picture, .cdn = true, .onLoaded = [former](auto& season) {
                                                   layoutManager->fillScreen(*season.getImage());
                                                   for (auto& object : former) object->removeSelf();
                                               }});
        }
        replace(art_, seasonEventManager->getLogoBg(), 0);
        replace(logo_, seasonEventManager->getLogo(), 59);
    }
    // Of a running event.
    void showTeaser() {
        Value entry = eventManager->getSplashSceneTeaser();
        if (teaser_ || !entry) return;
        auto teaser = makeTeaserView(entry["teaser"], "splashteaser");
        if (!teaser) return;
        teaser_ = teaser;
        content_->insert(teaser->root());
        teaser->init(entry);
    }

    void replace(const Ref<Group>& layer, const Ref<Image>& picture, double y) {
        if (!picture) return;
        layer->clear();
        layer->insert(picture)->y = y;
    }

    void showLoginFallback(const LoginFallbackVO& data) override {
        hideFallbackLogin();
        auto panel = makeView<Overlay>("src.view.scenes.splash.loginFallback");
        if (!panel) return;
        fallback_ = panel;
        fallbackHost_->insert(panel->root());
        panel->init(data);
        updateProgressBar(0);
    }
    void hideFallbackLogin() override {
        if (auto panel = std::exchange(fallback_, nullptr)) panel->close(panel);
    }
    void onBackKey() override {
        if (auto* panel = dynamic_cast<TakesBackKey*>(fallback_.get())) panel->onBackKey();
    }
};
const ViewModule<Splash> module{sceneNames::splash};
}  // namespace
