#include "src/view/ui/bottombar/chatPanel.h"

#include "platform/unicode.h"
#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

namespace {
Color colorOf(const std::string& group) {
    if (group == "member") return themeManager->getDefaultTextColor();
    if (group == "moderator" || group == "admin") return {1, 0.44, 1};
    return {0.6, 0.6, 0.6};
}
}  // namespace

ChatPanel::ChatPanel(const Options&) {
    listen(connectionManager->chatMessages, "chatbar", [this](const ChatListenerEventVO& event) {
        constexpr double freshFor = 30;
        if (event.cmd == "connected") lines_.clear();
        if (event.cmd != "msg" || event.data["time"].number(0) <= dataManager->getServerTime() - freshFor) return;
        lines_.push_back(event.data);
        if (!cadence_) cadence_ = every(2s, [this] { showNext(); });
    });
    listen(connectionManager->chatClears, "chatbar", [this] { lines_.clear(); });
    onTap = clicking([] { uiManager->showOverlay("src.view.chat.chat"); });
}

void ChatPanel::showHideChatPanel(bool isWanted) {
    auto from = dataManager->config["chatblock_level"].number();
    visible = isWanted && dataManager->level && from && *dataManager->level >= *from;
}

void ChatPanel::showNext() {
    if (lines_.empty()) return cancel(cadence_);
    if (uiManager->getCurrentSceneName() == sceneNames::lobby) showLine(lines_.front());
    lines_.pop_front();
}

// It rises into its row, and out of it when the next one is due.
void ChatPanel::showLine(const Value& line) {
    auto message = unescape(line["message"].text());
    if (message.empty() || adManager->isKwizzAdReady()) return;
    auto row = add<Group>({.y = 24, .alpha = 0});
    assetManager->getImageRectAdd(row, "topbar4/chat_notification", {.x = 4, .xScale = 0.4, .yScale = 0.4});
    auto name = row->add<Text>({.x = 10, .anchorX = 0},
        {.text = line["nickname"].text() + ": ", .font = regularFont, .size = 7, .fill = colorOf(line["ug"].text())});
    row->add<Text>({.x = 10 + name->width(), .anchorX = 0},
        {.text = utf8Beginning(message, 100), .font = regularFont, .size = 8, .width = 200});
    to(row, {.y = 0, .alpha = 1});
    to(row, {.y = -8, .alpha = 0}, {.delay = 2000ms, .onComplete = [row] { row->removeSelf(); }});
}
