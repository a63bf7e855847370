#include "src/manager/facebookShareManager.h"

#include <cctype>

#include "platform/plugins.h"
#include "platform/unicode.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

namespace {
std::string webSite() {
    std::string name = utf8Lower(dataManager->getAppName());
    std::erase_if(name, [](unsigned char letter) { return !std::isalnum(letter); });
    return "https://www." + name + ".example";
}
}  // namespace

bool facebookShareManager::isFeatureAvailable() {
    return dataManager->isFeatureEnabled("facebook-share") && dataManager->userIsFacebookConnected();
}

void facebookShareManager::shareWithFacebook(const Story& story) {
    if (!isFeatureAvailable() || !socialLogin) return __d("facebook-share function is not available");
    Value sent{{"link", story.link.empty() ? webSite() : story.link}};
    if (!story.description.empty()) sent.set("description", story.description);
    if (!story.picture.empty()) sent.set("picture", story.picture);
    socialLogin->showDialog("feed", sent);
}
