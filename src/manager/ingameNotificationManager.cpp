#include "src/manager/ingameNotificationManager.h"

#include <algorithm>

#include "src/manager/apteligentManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
constexpr Millis lookAgain = 3s;

bool isSettled(const notificationDataVO& record) { return record.p_isSettled && record.p_isSettled(); }
bool isScreenTaken() { return uiManager->isAnyOverlayShown() || webLayer->isShown(); }
bool mayLieOnTop(const notificationDataVO& record) {
    if (uiManager->getCurrentOverlayName() == sceneNames::splash) return false;  // a tap would lead out of the login
    return !record.p_givesWay || !isScreenTaken();
}
// What is celebrated is seen to arrive in the bar. Each round of a game holds that too, but nobody waits for those.
bool maySlideIn(const notificationDataVO& record) {
    bool isCelebrated = uiManager->isAnyOverlayShown() && connectionManager->areBarsHeld();
    return !isCelebrated && !uiManager->isOverlayComing() && mayLieOnTop(record);
}
}  // namespace

IngameNotificationManager::IngameNotificationManager() {
    listen(dataManager->whenCleared, [this] { hideCurrentNotification(); });
}

bool IngameNotificationManager::mustGiveWay() const { return isScreenTaken() || uiManager->isOverlayComing(); }

IngameNotificationManager::~IngameNotificationManager() { closeBanner(); }

void IngameNotificationManager::showNotificationsDelayed(std::optional<Millis> delay) {
    delay_ = delay.value_or(delay_);
    auto& waiting = dataManager->getIngameNotifications();
    std::erase_if(waiting, [](auto& entry) { return isSettled(entry.second); });
    if (current_ || waiting.empty()) return;
    cancel(turn_);
    auto next = std::ranges::find_if(waiting, [](auto& entry) { return maySlideIn(entry.second); });
    if (next == waiting.end()) {
        turn_ = after(lookAgain, [this] { showNotificationsDelayed(); });
        return;
    }
    current_ = waiting.extract(next).mapped();
    isLocked_ = false;
    turn_ = after(delay_, [this] { takeTurn(); });
}

void IngameNotificationManager::takeTurn() {
    if (maySlideIn(*current_) && !isSettled(*current_)) return showCurrent();
    dataManager->saveMotificationDataVO(*std::exchange(current_, {}));
    showNotificationsDelayed();
}

void IngameNotificationManager::showDirectForcedInfoLayer(const notificationDataVO& record, bool lockInView) {
    if ((current_ && isLocked_) || (record.p_givesWay && mustGiveWay())) {
        dataManager->saveNotification(record);
        return showNotificationsDelayed();
    }
    cancel(turn_);
    current_ = record;
    isLocked_ = lockInView;
    showCurrent();
}

void IngameNotificationManager::showCurrent() {
    const std::string folder = "src.view.ingamenotification.";
    closeBanner();
    isVisible_ = true;
    auto& kind = current_->p_notificationType;
    apteligentManager->logBreadcrump("Show IngameNotification:" + kind);
    std::string name = current_->p_custom ? "customNotifications." + kind + "Notification" : "ingameNotification";
    banner_ = makeView<Banner>(folder + name);
    if (!banner_) {
        __w("banners: there is none for " + kind);
        return hideCurrentNotification();
    }
    banner_->onDone = owned([this] { hideCurrentNotification(); });
    stage->root()->insert(banner_->root());
    banner_->init(*current_);
}

void IngameNotificationManager::closeBanner() {
    if (auto banner = std::exchange(banner_, nullptr)) banner->close(banner);
}

void IngameNotificationManager::hideCurrentNotification() {
    cancel(turn_);
    closeBanner();
    current_.reset();
    isVisible_ = false;
    showNotificationsDelayed();
}

void IngameNotificationManager::toFront() {
    if (banner_ && mayLieOnTop(*current_) && !isSettled(*current_)) banner_->toFront();
}
