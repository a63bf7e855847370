#include "src/view/ui/messageField.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"

Ref<TextField> addMessageField(const Ref<Group>& group, double y) {
    auto ground = assetManager->getImageRectAdd(group, "feedback/feedback_text", {.y = y});
    return group->add<TextField>({.y = y},
        {.width = ground->width() - 16,
            .height = ground->height() - 10,
            .placeholder = _S("chat.c_enter_message"),
            .size = 13,
            .color = white,
            .background = false,
            .lines = true});
}
