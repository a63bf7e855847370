#include "src/manager/dataManager.h"
#include "src/manager/facebookInviteManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/genericButton.h"

namespace {
void invite() {
    facebookInviteManager::inviteDialog({.title = "profile.title_fb_invite",
        .message = "profile.message_fb_invite",
        .morePermissions = {"publish_actions"},
        .onLogin = [](const std::string& token) {
            dataManager->setFacebookToken(token);
            dataManager->storeTable("facebook", {{"token", token}});
        }});
}

// Asks at once whom the player invites from his social network, and again by its button.
class InvitePage : public ProfileTab {
    void init() override {
        root()->add<GenericButton>(
            {.y = height / 2}, {.label = _S("profile.title_fb_invite"), .width = 220, .onTap = invite});
        invite();
    }
};
const ViewModule<InvitePage> module{"src.view.profile.friends"};
}  // namespace
