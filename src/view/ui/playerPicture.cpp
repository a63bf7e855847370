#include "src/view/ui/playerPicture.h"

#include "src/manager/appConfig.h"
#include "src/manager/assetManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

PlayerPicture::PlayerPicture(const Options& o) {
    std::string address = o.avatar.empty() ? appConfig->getSetting("defaultAvatar").text() : o.avatar;
    if (!address.starts_with("http")) address = "http:" + address;
    auto face = add<Group>();
    face->add<RemoteSourceImage>({},
        {.url = address,
            .width = o.size,
            .height = o.size,
            .placeholder = "dailybonus/friends_facebook",
            .onSettled = o.onSettled});
    assetManager->setMask(face, "player_img_mask", {.xScale = o.size / 138, .yScale = o.size / 138});
    auto ring = insert(assetManager->getImageRect(o.ring));
    ring->resize(o.size, o.size);
    if (o.premium) {
        ring->tint = {0.886, 0.290, 0.745};
        auto badge = insert(assetManager->getImageRect("common/avatar_premium_badge"));
        badge->x = 0.36 * o.size, badge->y = -0.36 * o.size;
        badge->xScale = badge->yScale = 0.6 + o.size / 200;
    }
    if (o.opener.empty()) return;
    onTap = clicking([profile = Value{{"userId", o.userId}, {"opener", o.opener}}] {
        uiManager->showOverlay("src.view.profile.otherprofile", profile);
    });
}
