#include "src/view/ui/bottombar/regInfoView.h"

#include "platform/touch.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"

RegInfoView::RegInfoView(const Options&) {
    if (dataManager->isUserEmailSet()) return;
    add<Shape>({}, {.width = 100, .height = 25, .radius = 7, .fill = themeManager->getDefaultButtonColor()});
    add<Text>({}, {.text = capitals(_S("login.label_register")), .font = boldFont, .size = 10});
    onTouch = [](const Touch& touch) {
        if (touch.phase == Touch::began) mainBar->showSuperTeaser("login", false, false);
        return true;
    };
    listen(
        connectionManager->updates, "onRegisteredInfoBorromBar", [this](const ChangeEventVO&) { leaveIfRegistered(); });
}

void RegInfoView::leaveIfRegistered() {
    if (dataManager->isUserEmailSet()) removeSelf();
}

void RegInfoView::setVisible(bool isWanted) {
    to(self(), {.alpha = isWanted ? 1 : 0}, {.time = 250ms});
    leaveIfRegistered();
}
