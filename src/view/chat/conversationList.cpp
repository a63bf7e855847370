#include "src/view/chat/conversationList.h"

#include <set>

#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/touchButtons.h"

namespace {
std::string idOf(const Value& entry) { return entry["meta"]["conversationId"].text(); }

std::string timeOf(double seconds) {
    return localTime(seconds, "%H:%M ") + localizationManager->getLocaleDate(seconds);
}
}  // namespace

ConversationList::ConversationList(const Options& o) : options_(o) {
    list_ = add<ScrollView>(
        {.anchorX = 0, .anchorY = 0}, {.width = width, .height = o.height, .horizontal = false, .hideScrollBar = true});
}

void ConversationList::drawChannels(bool removing) {
    cover_->removeSelf();
    if (removing) {
        auto screen = layoutManager->getActualSize();
        cover_ = add<Shape>({.alpha = 0}, {.width = 2 * screen.width, .height = 2 * screen.height});
        cover_->hitTestable = true;
        cover_->onTouch = [this](const Touch& touch) {
            if (touch.phase == Touch::ended && !stage->isStray({touch.x, touch.y})) drawChannels();
        };
        cover_->toBack();
        toFront();
    }
    auto entries = dataManager->getInbox();
    std::set<std::string> there;
    for (auto& entry : entries) there.insert(idOf(entry));
    std::erase_if(rows_, [&](auto& row) {
        bool isThere = there.contains(row.first);
        if (!isThere) row.second.tile->removeSelf();
        return !isThere;
    });
    std::stable_sort(entries.begin(), entries.end(),
        [](auto& a, auto& b) { return a["item"]["created"].number(0) > b["item"]["created"].number(0); });
    for (size_t i = 0; i < entries.size(); ++i) addChannel(entries[i], 44 * double(i), removing);
    list_->contentRenewed();
}

void ConversationList::addChannel(const Value& entry, double y, bool removing) {
    auto& row = rows_[idOf(entry)];
    if (!row.tile) row.tile = list_->addTile({.y = y}, {.room = {0, 0, width, 42}});
    row.tile->y = y;
    row.created = entry["item"]["created"], row.text = entry["item"]["text"], row.unread = entry["meta"]["unreads"];
    row.tile->fillAnew([=, this](const Ref<Group>& group) { fill(group, entry, removing); });  // a finger may be on it
}

void ConversationList::fill(const Ref<Group>& group, const Value& entry, bool removing) {
    auto item = entry["item"], unread = entry["meta"]["unreads"];
    rows_[idOf(entry)].ground =
        group->add<Shape>({.x = 75, .y = 21}, {.width = 140, .height = 42, .radius = 5, .strokeWidth = 1});
    highlight(idOf(entry), idOf(entry) == selected_);

    group->add<PlayerPicture>(
        {.x = 26, .y = 21}, {.avatar = item["user"]["avatar"].text(), .size = 36, .ring = "chat/chat_player_img"});
    constexpr double textX = 48;
    auto write = [&](double y, const std::string& text, double size, const Fill& fill, const std::string& font) {
        group->add<Text>({.x = textX, .y = y, .anchorX = 0},
            {.text = text, .font = font, .size = size, .fit = removing ? 66. : 77., .fill = fill});
    };
    write(10, item["user"]["name"].text(), 10, white, boldFont);
    write(22, utf8Beginning(unescape(item["text"].text()), 20), 7, white.withAlpha(0.8), regularFont);
    if (!entry["IS_TEMP_INBOX"]) write(33, timeOf(item["created"].number(0)), 6, Color{0.7, 0.7, 0.7}, regularFont);
    if (unread.number(0) > 0) {
        auto badge = group->add<Group>({.x = 40, .y = 9, .xScale = 0.7, .yScale = 0.7});
        assetManager->getImageRectAdd(badge, "topbar4/generic_notification");
        badge->add<Text>({}, {.text = unread.text(), .font = boldFont, .size = 10, .fit = 15});
    }
    group->onTap = clicking([this, entry] { options_.onOpen(entry); });
    if (!removing) {
        assetManager->getImageRectAdd(group, "premium/chat_arrow", {.x = 137, .y = 21});
        return;
    }
    group->add<TouchGroupButton>({.x = 132, .y = 21, .xScale = 0.5, .yScale = 0.5},
        {.picture = "premium/btn_delete", .onTap = [this, entry] { options_.onRemove(entry); }});
}

void ConversationList::update() {
    for (auto& entry : dataManager->getInbox()) {
        auto found = rows_.find(idOf(entry));
        if (found == rows_.end()) return drawChannels();
        auto [tile, ground, created, text, unread] = found->second;
        bool isSame = created == entry["item"]["created"] && text == entry["item"]["text"];
        if (isSame && unread == entry["meta"]["unreads"]) continue;
        addChannel(entry, tile->y, bool(cover_));
        if (!isSame) from(rows_[idOf(entry)].ground, {.alpha = 0.2}, {.time = 400ms});
    }
}

void ConversationList::select(const std::string& conversation) {
    highlight(selected_, false);
    highlight(selected_ = conversation, true);
}

void ConversationList::highlight(const std::string& conversation, bool on) {
    auto found = rows_.find(conversation);
    if (found == rows_.end()) return;
    found->second.ground->fill = on ? white.withAlpha(0.2) : black.withAlpha(0.3);
    found->second.ground->stroke = on ? hex2rgb("d7a82a") : white.withAlpha(0.15);
}
