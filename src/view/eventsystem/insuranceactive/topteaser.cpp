#include "src/view/eventsystem/topTeaser.h"

#include "src/manager/eventManager.h"
#include "src/manager/inventoryManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
// What the running insurance still covers, and for how long.
class InsuranceTeaser : public TopTeaser {
    Countdown countdown_;

    void init(const TopTeaserVO& what) override {
        Value end = eventManager->getEventBySlug(what.eventSlug)["end"], look = what.teaser["config"]["countdown"];
        addTeaserButton(root(), what.teaser, "topteaser_badge_bg", [=, this](const Ref<Group>& face, const Image&) {
            if (look) addNumbers(face, look["color"], end);
            what.onReady();
        });
    }

    void addNumbers(const Ref<Group>& face, const Value& color, const Value& end) {
        face->add<TeaserClock>(
            {}, {.look = {{"x", -6}, {"y", 9.5}, {"color", color}}, .end = end, .size = 9, .fit = 50});
        auto charge = face->add<Text>({.x = 26.5, .y = -3.5},
            {.font = boldFont, .size = 10, .fill = hex2rgb(color.text("FFFFFF")), .shadow = 0.8});
        countdown_.start(end.number(0), [charge](double left) {
            Value item = inventoryManager->getActiveItem("insurance");
            charge->text = left > 0 ? item["charge"].text("0") : "0";
        });
    }
};
const ViewModule<InsuranceTeaser> module{"src.view.eventsystem.insuranceactive.topteaser"};
}  // namespace
