#include "src/view/chat/friendPicker.h"

#include <set>

#include "platform/scroll.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/view/profile/pieces.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double tileWidth = 190, tileHeight = 50;
}

FriendPicker::FriendPicker(const Options& o) : options_(o) {
    onEnd(o.onEnd);
    add<Darkener>()->onTap = [this] { removeSelf(); };
    box_ = add<Group>();
    addDialogGround(box_, 400, 230);
    box_->add<Text>(
        {.y = -95}, {.text = _S("premium.premium_select_friend_start_chat"), .font = boldFont, .size = 14, .fit = 330});
    add<TouchGroupButton>({.x = 195, .y = -110}, {.picture = "popup/btn_close", .onTap = [this] { removeSelf(); }});
    auto spinner = box_->add<Spinner>({.y = 15});
    connectionManager->loadFriendList(owned([=, this](const Value& answer) {
        spinner->removeSelf();
        if (answer) return showFriends(answer["friends"]);
        uiManager->tellRefusal();
        removeSelf();
    }));
}

void FriendPicker::showFriends(const Value& friends) {
    auto list = box_->add<ScrollView>({.y = 19}, {.width = 400, .height = 185, .horizontal = false});
    std::set<std::string> partners;
    for (auto& entry : dataManager->getInbox()) partners.insert(entry["item"]["user"]["_id"].text());
    size_t count = 0;
    for (auto& player : friends.items()) {
        if (partners.contains(player["_id"].text())) continue;
        double x = 5 + tileWidth / 2 + double(count % 2) * (tileWidth + 10),
               y = tileHeight / 2 + double(count / 2) * (tileHeight + 6);
        auto choose = [this, player] {
            auto pick = options_.onPick;
            removeSelf();
            pick(player);
        };
        list->addTile({.x = x, .y = y},
            {.room = {-tileWidth / 2, -tileHeight / 2, tileWidth, tileHeight},
                .fill = [=, this](const Ref<Group>& tile) {
                    tile->add<TouchGroupButton>({}, {.display = buildTile(player), .onTap = choose});
                }});
        ++count;
    }
    if (count) return;
    box_->add<Text>({.y = 10},
        {.text = _S("premium.premium_message_only_friends"),
            .font = regularFont,
            .size = 12,
            .width = 300,
            .align = Align::center});
}

Ref<Group> FriendPicker::buildTile(const Value& player) const {
    Ref<Group> face = std::make_shared<Group>();
    face->add<Shape>({}, {.width = tileWidth, .height = tileHeight, .radius = 6, .fill = dialogRowColor()});
    face->add<PlayerPicture>(
        {.x = -68}, {.avatar = player["avatar"].text(), .size = 0.58 * 79, .ring = "playerprofile/profile_player"});
    face->add<Text>(
        {.x = -40, .y = -8, .anchorX = 0}, {.text = player["name"].text(), .font = boldFont, .size = 14, .fit = 88});
    face->add<Text>({.x = -40, .y = 9, .anchorX = 0},
        {.text = _S("premium.premium_label_level") + " " + player["level"].text(), .font = regularFont, .size = 11});
    assetManager->getImageRectAdd(face, "premium/btn_accept", {.x = 74, .xScale = 0.7, .yScale = 0.7});
    return face;
}
