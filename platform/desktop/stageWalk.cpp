#include "platform/desktop/stageWalk.h"

#include "platform/stage.h"

void StageWalk::walk(const Transform& toPixels) {
    here_ = {toPixels, 1};
    onTop_.clear();
    reachedTop_ = false;
    show(*stage->root());
    reachedTop_ = true;
    for (auto& [object, where] : onTop_) {
        here_ = where;
        show(*object);
    }
    here_ = {toPixels, 1};
    show(*stage->native());
}

void StageWalk::show(Object& object) {
    if (!object.visible || object.alpha <= 0) return;
    if (object.liesOnTop() && !reachedTop_) {
        onTop_.emplace_back(&object, here_);
        return;
    }
    Here before = here_;
    here_.toPixels = here_.toPixels * object.transform();
    here_.alpha *= object.alpha;
    reach(object);
    here_ = before;
}

void StageWalk::draw(const Group& group) {
    for (auto& child : group.children()) show(*child);
}

double StageWalk::pixelsAUnit() const {
    const Transform& t = here_.toPixels;
    return std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
}
