#include "src/manager/localizationManager.h"
#include "src/view/ingamenotification/titledBanner.h"

namespace {
// A round of an event is over, and the next one has begun.
class RapidRoundsNotification : public TitledBanner {
    void init(const notificationDataVO&) override {
        build("rapid-rounds", "eventsystem.rapidrounds_notification_title",
            _S("eventsystem.rapidrounds_notification_desc"));
        start(5000ms);
    }
};
const ViewModule<RapidRoundsNotification> module{
    "src.view.ingamenotification.customNotifications.rapidRoundsNotification"};
}  // namespace
