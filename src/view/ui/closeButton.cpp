#include "src/view/ui/closeButton.h"

#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"

Ref<TouchGroupButton> addCloseButton(const Ref<Group>& group, Callback<> onTap) {
    constexpr double inset = 17.5;
    if (!onTap) onTap = [] { uiManager->hideOverlay(); };
    return group->add<TouchGroupButton>(
        {.x = layoutManager->getWidth() / 2 - inset, .y = inset - layoutManager->getHeight() / 2},
        {.picture = "popup/btn_close", .onTap = std::move(onTap)});
}
