#include "src/view/ui/playerPicture.h"

#include "src/manager/appConfig.h"
#include "src/manager/assetManager.h"
#include "src/view/ui/remoteSourceImage.h"

PlayerPicture::PlayerPicture(const Options& o) {
    std::string address = o.avatar.empty() ? appConfig->getSetting("defaultAvatar").text() : o.avatar;
    if (!address.starts_with("http")) address = "http:" + address;
    auto face = add<Group>();
    face->add<RemoteSourceImage>(
        {}, {.url = address, .width = 25, .height = 25, .placeholder = "dailybonus/friends_facebook"});
    assetManager->setMask(face, "player_img_mask", {.xScale = 0.18, .yScale = 0.18});
    auto ring = insert(assetManager->getImageRect("leaderboard/player_circle"));
    if (!o.premium) return;
    ring->tint = {0.886, 0.290, 0.745};
    auto badge = insert(assetManager->getImageRect("common/avatar_premium_badge"));
    badge->x = 9, badge->y = -9;
    badge->xScale = badge->yScale = 0.7;
}
