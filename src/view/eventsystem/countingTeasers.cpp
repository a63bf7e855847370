#include <ctime>

#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/eventPanel.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/eventsystem/topTeaser.h"
#include "src/view/ui/touchButtons.h"

// Some events count something for the player: their panel and their field in the main bar show how much it is by now.
// Such a panel stays until the player has seen enough.
namespace {

class CountingPanel : public EventPanel {
protected:
    virtual double count() const = 0;
    void show(const Ref<Text>& number) {
        autoHide_ = false;
        auto write = [this, number] { number->text = formatNumber(count()); };
        listen(connectionManager->updates, [write](const ChangeEventVO&) { write(); });
        write();
    }
};

class CountingTopTeaser : public TopTeaser {
protected:
    void build(const TopTeaserVO& what, const Place& where, const Text::Options& look, double (*count)(),
        const Callback<>& onTap = {}) {
        addTeaserButton(
            root(), what.teaser, "topteaser_bg",
            [=, this](const Ref<Group>& face, const Image&) {
                auto number = face->add<Text>(where, look);
                number->fit = 58;
                auto write = [=] { number->text = formatNumber(count()); };
                listen(connectionManager->updates, [write](const ChangeEventVO&) { write(); });
                write();
                what.onReady();
            },
            onTap);
    }
};

// ---- spin points

double spinPoints() { return dataManager->getSpinPoints(); }

// Two events have rankings of their own, to which all leads that shows the number.
Callback<> spinPointTarget(const Value& teaser, const Value& action) {
    std::string slug = teaser["slug"].text();
    if (slug != "american-days" && slug != "present-hunter") return teaserAction(action);
    Value board{{"eventSlug", slug}, {"boardSlug", teaser["leaderboard"]}, {"multilanguage", teaser["multilanguage"]}};
    return [=] { uiManager->showOverlay("src.view.eventsystem." + slug + ".leaderboard", board); };
}

class SpinPointPanel : public CountingPanel {
    double count() const override { return spinPoints(); }
    const char* sound() const override { return teaser_["slug"] == "present-hunter" ? "present_hunter" : "alert"; }
    Callback<> target(const Value& button) const override { return spinPointTarget(teaser_, button); }

    void addArt() override {
        staysBehind_ = false;
        if (teaser_["slug"] == "american-days") addDay();
    }

    void addMore() override {
        constexpr double y = 60;
        show(root()->add<Text>({.y = y},
            {.font = boldFont,
                .size = 18,
                .fill = hex2rgb(config_["countdown"]["color"].text("FFFFFF")),
                .shadow = 0.8}));
        auto area = root()->add<Shape>({.y = y, .alpha = 0}, {.width = 180, .height = 66});
        area->hitTestable = true;
        area->onTap = clicking([this] {
            target(config_["infobutton"])();
            hide();
        });
    }

    // Twice a year everything is cheaper: after the fourth Thursday of November, and on the Monday that follows.
    void addDay() {
        auto now = std::time_t(dataManager->getServerTime());
        std::tm day{};
        localtime_r(&now, &day);
        bool isFriday = day.tm_wday == 5 && day.tm_mday >= 23 && day.tm_mday < 30;
        bool isMonday = day.tm_wday == 1 && day.tm_mday >= 26;
        if (day.tm_mon != 10 || (!isFriday && !isMonday)) return;
        auto badge = teaserPicture(teaser_, isFriday ? "super_blackfriday_badge" : "super_cybermonday_badge");
        badge.width = 152.25, badge.height = 76.5;
        Value place = config_["badge"];
        root()->add<Group>({.x = place["x"].number(0), .y = place["y"].number(0)})->add<RemoteSourceImage>({}, badge);
    }
};

class SpinPointTopTeaser : public CountingTopTeaser {
    void init(const TopTeaserVO& what) override {
        Value look = what.teaser["config"]["counter"];
        build(what, {.x = look["x"].number(0), .y = look["y"].number(9)},
            {.font = boldFont, .size = 11, .fill = hex2rgb(look["color"].text("FFFFFF")), .shadow = 0.8}, spinPoints,
            spinPointTarget(what.teaser, what.teaser));
    }
};

const ViewModule<SpinPointPanel> spinPointPanels[] = {
    ViewModule<SpinPointPanel>("src.view.eventsystem.american-days.superteaser"),
    ViewModule<SpinPointPanel>("src.view.eventsystem.present-hunter.superteaser"),
    ViewModule<SpinPointPanel>("src.view.eventsystem.sparfuchs-sp.superteaser"),
    ViewModule<SpinPointPanel>("src.view.eventsystem.spinpoints-dorvin-kessa-talmir.superteaser")};
const ViewModule<SpinPointTopTeaser> spinPointTopTeasers[] = {
    ViewModule<SpinPointTopTeaser>("src.view.eventsystem.american-days.topteaser"),
    ViewModule<SpinPointTopTeaser>("src.view.eventsystem.present-hunter.topteaser"),
    ViewModule<SpinPointTopTeaser>("src.view.eventsystem.sparfuchs-sp.topteaser")};

// ---- the biggest win

double biggestWin() { return dataManager->getBiggestWin(); }

Text::Options amountOf(double size) {
    return {.font = ledFont, .size = size, .fill = {Color{0.9, 0.9, 0.9}, Color{0.92, 0.84, 0.24}}};
}

// What there is to do for it.
void addLine(const Ref<Group>& panel, const Value& line) {
    if (!localizationManager->hasText(line["textId"].text())) return;
    std::string side = line["align"].text();
    Text::Options words{.text = _S(line["textId"].text()),
        .font = boldFont,
        .size = line["textSize"].number(12),
        .fill = hex2rgb(line["shadowColor"].text("000000")).withAlpha(0.75),
        .width = line["textWidth"].number(100),
        .align = side == "left"    ? Align::left
                 : side == "right" ? Align::right
                                   : Align::center};
    double x = line["x"].number(0), y = line["y"].number(0);
    panel->add<Text>({.x = x + 1, .y = y + 1}, words);
    words.fill = hex2rgb(line["color"].text("FFFFFF"));
    panel->add<Text>({.x = x, .y = y}, words);
}

class BiggestWinPanel : public CountingPanel {
    double count() const override { return biggestWin(); }
    void addMore() override {
        auto amount = root()->add<Text>({.x = -8, .y = 117}, amountOf(20));
        amount->fit = 108;
        show(amount);
        addLine(root(), config_["additionaltext"]);
    }
};

class BiggestWinTopTeaser : public CountingTopTeaser {
    void init(const TopTeaserVO& what) override { build(what, {.x = 1, .y = 11}, amountOf(11), biggestWin); }
};

// ---- the next win that pays a bonus

class BigWinnerPanel : public EventPanel {
    void addMore() override {
        double next = bigWinnerManager->getNextWinStep();
        auto amount = amountOf(18);
        amount.text = next < 0 ? "-" : formatNumber(next);
        root()->add<Text>({.x = -8, .y = 137}, amount);
        addLine(root(), config_["additionaltext"]);
    }
};

const ViewModule<BigWinnerPanel> ladderPanel{"src.view.eventsystem.big-winner.superteaser"};
const ViewModule<BiggestWinPanel> winPanel{"src.view.eventsystem.are-you-a-big-winner.superteaser"};
const ViewModule<BiggestWinTopTeaser> winTop{"src.view.eventsystem.are-you-a-big-winner.topteaser"};
}  // namespace
