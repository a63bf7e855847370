#include "src/view/profile/tab.h"

#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/touchButtons.h"

void ProfileTab::closeProfile() {
    uiManager->tellRefusal("profile.alert_message_conn_error", "profile.alert_title_conn_error");
    uiManager->hideOverlay();
}

void ProfileTab::onNews(const Callback<>& renew) {
    listen(connectionManager->socialNews, renew);
    listen(connectionManager->liveAgain, renew);
}

bool ProfileTab::stepBack() {
    if (!dialog_) return false;
    onClose_();
    return true;
}

Ref<Group> ProfileTab::openDialog(Point closeButton, Callback<> onClose, Callback<> onTapBeside) {
    closeDialog();
    onClose_ = onClose;
    auto middle = root()->contentToLocal({layoutManager->getCenterX(), layoutManager->getCenterY()});
    dialog_ = root()->add<Group>({.x = middle.x, .y = middle.y});
    dialog_->add<Darkener>()->onTap = onTapBeside ? onTapBeside : onClose;
    auto box = dialog_->add<Group>();
    dialog_->add<TouchGroupButton>(
        {.x = closeButton.x, .y = closeButton.y}, {.picture = "popup/btn_close", .onTap = onClose});
    return box;
}
