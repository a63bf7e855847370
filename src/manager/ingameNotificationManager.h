#pragma once
#include <optional>

#include "src/data/vo/notificationDataVO.h"
#include "src/manager/view.h"

// One of the banners over the lobby and a running game. Each says when it has left by itself.
class Banner : public View {
public:
    virtual void init(const notificationDataVO& record) = 0;
    Callback<> onDone;
    bool leaves = false;  // the player has used it, or its time is up
};

// Shows them one at a time. What dataManager has stored waits for its turn, the player's own news first, then the
// oldest. What gives way also waits until the screen is free, and comes again when something covers it unread. One that
// is locked in view lies over screens as well, but not over chips that rain: it keeps its turn until they have.
class IngameNotificationManager : Scope {
public:
    IngameNotificationManager();
    ~IngameNotificationManager();

    // From now on each one waits so long until it follows the last one.
    void showNotificationsDelayed(std::optional<Millis> delay = {});
    // At once and in place of the present one. That one is lost, unless it is the player's own news and still unread.
    // While one is locked in view, this one waits.
    void showDirectForcedInfoLayer(const notificationDataVO& record, bool lockInView = false);
    void hideCurrentNotification();
    // Both look also at those that wait for their turn.
    using Which = std::function<bool(const notificationDataVO&)>;
    bool tells(const Which& which) const;
    void drop(const Which& which);
    bool isNotificationVisible() const { return bool(banner_); }
    // Also while it waits for its turn; none: nothing is to be told.
    const notificationDataVO* getCurrentNotificationData() const { return current_ ? &*current_ : nullptr; }
    void toFront();

private:
    void look();
    void giveWay();
    void comeBack();
    bool isUnread() const { return !banner_ || loop->now() - since_ < 3s; }
    void showCurrent();
    void closeBanner();

    std::optional<notificationDataVO> current_;
    std::shared_ptr<Banner> banner_;
    bool isLocked_ = false;
    std::string overlay_;  // over which the banner lies
    Millis delay_ = 5000ms;
    Millis since_{0};  // the current one could come, or has come
    long watch_ = 0;
};
inline Service<IngameNotificationManager> ingameNotificationManager;
