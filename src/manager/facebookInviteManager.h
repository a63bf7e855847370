#pragma once

// Invitations to friends of the player's social network. The service pays chips for each of them.
namespace facebookInviteManager {
void inviteDialog();
}
