#pragma once
#include "platform/display.h"

// Moves an object into another group, and home again when that group leaves the display. Of several borrowers the last
// one has it, and only that one gives it back.
inline void lend(const Ref<Object>& object, const Ref<Group>& to, Callback<> bringHome) {
    struct Loan : Widget {
        using Widget::Widget, Scope::onEnd;
    };
    to->insert(object);
    to->add<Loan>()->onEnd([object, borrower = &*to, bringHome] {
        if (object->parent() == borrower) bringHome();
    });
}
