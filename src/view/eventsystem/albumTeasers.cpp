#include <algorithm>

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/eventPanel.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/eventsystem/topTeaser.h"
#include "src/view/scrapbook/album.h"
#include "src/view/scrapbook/spring.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/touchButtons.h"

// The side panels of the card albums and their fields in the main bar. Both show how far the player is.
namespace {

struct Season {
    std::string_view slug;
    const char *art, *newCards, *stage;  // the colours of the two counts
    const char* sound;
};
constexpr Season seasons[] = {
    {"easter2017-sb", "easter2017teaser", "fae903", "fce883", "easter_bird"},
    {"easter2017-sb-noprizes", "easter2017teaser", "fae903", "fce883", "easter_bird"},
    {"karneval2017-sb", "karneval2017Teaser", "fae903", "fce883", "carnival_confetti_blast"},
    {"newyear2016-sb", "newyear2016Teaser", "fae903", "fce883", "newyear_baang"},
    {"halloween2016", "scrapbook/halloween2016", "00ff00", "eb8211", "alert_8"},
};
const Season& seasonOf(const Value& teaser) {
    return *std::ranges::find(seasons, teaser["slug"].text(), &Season::slug);
}

// The new cards, or else those of the stage, and in the end the ticket for the draw.
class AlbumProgress : public Widget {
public:
    struct Options {
        const Season* season = nullptr;
        bool small = false;
    };
    explicit AlbumProgress(const Options& o) : options_(o) {
        listen(scrapbookEventManager->updates, [this] { show(); });
        show();
    }

private:
    void show() {
        if (!scrapbookEventManager->hasCollectionActive()) return;
        clear();
        scrapbookEventManager->getActiveStageId() < 0 ? showTicket() : showCount();
    }

    void showCount() {
        auto& album = *scrapbookEventManager;
        double found = album.getHiddenPartsCount();
        bool isNamed = found > 0 && !options_.small;
        if (isNamed)
            add<Text>({.y = -14},
                {.text = albumText(found == 1 ? "newcard" : "newcards"), .font = boldFont, .size = 9, .shadow = 0.8});
        add<Text>({.y = isNamed ? 5. : 0.},
            {.text = found > 0 ? numberText(found)
                               : numberText(album.getCurrentStagePartsCount()) + "/" +
                                     numberText(album.getCurrentStageTotalPartsCount()),
                .font = boldFont,
                .size = options_.small ? 11. : 18.,
                .fit = options_.small ? 58. : 0.,
                .fill = hex2rgb(found > 0 ? options_.season->newCards : options_.season->stage),
                .shadow = 0.8});
    }

    void showTicket() {
        auto ticket = add<Group>({.y = options_.small ? -6. : 0., .rotation = -5});
        double size = options_.small ? 0.3 : 0.8;
        std::string art = std::string(options_.season->art) + "/";
        assetManager->getImageRectAdd(ticket, art + "ticket", {.xScale = size, .yScale = size});
        assetManager->getImageRectAdd(
            ticket, art + "ico_check", {.x = 90 * size, .y = -45 * size, .xScale = size, .yScale = size});
        auto write = [&](const std::string& text, double y, double letters, const std::string& font) {
            ticket->add<Text>({.y = y},
                {.text = text,
                    .font = font,
                    .size = letters,
                    .fill = hex2rgb("4a1f3a"),
                    .width = options_.small ? 0. : 98.,
                    .align = Align::center});
        };
        std::string bold = boldFont, regular = regularFont;
        write(scrapbookEventManager->getLotNumber(1), options_.small ? 0 : -5, options_.small ? 8.5 : 20, bold);
        if (options_.small) return;
        write(albumText("lotnumber"), -22, 9, regular);
        write(albumDrawText(scrapbookEventManager->getStageName()), 17, 6.5, regular);
    }

    Options options_;
};

// It flutters off to the upper right.
class Butterfly : public Widget {
public:
    struct Options {};
    explicit Butterfly(const Options&) {
        for (auto& frame : assetManager->getImageSheet("easter2017teaser/butterfly_ani", 25, 25)) {
            frames_.push_back(insert(frame));
            frame->visible = false;
        }
        after(0ms, [this] { hop(0, 0); });
        every(25ms, [this] {
            frames_[now_]->visible = false;
            now_ = (now_ + 1) % frames_.size();
            frames_[now_]->visible = true;
        });
    }

private:
    void hop(double aimX, double aimY) {
        double toX = aimX + randomly->whole(0, 100), toY = aimY + randomly->whole(-64, 64);
        to(self(), {.x = toX, .y = toY}, {.time = 200ms, .onComplete = [=, this] {
                                              rotation = randomly->whole(0, 90);
                                              if (toX > 800) return removeSelf();
                                              hop(toX + 20, toY - 40);
                                          }});
    }
    std::vector<Ref<Image>> frames_;
    size_t now_ = 0;
};

class AlbumPanel : public EventPanel {
    const char* sound() const override { return seasonOf(teaser_).sound; }

    void addArt() override {
        autoHide_ = staysBehind_ = false;
        if (isEaster()) addSpring();
    }
    bool isEaster() const { return seasonOf(teaser_).slug.starts_with("easter"); }

    void addMore() override {
        auto& season = seasonOf(teaser_);
        if (season.slug == "karneval2017-sb") {
            auto cannon = root()->add<ConfettiCannon>();
            after(100ms, [cannon] { cannon->fire(30, 330, 120); });
        }
        if (season.slug == "newyear2016-sb") soundManager->playSFX("newyear_firework2");

        constexpr double y = 61;
        root()->add<AlbumProgress>({.y = y}, {.season = &season});
        auto area = root()->add<Shape>({.y = y, .alpha = 0}, {.width = 140, .height = isEaster() ? 70. : 50.});
        area->hitTestable = true;
        area->onTap = clicking([this] {
            if (scrapbookEventManager->getActiveStageId() > 0) scrapbookEventManager->showScrapbook();
            hide();
        });
        for (int i = 0; isEaster() && i < 10; ++i) root()->add<Butterfly>();
    }

    void addSpring() {
        root()->add<ParachuteEggs>({}, {.right = 80});
        Ref<RemoteSourceImage> rabbit = std::make_shared<RemoteSourceImage>(teaserPicture(teaser_, "rabbit_head"));
        root()->add<Peeking>({.x = 40, .y = -85}, {.display = rabbit});   // from behind the logo
        Value title{{"slug", teaser_["slug"]}, {"multilanguage", true}};  // the rest of the panel has no words
        root()->add<Group>({.x = -10, .y = -85})->add<RemoteSourceImage>({}, teaserPicture(title, "logo"));
    }
};

class AlbumTopTeaser : public TopTeaser {
    void init(const TopTeaserVO& what) override {
        addTeaserButton(root(), what.teaser, "topteaser_bg", [=](const Ref<Group>& face, const Image&) {
            face->add<AlbumProgress>({.y = 10}, {.season = &seasonOf(what.teaser), .small = true});
            what.onReady();
        });
    }
};

const ViewModule<AlbumPanel> panels[] = {ViewModule<AlbumPanel>("src.view.eventsystem.easter2017-sb.superteaser"),
    ViewModule<AlbumPanel>("src.view.eventsystem.easter2017-sb-noprizes.superteaser"),
    ViewModule<AlbumPanel>("src.view.eventsystem.karneval2017-sb.superteaser"),
    ViewModule<AlbumPanel>("src.view.eventsystem.newyear2016-sb.superteaser"),
    ViewModule<AlbumPanel>("src.view.eventsystem.halloween2016.superteaser")};
const ViewModule<AlbumTopTeaser> topTeasers[] = {
    ViewModule<AlbumTopTeaser>("src.view.eventsystem.easter2017-sb-noprizes.topteaser"),
    ViewModule<AlbumTopTeaser>("src.view.eventsystem.karneval2017-sb.topteaser"),
    ViewModule<AlbumTopTeaser>("src.view.eventsystem.newyear2016-sb.topteaser"),
    ViewModule<AlbumTopTeaser>("src.view.eventsystem.halloween2016.topteaser")};
}  // namespace
