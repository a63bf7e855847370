#include "src/view/eventsystem/topTeaser.h"

#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/log.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
class GenericTopTeaser : public TopTeaser {
    TopTeaserVO what_;
    Ref<TeaserClock> clock_;
    Scope next_;  // round, until it is known when it ends

    void init(const TopTeaserVO& what) override {
        what_ = what;
        addTeaserButton(root(), what.teaser, "topteaser_bg", [this](const Ref<Group>& face, const Image& picture) {
            Value look = what_.teaser["config"]["countdown"];
            if (what_.teaser["show_ad_notice"].isTrue()) addAdNotice(face, picture);
            clock_ = face->add<TeaserClock>(
                {}, {.look = look, .end = endOfRound(), .size = 9, .onEnd = [this] { endRound(); }});
            what_.onReady();
        });
    }

    Value endOfRound() const { return eventManager->getEventBySlug(what_.eventSlug)["countdown"]; }

    void addAdNotice(const Ref<Group>& face, const Image& picture) {
        auto notice = face->add<Group>({.x = picture.width() / 2 - 4, .y = 4 - picture.height() / 2});
        auto text =
            std::make_shared<Text>(Text::Options{.text = _S("eventsystem.ad_notice"), .font = regularFont, .size = 5});
        notice->add<Shape>({}, {.width = text->width() + 4, .height = 8, .radius = 2, .fill = black.withAlpha(0.5)});
        notice->insert(Ref<Text>(text));
        notice->x -= notice->width() / 2;
    }

    // It is told once, though this view is new at each turn.
    void endRound() {
        next_.begin();
        next_.listen(eventManager->updates, [this] {
            if (endOfRound().number(0) <= dataManager->getServerTime()) return;
            clock_->start(endOfRound());
            next_.end();
        });
        Value event = eventManager->getEventBySlug(what_.eventSlug);
        if (!eventManager->isNewEnd(event)) return;
        if (event["countdown"] == event["end"]) return __d("top teaser: " + what_.eventSlug + " is over");
        dataManager->saveNotification(
            {.p_notificationType = "rapidRounds", .p_custom = true, .p_givesWay = true, .p_delay = 0s});
        ingameNotificationManager->showNotificationsDelayed();
    }
};
const ViewModule<GenericTopTeaser> module{"src.view.eventsystem.generic.topteaser"};
}  // namespace
