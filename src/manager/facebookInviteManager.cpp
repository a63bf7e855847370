#include "src/manager/facebookInviteManager.h"

#include "platform/address.h"
#include "platform/alert.h"
#include "platform/plugins.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/utils/log.h"

namespace {
void book(const Value& ids) {
    connectionManager->inviteFriends(ids, [all = double(ids.size())](const Value& answer) {
        if (!answer) return uiManager->tellRefusal();
        double paid = answer["paid"].number(all);  // some were invited before
        if (paid < 1) return;
        double chips = paid * dataManager->config["invite_bonus_amount"].number(0);
        alert(_S("fbinvite.congrats_chips"), _S("fbinvite.congrats_chips_desc", {{"amount", formatNumber(chips)}}),
            {_S("div.label_ok")});
    });
}

void chooseFriends(const facebookInviteManager::Options& how) {
    Value texts{{"title", _S(how.title)}, {"message", _S(how.message)}};
    socialLogin->showDialog("apprequests", texts, [](const Value& event) {
        if (!event["didComplete"].isTrue()) return;
        std::string address = event["response"].text();  // "…?request=1&to%5B0%5D=17&to%5B1%5D=4": 17 and 4
        auto ids = fieldsOf(address.substr(address.find('?') + 1))["to"].items();
        if (!ids.empty()) book(Value::list(ids));
    });
}
}  // namespace

void facebookInviteManager::inviteDialog(const Options& how) {
    if (!socialLogin) return;
    if (socialLogin->canShare()) return chooseFriends(how);
    auto permissions = getDefaultFacebookPermissions();
    permissions.insert(permissions.end(), how.morePermissions.begin(), how.morePermissions.end());
    socialLogin->login(dataManager->getFacebookAppId(), permissions, [how](const SocialLogin::Session& session) {
        if (session.phase != "login") return void(__d("invitation: " + session.phase));
        how.onLogin(session.token);
        chooseFriends(how);
    });
}
