#include "src/view/ui/topbar/profileBadges.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr const char* chatOverlay = "src.view.chat.chat";
}

ProfileBadges::ProfileBadges(const Options&) {
    auto chat = add<Group>({.x = 34});
    assetManager->getImageRectAdd(chat, "topbar4/chat_notification", {.y = 8});
    messages_ = assetManager->getImageRectAdd(chat, "topbar4/message_notification", {.y = -9});
    lineCount_ = chat->add<Text>({.y = 7}, {.font = regularFont, .size = 10});
    chat->onTap = clicking([this] {
        countLines({.cmd = "connected"});
        uiManager->showOverlay(chatOverlay);
    });
    notifications_ = add<Group>({.x = 17, .y = -11});
    assetManager->getImageRectAdd(notifications_, "topbar4/generic_notification", {.xScale = 0.7, .yScale = 0.7});
    count_ = notifications_->add<Text>({}, {.font = regularFont, .size = 8});
    listen(connectionManager->updates, [this](const ChangeEventVO&) { update(); });
    listen(connectionManager->chatMessages, [this](const ChatListenerEventVO& news) { countLines(news); });
    update();
}

// A new connection begins at none.
void ProfileBadges::countLines(const ChatListenerEventVO& news) {
    if (uiManager->getCurrentOverlayName() != chatOverlay) ++lines_;
    if (news.cmd == "connected") lines_ = 0;
    lineCount_->text = lines_ > 0 && dataManager->lobbyChat ? std::to_string(lines_) : "";
}

void ProfileBadges::update() {
    int count = dataManager->getNotificationCount();
    notifications_->visible = count > 0;
    count_->text = std::to_string(count);
    messages_->visible = dataManager->getMessagingUpdateCount() > 0;
}
