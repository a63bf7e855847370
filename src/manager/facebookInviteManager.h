#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"

// Invitations to friends of the player's social network. The service pays chips for each of them.
namespace facebookInviteManager {
struct Options {
    std::string title = "fbinvite.dialog_invite", message = "fbinvite.dialog";  // keys of texts
    std::vector<std::string> morePermissions = {};
    Callback<const std::string& /*token*/> onLogin = {};  // the player had to log in there first
};
void inviteDialog(const Options& how = {});
}  // namespace facebookInviteManager
