#include "src/manager/ingameNotificationManager.h"

#include <algorithm>
#include <ranges>

#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
bool isSettled(const notificationDataVO& record) { return record.p_isSettled && record.p_isSettled(); }
// What is celebrated is seen to arrive in the bar. Each round of a game holds that too, but nobody waits for those.
bool isCelebrated() { return uiManager->isAnyOverlayShown() && connectionManager->areBarsHeld(); }
bool mayLieOnTop(const notificationDataVO& record, bool isLocked = false) {
    if (uiManager->getCurrentOverlayName() == sceneNames::splash) return false;  // a tap would lead out of the login
    if (isLocked && isCelebrated()) return false;
    bool givesWay = isLocked ? !uiManager->isAnyOverlayShown() : record.p_givesWay;
    return !givesWay || !uiManager->isTaken();
}
bool maySlideIn(const notificationDataVO& record) {
    return (record.p_givesWay ? uiManager->isFree() : !isCelebrated()) && mayLieOnTop(record);
}
}  // namespace

IngameNotificationManager::IngameNotificationManager() {
    listen(dataManager->whenCleared, [this] { hideCurrentNotification(); });
}

IngameNotificationManager::~IngameNotificationManager() { closeBanner(); }

void IngameNotificationManager::showNotificationsDelayed(std::optional<Millis> delay) {
    delay_ = delay.value_or(delay_);
    if (!watch_) watch_ = every(50ms, [this] { look(); });
    look();
}

// The first that may come is shown when it could have come for as long as it has to wait.
void IngameNotificationManager::look() {
    auto& waiting = dataManager->getIngameNotifications();
    std::erase_if(waiting, [](auto& entry) { return isSettled(entry.second); });
    if (banner_) return giveWay();
    if (isLocked_) return comeBack();
    auto next = std::ranges::find_if(waiting, [](auto& entry) { return maySlideIn(entry.second); });
    if (waiting.empty()) cancel(watch_);
    if (next == waiting.end()) return current_.reset();
    if (!current_ || current_->p_id != next->first) current_ = next->second, since_ = loop->now();
    if (loop->now() - since_ < current_->p_delay.value_or(delay_)) return;
    waiting.erase(next);
    showCurrent();
}

// Nobody reads what something else covers: it is told again, unless the player has used it.
void IngameNotificationManager::giveWay() {
    if (mayLieOnTop(*current_, isLocked_)) {
        auto overlay = uiManager->getCurrentOverlayName();
        bool hasOpened = std::exchange(overlay_, overlay) != overlay;
        if (isLocked_ && hasOpened) banner_->toFront();  // it waits for its answer
        return;
    }
    if (isLocked_ && !banner_->leaves) return closeBanner();
    if (isUnread() && !banner_->leaves) dataManager->saveMotificationDataVO(*current_);
    hideCurrentNotification();
}

void IngameNotificationManager::comeBack() {
    if (isSettled(*current_)) return hideCurrentNotification();
    if (!mayLieOnTop(*current_, true)) since_ = loop->now();
    if (loop->now() - since_ >= 1s) showCurrent();  // the wallet has counted
}

void IngameNotificationManager::showDirectForcedInfoLayer(const notificationDataVO& record, bool lockInView) {
    if (isLocked_) return dataManager->saveNotification(record);
    if (current_ && current_->p_delay && isUnread())
        dataManager->saveMotificationDataVO(*current_);
    else if (current_)
        dataManager->getIngameNotifications().erase(current_->p_id);
    current_ = record;
    isLocked_ = lockInView;
    showCurrent();
    showNotificationsDelayed();  // it may have to make room at once
}

bool IngameNotificationManager::tells(const Which& which) const {
    return (current_ && which(*current_)) ||
           std::ranges::any_of(dataManager->getIngameNotifications() | std::views::values, which);
}

void IngameNotificationManager::drop(const Which& which) {
    std::erase_if(dataManager->getIngameNotifications(), [&](auto& entry) { return which(entry.second); });
    if (current_ && which(*current_)) hideCurrentNotification();
}

void IngameNotificationManager::showCurrent() {
    const std::string folder = "src.view.ingamenotification.";
    closeBanner();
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
    since_ = loop->now();
    if (current_->p_textNow) current_->p_notificationText = current_->p_textNow();
    banner_->init(*current_);
}

void IngameNotificationManager::closeBanner() {
    if (auto banner = std::exchange(banner_, nullptr)) banner->close(banner);
}

void IngameNotificationManager::hideCurrentNotification() {
    closeBanner();
    current_.reset();
    isLocked_ = false;
    showNotificationsDelayed();
}

void IngameNotificationManager::toFront() {
    if (banner_ && mayLieOnTop(*current_, isLocked_) && !isSettled(*current_)) banner_->toFront();
}
