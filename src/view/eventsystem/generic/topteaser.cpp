#include "src/view/eventsystem/topTeaser.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/touchButtons.h"

namespace {
class GenericTopTeaser : public TopTeaser {
    TopTeaserVO what_;
    Ref<Group> face_ = std::make_shared<Group>();
    Ref<TeaserClock> clock_;

    void init(const TopTeaserVO& what) override {
        what_ = what;
        root()->add<TouchGroupButton>({}, {.display = face_, .onTap = teaserAction(what.teaser)});
        auto picture = teaserPicture(what.teaser, "topteaser_bg");
        picture.onLoaded = [this](RemoteSourceImage& loaded) {
            if (what_.teaser["show_ad_notice"].isTrue()) addAdNotice(*loaded.getImage());
            clock_ = face_->add<TeaserClock>(
                {}, {.look = what_.teaser["config"]["countdown"], .end = endOfRound(), .size = 9, .onEnd = [this] {
                         endRound();
                     }});
            what_.onReady();
        };
        face_->add<Group>()->add<RemoteSourceImage>({}, picture);
    }

    Value endOfRound() const { return eventManager->getEventBySlug(what_.eventSlug)["countdown"]; }

    void addAdNotice(const Image& picture) {
        auto notice = face_->add<Group>({.x = picture.width() / 2 - 4, .y = 4 - picture.height() / 2});
        auto text = std::make_shared<Text>(
            Text::Options{.text = _S("eventsystem.ad_notice"), .font = uiManager->getRegularFont(), .size = 5});
        notice->add<Shape>({}, {.width = text->width() + 4, .height = 8, .radius = 2, .fill = black.withAlpha(0.5)});
        notice->insert(Ref<Text>(text));
        notice->x -= notice->width() / 2;
    }

    // The service knows when the next one ends.
    void endRound() {
        if (ingameNotificationManager)
            ingameNotificationManager->showDirectForcedInfoLayer(
                {.p_notificationType = "rapidRounds", .p_custom = true});
        else
            __w("top teaser: there are no banners to tell that a round is over");
        after(1000ms, [this] {
            connectionManager->makeHeartbeat(owned([this](HeartbeatResult, const Value&) {
                if (endOfRound().number(0) > dataManager->getServerTime()) clock_->start(endOfRound());
            }));
        });
    }
};
const ViewModule<GenericTopTeaser> module{"src.view.eventsystem.generic.topteaser"};
}  // namespace
