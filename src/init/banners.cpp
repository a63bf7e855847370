#include <algorithm>

#include "platform/device.h"
#include "src/init/news.h"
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

// What other players did: a text with a name in it. The player may have seen it before the banner comes: then fewer
// wait for him than at first.
struct Deed {
    const char *type, *text, *slug, *placeholder, *name;
    double (*waiting)(const Value& payload) = [](const Value&) { return 1.0; };  // so many of its kind for the player
};
constexpr Deed deeds[] = {
    {"friendRequest", "n_friendrequest", "notification", "friendName", "name",
        [](const Value&) { return double(dataManager->friendInvitationCount.unseen()); }},
    {"friendAccept", "n_friendaccepted", "notification", "friendName", "name",
        [](const Value&) { return double(dataManager->newFriendCount.unseen()); }},
    {"userLike", "n_newlike", "notification", "name", "sender::name"},
    {"gifting", "n_newgift", "gift", "name", "sender::name",
        [](const Value&) { return double(dataManager->giftNotificationCount.unseen()); }},
    {"messaging", "n_privatemessage", "notification", "name", "item::user::name",
        [](const Value& payload) {
            if (uiManager->getCurrentOverlayName() == "src.view.chat.chat") return 0.0;  // it is read there
            auto talk = dataManager->getInboxEntry(payload.at("item::user::_id").text());
            return talk["meta"]["unreads"].number(0);
        }},
};

// A banner that shows or waits says the same: three messages of one friend are one piece of news.
bool isTold(const std::string& text, const Value& names) {
    auto saysSo = [&](const notificationDataVO& banner) {
        return banner.p_notificationText == text && banner.p_textParams == names;
    };
    auto* current = ingameNotificationManager->getCurrentNotificationData();
    return (current && saysSo(*current)) || std::ranges::any_of(dataManager->getIngameNotifications(),
                                                [&](auto& waiting) { return saysSo(waiting.second); });
}

void tellDeed(const Deed& deed, const Value& payload) {
    std::string text = std::string("notification.") + deed.text;
    Value names{{deed.placeholder, payload.at(deed.name)}};
    if (isTold(text, names)) return;
    dataManager->saveNotification({.p_notificationTarget = "user",
        .p_notificationType =
            std::string_view(deed.type) == "friendRequest" ? payload["type"].text("textparam") : "textparam",
        .p_notificationText = text,
        .p_notificationSlug = deed.slug,
        .p_notificationParam = Value::record(),
        .p_textParams = names,
        .p_givesWay = true,
        .p_isSettled = [&deed, payload, told = std::max(1.0, deed.waiting(payload))] {
            return deed.waiting(payload) < told;
        }});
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
    for (auto& deed : deeds)
        if (type == deed.type) tellDeed(deed, payload);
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
}  // namespace

void setupNotification(const Value& message) {
    store(message);
    ingameNotificationManager->showNotificationsDelayed(device->info.isSimulator() ? std::optional(1ms) : std::nullopt);
}
