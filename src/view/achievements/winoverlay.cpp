#include "src/manager/achievementManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/facebookShareManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr const char* name = "src.view.achievements.winoverlay";

// An achievement has reached its next stage, which pays chips. One after the other until none waits. Who was on the way
// to the profile, {opener: "profile"}, gets there once it is paid.
class AchievementWon : public Overlay, public OutlastsAbsence {
    Value achievement_, about_;
    Ref<AnimatedCoinStackLayer> layer_;

    void init(const Params& params) override {
        about_ = params.as<Value>();
        achievement_ = achievementManager->getNextCollectableAchievement();
        if (!achievement_) return uiManager->hideOverlay();
        CoinStackLayerOptionsVO options{.header = buildHeader(),
            .bonusChips = achievement_["rewards"]["chips"].number(0),
            .delay = 100ms,
            .phase2YShift = -5,
            .headerBelowScore = true};
        if (facebookShareManager::isFeatureAvailable()) options.onFacebookShare = [this] { share(); };
        options.onBeforeMoveStackToWallet = [this] {
            achievementManager->collect(achievement_, owned([this](bool paid) {
                if (paid) return layer_->moveStackToWallet();
                uiManager->tellRefusal();
                about_ = {};
                goOn();
            }));
        };
        options.onStackMovedToWallet = [this] { goOn(); };
        layer_ = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(), options);
    }

    void goOn() {
        if (achievementManager->hasCollectables()) return uiManager->showOverlay(name, about_, {.force = true});
        layer_->fadeOut([about = about_] {
            uiManager->hideOverlay();
            if (about["opener"] == "profile") uiManager->showOverlay("src.view.profile.profile");
        });
    }

    std::string medal() const { return "achievements/achievement-" + achievement_["configId"].text(); }

    void share() const {
        std::string title = capitals(achievement_["title"].text());
        facebookShareManager::shareWithFacebook(
            {.description = _S("achievements.completed") + " " + title + " - " + achievement_["description"].text(),
                .picture = cdnManager->createUrlWithoutParam(medal() + "@4x.png")});
    }

    Ref<Group> buildHeader() {
        Ref<Group> header = std::make_shared<Group>();
        auto art = header->add<Group>({.y = -24, .xScale = 0.72, .yScale = 0.72});
        auto fireworks = assetManager->getImageRectAdd(art, "achievements/fireworks");
        assetManager->getImageRectAdd(art, "achievements/circle");
        auto star = art->add<Group>({.y = -8});
        assetManager->getImageRectAdd(star, "achievements/star");
        star->add<RemoteSourceImage>(
            {.y = 4, .xScale = 1.5, .yScale = 1.5}, {.art = medal(), .width = 35, .height = 35});
        rise(assetManager->getImageRectAdd(art, "achievements/sparkles_bottom"), {-100, 2500ms}, {-30, 800ms});
        rise(assetManager->getImageRectAdd(art, "achievements/sparkles_top"), {-25, 4500ms}, {-25, 1200ms});

        header->add<Shape>({.y = 65},
            {.width = 270,
                .height = 62,
                .radius = 12,
                .fill = {themeManager->getDesignById("achievement_bg_gradient_color_top"),
                    themeManager->getDesignById("achievement_bg_gradient_color_bottom")},
                .stroke = hex2rgb("ffcf5a"),
                .strokeWidth = 1.5});
        auto title = addText(header, 49, 22, achievement_["title"].text(), {white, hex2rgb("ffe9a0")}, 230);
        title->outline = 1.5;
        addText(header, 68, 12, _S("achievements.completed"), {hex2rgb("ffe08a"), hex2rgb("f0a83a")});
        addText(header, 84, 10, achievement_["description"].text(), white, 230);
        auto lock = assetManager->getImageRectAdd(art, "achievements/lock");

        flare(lock, 1, {.time = 600ms});
        to(lock, {.xScale = 2, .yScale = 2, .alpha = 0}, {.time = 1000ms, .easing = inExpo});
        from(header, {.xScale = 3, .yScale = 3}, {.time = 700ms, .easing = outBack});
        from(fireworks, {.xScale = 0.1, .yScale = 0.1}, {.time = 900ms, .delay = 300ms, .easing = outBack});
        flare(fireworks, 2, {.time = 600ms, .delay = 300ms});
        for (Ref<Object> object : {Ref<Object>(title), Ref<Object>(star)})
            from(object, {.xScale = 2, .yScale = 2, .alpha = 0}, {.time = 500ms, .delay = 300ms, .easing = outBack});
        after(800ms, [art] { art->add<SparkleBurst>(); });
        return header;
    }

    Ref<Text> addText(const Ref<Group>& group, double y, double size, const std::string& text, const Fill& fill,
        double fit = 0) const {
        return group->add<Text>({.y = y},
            {.text = text,
                .font = boldFont,
                .size = size,
                .fit = fit,
                .fill = fill,
                .align = Align::center,
                .shadow = 0.8});
    }

    struct Way {
        double by;
        Millis time;
    };
    // Fades away upwards, comes back from below, and so on.
    void rise(const Ref<Object>& sparkles, Way out, Way in) {
        to(sparkles, {.y = out.by, .alpha = 0},
            {.time = out.time, .onComplete = [=, this] {
                 sparkles->y = -in.by;
                 to(sparkles, {.y = 0, .alpha = 1},
                     {.time = in.time, .onComplete = [=, this] { rise(sparkles, out, in); }});
             }});
    }
};
const ViewModule<AchievementWon> module{name};
}  // namespace
