#include <algorithm>

#include "platform/device.h"
#include "src/init/news.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/uiManager.h"

namespace {

// Wins of others, which are no news any more when something was open for long. Real prizes are for one edition only.
void announceWin(const Value& message) {
    auto win = message["payload"];
    auto type = win["type"].text();
    bool isChips = win["rewardType"].text() == "chips" || win["slug"].text().find("chips") != std::string::npos;
    bool isOwn = win["userId"].text() == dataManager->userId;
    if (type.empty() || isOwn || !(isChips || dataManager->getAppName() == "Kelvaro")) return;
    dataManager->saveNotification({.p_notificationTarget = "broadcast",
        .p_notificationType = message["type"].text(),
        .p_notificationText = "notification." + type,
        .p_notificationSlug = type,
        .p_notificationParam = win,
        .p_offerSlug = win["offerSlug"].text(),
        .p_offerUrl = win["offerUrl"].text(),
        .p_progress = win["progress"].number(),
        .p_givesWay = true,
        .p_isSettled = [told = loop->sinceStart()] { return loop->sinceStart() - told > 5min; }});
}

// News of friends and other players: it counts, and a banner tells whose it is.
struct FriendNews {
    std::string_view type;
    BadgeCount SessionData::*count;  // of those that wait for the player, if it has a badge
    const char *text, *placeholder, *name, *slug = "notification";
};
constexpr FriendNews friendNews[] = {
    {"friendRequest", &SessionData::friendInvitationCount, "n_friendrequest", "friendName", "name"},
    {"friendAccept", &SessionData::newFriendCount, "n_friendaccepted", "friendName", "name"},
    {"userLike", nullptr, "n_newlike", "name", "sender::name"},
    {"gifting", &SessionData::giftNotificationCount, "n_newgift", "name", "sender::name", "gift"},
    {"messaging", nullptr, "n_privatemessage", "name", "item::user::name"},
};

double unseen(const FriendNews& news, const Value& payload) {
    if (news.count) return ((*dataManager).*news.count).unseen();
    if (news.type == "userLike") return 1;                                     // only the banner tells whose it is
    if (uiManager->getCurrentOverlayName() == "src.view.chat.chat") return 0;  // it is read there
    return dataManager->getInboxEntry(payload.at("item::user::_id").text())["meta"]["unreads"].number(0);
}

// The player may have seen it before the banner comes.
void tellFriendNews(const FriendNews& news, const Value& payload) {
    if (!payload.at(news.name)) return;
    std::string text = std::string("notification.") + news.text;
    Value names{{news.placeholder, payload.at(news.name)}};
    auto saysSo = [&](auto& banner) { return banner.p_notificationText == text && banner.p_textParams == names; };
    if (ingameNotificationManager->tells(saysSo)) return;  // three messages of one friend are one piece of news
    dataManager->saveNotification({.p_notificationTarget = "user",
        .p_notificationType = news.type == "friendRequest" ? payload["type"].text("textparam") : "textparam",
        .p_notificationText = text,
        .p_notificationSlug = news.slug,
        .p_notificationParam = Value::record(),
        .p_textParams = names,
        .p_givesWay = true,
        .p_isSettled = [&news, payload] { return unseen(news, payload) == 0; }});
}

// The wheel may have been spun, be fuller or be looked at before the banner comes.
void tellCharge(const std::string& target, double charge) {
    dataManager->saveNotification({.p_notificationTarget = target,
        .p_notificationType = "progress",
        .p_notificationText = "notification.fortune_charge",
        .p_notificationSlug = "fortune",
        .p_progress = charge / 100,
        .p_givesWay = true,
        .p_isSettled = [charge] {
            double now = dataManager->getFortuneWheelCharge();
            bool isSeen = uiManager->getCurrentOverlayName().starts_with("src.view.fortunewheel");
            return isSeen || now < charge || now >= charge + 25;
        }});
}

void store(const Value& message) {
    auto target = message["target"].text(), type = message["type"].text();
    auto payload = message["payload"];
    if (target == "broadcast") return announceWin(message);
    if (type == "payload") tellCharge(target, payload.at("user::fortune::user::charge").number(0));
    if (type == "notification")
        dataManager->saveNotification({.p_notificationTarget = target,
            .p_notificationType = payload["type"].text(),
            .p_notificationText = "notification." + payload["textSlug"].text(),
            .p_notificationSlug = payload["slug"].text(),
            .p_notificationParam = payload["param"],
            .p_offerSlug = payload["offerSlug"].text(),
            .p_offerUrl = payload["offerUrl"].text(),
            .p_progress = payload["progress"].number(),
            .p_givesWay = true});
    if ((type == "challenge" || type == "journey") && payload.at("progress::challenge::newStar").isTrue())
        dataManager->saveNotification({.p_notificationTarget = "journey",
            .p_notificationType = type,
            .p_notificationText = "notification.n_newStar",
            .p_notificationSlug = "notification",
            .p_notificationParam = payload["progress"],
            .p_givesWay = true,
            .p_isSettled = [] {  // the map shows it
                return uiManager->getCurrentOverlayName() == "src.view.roadtovegas.overlay";
            }});
}

void showBanners() {
    ingameNotificationManager->showNotificationsDelayed(device->info.isSimulator() ? std::optional(1ms) : std::nullopt);
}
}  // namespace

void setupNotification(const Value& message) {
    store(message);
    showBanners();
}

void forgetFriendNews(const Value& name) {
    ingameNotificationManager->drop([&](auto& banner) { return name && banner.p_textParams["friendName"] == name; });
}

bool applyFriendNews(const Value& message) {
    auto type = message["type"].text();
    auto payload = message["payload"];
    auto news = std::ranges::find(friendNews, type, &FriendNews::type);
    if (news == std::end(friendNews) || message["target"].text() != "user" || !payload) return false;
    if (type == "gifting" && !dataManager->isFeatureEnabled("gifting")) return true;
    if (type == "messaging" && payload["meta"]["unreads"] == 0) {  // the player has read it, perhaps on another device
        dataManager->updateInbox(payload);
        connectionManager->_dispatchChangeEvent();
        return true;
    }
    if (news->count) (*dataManager).*news->count += 1;
    if (type == "userLike") dataManager->likes += 1;
    if (type == "messaging") dataManager->updateInbox(payload);
    if (type == "friendAccept") connectionManager->forgetHeld("friends/get");
    connectionManager->_dispatchChangeEvent();
    tellFriendNews(*news, payload);
    showBanners();
    if (news->count) connectionManager->socialNews();
    if (type == "messaging") connectionManager->messages(payload);
    return true;
}
