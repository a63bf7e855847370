#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/eventPanel.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/eventsystem/topTeaser.h"

// Some events count something for the player: their panel and their field in the main bar show how much it is by now.
namespace {
const Fill amountFill{Color{0.9, 0.9, 0.9}, Color{0.92, 0.84, 0.24}};

struct SpinPoints {
    static double now() { return dataManager->getSpinPoints(); }
    static Ref<Text> addTo(const Ref<Group>& panel, const Value& config) {
        Color color = hex2rgb(config["countdown"]["color"].text("FFFFFF"));
        return panel->add<Text>({.y = 60},
                                {.font = uiManager->getBoldFont(), .size = 18, .fill = color, .shadow = 0.8});
    }
    static Ref<Text> addToBar(const Ref<Group>& face, const Value& look) {
        return face->add<Text>({.x = look["x"].number(0), .y = look["y"].number(9)},
                               {.font = uiManager->getBoldFont(),
                                .size = 11,
                                .fill = hex2rgb(look["color"].text("FFFFFF")),
                                .shadow = 0.8});
    }
};

struct BiggestWin {
    static double now() { return dataManager->getBiggestWin(); }
    static Ref<Text> addTo(const Ref<Group>& panel, const Value&) {
        return panel->add<Text>({.x = -8, .y = 117}, {.font = uiManager->getLEDFont(), .size = 20, .fill = amountFill});
    }
    static Ref<Text> addToBar(const Ref<Group>& face, const Value&) {
        return face->add<Text>({.x = 1, .y = 11}, {.font = uiManager->getLEDFont(), .size = 11, .fill = amountFill});
    }
};

// It stays until the player has seen enough.
template <class Count>
class CountingPanel : public EventPanel {
    void addMore() override {
        autoHide_ = false;
        auto number = Count::addTo(root(), config_);
        auto show = [number] { number->text = formatNumber(Count::now()); };
        listen(connectionManager->updates, "countingPanel", [show](const ChangeEventVO&) { show(); });
        show();
    }
};

template <class Count>
class CountingTopTeaser : public TopTeaser {
    void init(const TopTeaserVO& what) override {
        addTeaserButton(root(), what.teaser, "topteaser_bg", [=, this](const Ref<Group>& face, const Image&) {
            number_ = Count::addToBar(face, what.teaser["config"]["counter"]);
            listen(connectionManager->updates, "countingTopTeaser", [this](const ChangeEventVO&) { update(); });
            update();
            what.onReady();
        });
    }
    void update() {
        number_->text = formatNumber(Count::now());
        scaleText(number_, 58, true);
    }
    Ref<Text> number_;
};

const ViewModule<CountingPanel<SpinPoints>> foxPanel{"src.view.eventsystem.sparfuchs-sp.superteaser"};
const ViewModule<CountingTopTeaser<SpinPoints>> foxTop{"src.view.eventsystem.sparfuchs-sp.topteaser"};
const ViewModule<CountingPanel<BiggestWin>> winPanel{"src.view.eventsystem.are-you-a-big-winner.superteaser"};
const ViewModule<CountingTopTeaser<BiggestWin>> winTop{"src.view.eventsystem.are-you-a-big-winner.topteaser"};
}  // namespace
