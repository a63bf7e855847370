#include "src/manager/vkManager.h"

#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/utils/log.h"

void VkManager::login() const {
    if (!vkLogin) return __d("vk: there is no plug-in");
    vkLogin->login(appConfig->getSetting("vkAppId").text(), {"messages", "friends", "wall", "photos"},
        [](const SocialLogin::Session& session) { __d("vk: " + session.phase); });
}
