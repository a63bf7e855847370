#pragma once
#include "src/manager/assetManager.h"
#include "src/view/ui/remoteSourceImage.h"

// What stands for a kind of reward, on the content network.
inline std::string rewardIconPath(const std::string& kind) {
    return assetManager->getRemotePath("dynamic/dailychallenges-reel-icons/ico_" + kind);
}
inline Ref<Group> buildRewardIcon(const std::string& kind, const Place& where) {
    Ref<Group> icon = std::make_shared<Group>();
    static_cast<Place&>(*icon) = where;
    icon->add<RemoteSourceImage>(
        {}, {.url = rewardIconPath(kind), .cdn = true, .width = 60, .height = 56, .keepFirst = true});
    return icon;
}
