#include "src/view/scrapbook/album.h"

#include <algorithm>

#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr AlbumLook looks[] = {
    {.slug = "easter2017-sb",
        .screen = "easter2017-sb-Event",
        .opening = "easter_short",
        .tab = "easter_drum",
        .landing = "easter_horn",
        .celebration = "easter_intro",
        .party = "easter2017teaser",
        .backdrop = "easter2017teaser/congrats/background",
        .isEaster = true},
    {.slug = "karneval2017-sb",
        .screen = "karneval2017-sb-Event",
        .opening = "carnival_short",
        .tab = "carnival_drum_hit",
        .landing = "carnival_horn2",
        .celebration = "carnival_intro",
        .party = "karneval2017Teaser",
        .backdrop = "karneval2017Teaser/background"},
    {.slug = "newyear2016-sb",
        .screen = "NewYear2016-Event",
        .helpScreen = "NEWYEAR2016-FAQ",
        .opening = "newyear_firework1",
        .celebration = "newyear_intro",
        .party = "newyear2016Teaser",
        .hasFireworks = true},
    {.slug = "halloween2016",
        .screen = "Halloween2016-Event",
        .helpScreen = "HALLOWEEN2016-FAQ",
        .menuColor = "ffbf00",
        .opening = "041953926-halloween-mix-02",
        .flight = "008850199-ghost-5",
        .bubble = "",
        .firstShake = 4s,
        .celebration = "041953301-halloween-ghost-laughing-01",
        .ticket = "win_cat",
        .groupSuffix = "_graveyard",
        .prizeSuffix = "_",
        .hasBook = false,
        .party = "easter2017teaser",
        .hasIntroduction = true},
};
}  // namespace

const AlbumLook& albumLook() {
    auto look = std::ranges::find(looks, scrapbookEventManager->getActiveSlug(), &AlbumLook::slug);
    return look == std::end(looks) ? looks[0] : *look;
}

std::string albumText(const std::string& key, const Value& params) {
    return _S(scrapbookEventManager->getActiveLocaSlug() + "." + key, params);
}
std::string albumDrawText(const std::string& stage) {
    return albumText("unlocknextlotterys", {{"name", albumText("tier_" + stage)}});
}
std::string albumArt(const std::string& name) { return std::string("scrapbook/") + albumLook().slug + "/" + name; }
std::string albumRemoteArt(const std::string& name) {
    return assetManager->getRemotePath("scrapbook-events/" + scrapbookEventManager->getActiveSlug() + "/" + name);
}

Ref<Group> getEventBackground() {
    Ref<Group> wall = std::make_shared<Group>();
    wall->xScale = wall->yScale = std::max(1.0, layoutManager->getWidth() / 570);
    wall->add<RemoteSourceImage>({}, {.url = albumRemoteArt("background/background"), .cdn = true});
    return wall;
}

void playAlbumSound(const char* id) {
    if (*id) soundManager->playSFX(id);
}

// The middle of the clip stands at the left end, so that nothing in it has to move.
AlbumBar::AlbumBar(const Options& o) {
    insert(assetManager->getImageRect(o.frame));
    clip_ = add<Clip>();
    fill_ = assetManager->getImageRectAdd(clip_, o.fill, {.anchorX = 0});
    clip_->x = -fill_->width() / 2;
    count_ = add<Text>({}, {.font = boldFont, .size = o.letterSize, .fit = 0.9 * fill_->width(), .shadow = 0.8});
}

void AlbumBar::show(double parts, double of) {
    write(numberText(parts) + "/" + numberText(of));
    clip_->resize(2 * fill_->width() * std::clamp(parts / std::max(of, 1.0), 0.0, 1.0), fill_->height());
}

void AlbumBar::write(const std::string& text) { count_->text = text; }

AlbumBubble::AlbumBubble(const Options& o) : onGone_(o.onGone) {
    plate_ = add<Group>({.xScale = 0.5, .yScale = 0.5, .alpha = 0});
    assetManager->getImageRectAdd(plate_, albumArt("infolayer"));
    auto write = [this](const std::string& text, const std::string& font, const Fill& fill) {
        return plate_->add<Text>(
            {}, {.text = capitals(text), .font = font, .size = 10, .fill = fill, .width = 146, .align = Align::center});
    };
    auto top = write(o.top, boldFont, hex2rgb("8a1f5a")), bottom = write(o.bottom, regularFont, hex2rgb("331829"));
    constexpr double middle = -5, gap = 5;  // of the paper; between the two
    top->y = middle - (bottom->height() + gap) / 2;
    bottom->y = middle + (top->height() + gap) / 2;
    plate_->swallowTouches();
    plate_->onTap = [this] { leave(); };
    to(plate_, {.xScale = 1, .yScale = 1, .alpha = 1}, {.easing = outBack});
    after(500ms + o.time, [this] {
        to(plate_, {.xScale = 0, .yScale = 0, .alpha = 0}, {.easing = inQuart, .onComplete = [this] { leave(); }});
    });
}

void AlbumBubble::leave() {
    auto onGone = std::exchange(onGone_, {});
    removeSelf();
    onGone();
}
