#include "platform/device.h"
#include "src/init/news.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/uiManager.h"

namespace {

// Wins of others. Real prizes are for one edition only.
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
        .p_isOfOthers = true});
}

// What other players did: a text with a name in it.
struct Deed {
    const char *type, *text, *slug, *placeholder, *name;
};
constexpr Deed deeds[] = {
    {"friendRequest", "n_friendrequest", "notification", "friendName", "name"},
    {"friendAccept", "n_friendaccepted", "notification", "friendName", "name"},
    {"userLike", "n_newlike", "notification", "name", "sender::name"},
    {"gifting", "n_newgift", "gift", "name", "sender::name"},
    {"messaging", "n_privatemessage", "notification", "name", "item::user::name"},
};

void store(const Value& message) {
    auto target = message["target"].text(), type = message["type"].text();
    auto payload = message["payload"];
    if (target == "broadcast") return announceWin(message);
    if (type == "messaging" && uiManager->getCurrentOverlayName() == "src.view.chat.chat") return;  // it is read there
    for (auto& deed : deeds)
        if (type == deed.type)
            dataManager->saveNotification({.p_notificationTarget = target,
                .p_notificationType = type == "friendRequest" ? payload["type"].text("textparam") : "textparam",
                .p_notificationText = std::string("notification.") + deed.text,
                .p_notificationSlug = deed.slug,
                .p_notificationParam = Value::record(),
                .p_textParams = {{deed.placeholder, payload.at(deed.name)}},
                .p_isOfOthers = true});
    if (type == "payload")
        dataManager->saveNotification({.p_notificationTarget = target,
            .p_notificationType = "progress",
            .p_notificationText = "notification.fortune_charge",
            .p_notificationSlug = "fortune",
            .p_progress = payload.at("user::fortune::user::charge").number(0) / 100});
    if (type == "notification")
        dataManager->saveNotification({.p_notificationTarget = target,
            .p_notificationType = payload["type"].text(),
            .p_notificationText = "notification." + payload["textSlug"].text(),
            .p_notificationSlug = payload["slug"].text(),
            .p_notificationParam = payload["param"],
            .p_offerSlug = payload["offerSlug"].text(),
            .p_offerUrl = payload["offerUrl"].text(),
            .p_progress = payload["progress"].number()});
    if ((type == "challenge" || type == "journey") && payload.at("progress::challenge::newStar").isTrue())
        dataManager->saveNotification({.p_notificationTarget = "journey",
            .p_notificationType = type,
            .p_notificationText = "notification.n_newStar",
            .p_notificationSlug = "notification",
            .p_notificationParam = payload["progress"]});
}
}  // namespace

void setupNotification(const Value& message) {
    store(message);
    ingameNotificationManager->showNotificationsDelayed(device->info.isSimulator() ? std::optional(1ms) : std::nullopt);
}
