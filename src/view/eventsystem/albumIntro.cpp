#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/scrapbook/balloons.h"
#include "src/view/scrapbook/spring.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/dontShowAgain.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/rockets.h"

// What a card album is about, and when it comes: a scene above, a few lines below.
namespace {
struct Season {
    const char *album, *art, *wall, *panel, *bar, *sound, *farewell, *afterwards;
};
constexpr Season seasons[] = {
    {"easter2017-sb", "easter2017teaser", "/background", "485911", "b98a2e", "easter_intro", "", ""},
    {"easter2017-sb", "easter2017teaser", "/background", "402961", "b98a2e", "easter_intro", "", ""},
    {"karneval2017-sb", "karneval2017Teaser", "/background", "402961", "9133a2", "carnival_intro", "carnival_drum_hit",
        "carnival_tada"},
    {"newyear2016-sb", "newyear2016Teaser", "/background1", "653874", "dd4cad", "newyear_intro", "newyear_heuler", ""}};

std::string pathOf(const Season& season, const std::string& picture) {
    bool hasWords = picture.ends_with('_');
    return assetManager->getRemotePath(std::string("scrapbook-events/") + season.album + "/intro/" + picture +
                                       (hasWords ? localizationManager->getLocaleShort() : ""));
}

class AlbumIntro : public Overlay {
protected:
    explicit AlbumIntro(const Season& season) : season_(season) {}
    static void fetch(const Season& season, Callback<> ready) {
        std::vector<std::string> paths;
        for (auto* picture : {"headline_", "chips_", "cards_"}) paths.push_back(pathOf(season, picture));
        if (isEaster(season))
            for (auto* picture : {"eggs", "head_behind", "head_front", "body", "grass"})
                paths.push_back(pathOf(season, picture));
        persistantManager->preload(paths, std::move(ready));
    }

private:
    const Season& season_;
    double width_ = layoutManager->getWidth(), height_ = layoutManager->getActualSize().height;

    static bool isEaster(const Season& season) { return std::string(season.album) == "easter2017-sb"; }
    bool isNight() const { return std::string(season_.album) == "newyear2016-sb"; }

    void init(const Params&) override {
        root()->x = layoutManager->getCenterX(), root()->y = layoutManager->getCenterY();
        root()->add<Darkener>();
        auto scene = root()->add<Group>();
        addBackdrop(scene);
        if (isEaster(season_)) addRabbits(scene->add<Group>({.xScale = 0.01}));
        if (std::string(season_.album) == "karneval2017-sb")  // behind the headline
            scene->add<SwayingBalloons>({.y = -6}, {.art = season_.art, .aside = 62});
        addOffers(scene);
        addPanel();
        addTitle();
        addButton();
        soundManager->playWhile(*this, season_.sound);
        after(500ms, [this] { soundManager->playWhile(*this, "056133791-happy-halloween-woman"); });  // only cheers
    }

    void addBackdrop(const Ref<Group>& scene) {
        if (isNight()) addSky(scene);
        addWall(scene, std::string(season_.art) + season_.wall, 300ms);
        if (isNight()) return addStar(scene);
        after(300ms, [this, streamers = scene->add<Group>()] { streamers->add<Streamers>({}, {.art = season_.art}); });
        if (isEaster(season_)) return;
        after(300ms, [this] { root()->add<ConfettiCannon>({.y = height_ / 4})->fire(50, 270, 140); });
    }

    // It stands on the middle of the screen, which may be wider than the picture.
    void addWall(const Ref<Group>& scene, const std::string& art, Millis delay) {
        auto wall = scene->add<Group>();
        auto picture = assetManager->getImageRectAdd(wall, art, {.anchorY = 1});
        picture->resize(std::max(picture->width(), width_), std::max(picture->height(), height_ / 2));
        drop(wall, delay);
    }

    void addSky(const Ref<Group>& scene) {
        addWall(scene, "newyear2016Teaser/background2", 100ms);
        after(1s, [sky = scene->add<Group>()] { sky->add<Rockets>(); });
    }

    // It swings in from the side, about a point far below.
    void addStar(const Ref<Group>& scene) {
        auto star = assetManager->getImageRectAdd(
            scene, "newyear2016Teaser/headline_star", {.anchorY = 6, .rotation = -70, .alpha = 0});
        star->y = -95 + 5.5 * star->height();
        to(star, {.rotation = 0, .alpha = 1}, {.delay = 800ms});
    }

    // It may come late: what depends on its size waits for it.
    Ref<Group> addPicture(const Ref<Group>& to, const std::string& name, const Place& where,
        const Callback<const Ref<Group>&, double /*its width*/>& come = {}) {
        auto group = to->add<Group>(where);
        group->add<RemoteSourceImage>({},
            {.url = pathOf(season_, name), .cdn = true, .keepFirst = true, .onLoaded = [=](RemoteSourceImage& loaded) {
                 auto picture = loaded.getImage();
                 picture->y = -picture->height() / 2;
                 come(group, picture->width());
             }});
        return group;
    }

    void addRabbits(const Ref<Group>& layer) {
        to(layer, {.xScale = 1}, {.time = 800ms, .delay = 500ms, .easing = outBounce});
        layer->add<SpringClouds>();
        layer->add<ParachuteEggs>({}, {.right = width_ / 2});
        layer->add<Peeking>(
            {.x = 45, .y = -48, .xScale = 0.8, .yScale = 0.8}, {.display = addPicture(layer, "head_behind", {})});
        addPicture(layer, "body", {.y = 10, .xScale = 0.8, .yScale = 0.8});
        auto head = addPicture(layer, "head_front", {.y = -76, .xScale = 0.8, .yScale = 0.8});
        to(head, {.rotation = 6}, {.time = 2800ms, .delay = 500ms, .easing = continuousLoop, .times = 0});
        addPicture(layer, "eggs", {.y = 4});
        auto grass = addPicture(layer, "grass", {.y = 35, .alpha = 0});
        to(grass, {.y = 2, .alpha = 1}, {.time = 400ms, .delay = 1300ms});
    }

    // What there is to collect and to win slides in from both sides.
    void addOffers(const Ref<Group>& scene) {
        double size = std::min(1.0, width_ / 620);
        auto slide = [&](const char* name, double side, Millis delay) {
            addPicture(scene, name, {.x = side * width_ / 2, .xScale = size, .yScale = size, .alpha = 0},
                [=, this](const Ref<Group>& picture, double wide) {
                    to(picture, {.x = side * (width_ / 2 - size * wide / 2 + 12), .alpha = 1},
                        {.time = 600ms, .delay = delay, .easing = outExpo});
                });
        };
        slide("cards_", -1, 1200ms);
        slide("chips_", 1, 1300ms);
        auto headline = addPicture(scene, "headline_", {.y = 3, .xScale = 0.01, .yScale = 0.01, .alpha = 0});
        to(headline, {.y = -2, .xScale = size, .yScale = size, .alpha = 1},
            {.delay = isNight() ? 800ms : 600ms, .easing = outBack});
    }

    void addPanel() {
        auto panel = root()->add<Group>();
        Fill fill(hex2rgb(season_.panel), hex2rgb("130b1c"));
        fill.kind = Fill::Kind::radial;
        fill.y = 0.1, fill.inner = 0.1, fill.outer = 0.9;
        fill.base = hex2rgb("130b1c");
        panel->add<Shape>({.y = height_ / 4}, {.width = width_, .height = height_ / 2, .fill = fill})->swallowTouches();
        double y = 38;
        auto write = [&](const char* key, const std::string& font, double size, const Fill& colour, double down) {
            panel->add<Text>(
                {.y = y}, {.text = text(key), .font = font, .size = size, .fit = width_ - 20, .fill = colour});
            y += down;
        };
        write("intro_top", boldFont, 14, white, 19);
        write("intro_middle", regularFont, 12, white, 15);
        write("intro_middle2", regularFont, 12, white, 18);
        write("intro_buttom2", regularFont, 12, white, 0);
        drop(panel, 150ms);
    }

    void addTitle() {
        auto bar = root()->add<Group>({.y = 12.5});
        Color middle = hex2rgb(season_.bar), dark{middle.r * 0.35, middle.g * 0.35, middle.b * 0.35};
        Color edge = isEaster(season_) ? hex2rgb("3a2208") : dark;
        for (double side : {-1, 1})
            bar->add<Shape>({.x = side * width_ / 4},
                {.width = width_ / 2, .height = 25, .fill = {middle, edge, side > 0 ? Side::right : Side::left}});
        for (double rim : {-12, 12})
            bar->add<Shape>({.y = rim}, {.width = width_, .height = 1, .fill = hex2rgb("f3c152")});
        bar->add<Text>({}, {.text = capitals(text("intro_title")),
                               .font = boldFont,
                               .size = 15,
                               .fill = {white, hex2rgb("cccccc")},
                               .shadow = 0.8});
        drop(bar, 0ms);
    }

    void addButton() {
        auto go = root()->add<GenericButton>({.y = height_ / 2 - 26, .alpha = 0}, goButton([this] { leave(); }));
        to(go, {.alpha = 1}, {.delay = 800ms, .easing = outQuad});
        if (!isNight()) return;
        auto box = root()->add<DontShowAgain>({.x = 10 - width_ / 2, .y = height_ / 2 - 24, .alpha = 0},
            {.ticked = scrapbookEventManager->getSplash(season_.album),
                .onChange = [this](bool ticked) { scrapbookEventManager->setSplash(ticked, season_.album); },
                .width = width_ / 2 - 122});
        to(box, {.alpha = 1}, {.delay = 800ms, .easing = outQuad});
    }

    void leave() {
        if (*season_.farewell) soundManager->playSFX(season_.farewell);
        if (*season_.afterwards) soundManager->playDelayedSound(season_.afterwards, 400ms);
        uiManager->hideOverlay();
    }

    std::string text(const std::string& key) const { return _S(std::string(season_.album) + "." + key); }
    void drop(const Ref<Object>& part, Millis delay) {
        from(part, {.y = part->y - height_}, {.time = 1000ms, .delay = delay, .easing = outBack});
    }
};

template <int season>
struct IntroOf : AlbumIntro {
    IntroOf() : AlbumIntro(seasons[season]) {}
    static void preload(Callback<> ready) { fetch(seasons[season], std::move(ready)); }
};
const ViewModule<IntroOf<0>> easter{"src.view.eventsystem.easter2017-sb.infoteaser"};
const ViewModule<IntroOf<1>> easterChips{"src.view.eventsystem.easter2017-sb-noprizes.infoteaser"};
const ViewModule<IntroOf<2>> carnival{"src.view.eventsystem.karneval2017-sb.infoteaser"};
const ViewModule<IntroOf<3>> newYear{"src.view.eventsystem.newyear2016-sb.infoteaser"};
}  // namespace
