#include "src/view/eventsystem/topTeaser.h"

#include "platform/unicode.h"
#include "src/manager/eventManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
// How many times the chips a purchase brings for now, and for how long.
class MultiplierTeaser : public TopTeaser {
    void init(const TopTeaserVO& what) override {
        Value event = eventManager->getEventBySlug(what.eventSlug), look = what.teaser["config"]["countdown"];
        addTeaserButton(root(), what.teaser, "topteaser_bg", [=, this](const Ref<Group>& face, const Image&) {
            if (event["multiplier"]) addMultiplier(face, "x" + event["multiplier"].text());
            face->add<TeaserClock>({}, {.look = look, .end = event["end"], .size = 9});
            what.onReady();
        });
    }

    void addMultiplier(const Ref<Group>& face, const std::string& multiplier) {
        bool isLong = utf8Length(multiplier) > 2;
        double size = isLong ? 0.8 : 1;
        auto label =
            face->add<Group>({.x = isLong ? 2.0 : 6.0, .y = isLong ? -8.0 : -9.0, .xScale = size, .yScale = size});
        Text::Options letters{.text = multiplier, .font = boldFont, .size = 26};
        Color light = hex2rgb("ecff98");
        for (double x : {0, -3}) {
            letters.fill = light;
            auto glow = label->insert(createBorderText(letters, Fill(light)));
            glow->x = x;
            glow->alpha = 0.5;
        }
        letters.fill = hex2rgb("1e3d47");
        label->add<Text>({.x = -3}, letters);
        letters.fill = white;
        label->add<Text>({}, letters);
    }
};
const ViewModule<MultiplierTeaser> module{"src.view.eventsystem.payment-multi.topteaser"};
}  // namespace
