#include "src/manager/scenes.h"

#include "src/manager/darkener.h"

Scenes::Scenes() { stage->root()->insert(group_, 0); }

Scenes::~Scenes() {
    end();
    for (auto& [name, scene] : kept_) scene->close(scene);
    group_->removeSelf();
}

std::shared_ptr<Scene> Scenes::scene(const std::string& name) const {
    auto found = kept_.find(name);
    return found == kept_.end() ? nullptr : found->second;
}

bool Scenes::goTo(const std::string& name, const Params& params, SceneEffect effect) {
    finish();
    auto old = current(), next = scene(name);
    bool isNew = !next;
    if (isNew) next = makeView<Scene>(name);
    if (!next) return false;
    if (old) old->willHide();
    if (old == next) old->hidden();  // left and entered again
    kept_[name] = next;
    if (isNew) next->create();
    name_ = name;
    next->renew();
    group_->insert(next->root());
    next->root()->visible = true;
    next->show(params);
    if (name_ != name || scene(name) != next) return true;  // it has gone elsewhere already

    Ref<Object> cover;  // who leaves feels nothing any more
    if (old && old != next) cover = old->root()->add<Darkener>({}, {.alpha = 0});
    finish_ = [old, next, cover] {
        cover->removeSelf();
        if (old && old != next) {
            old->hidden();
            old->end();
            old->root()->visible = false;
            motions->cancel(old->root());
            old->root()->x = 0;  // it may come back without sliding
        }
        next->root()->x = 0;
        next->root()->alpha = 1;
        next->shown();
    };
    if (effect.kind == SceneEffect::none || effect.time == 0ms) {
        finish();
        return true;
    }
    double width = stage->area.actualWidth();
    Motion how{.time = effect.time, .easing = effect.kind == SceneEffect::slideLeft ? outQuad : linear};
    if (effect.kind == SceneEffect::slideLeft) {
        next->root()->x = width;
        if (old && old != next) to(old->root(), {.x = -width}, how);
    } else {
        next->root()->alpha = 0;
    }
    how.onComplete = [this] { finish(); };
    moving_ = to(next->root(), {.x = 0, .alpha = 1}, how);
    return true;
}

void Scenes::finish() {
    cancel(moving_);
    std::exchange(finish_, {})();
}

void Scenes::remove(const std::string& name) {
    if (name == name_) {
        finish();
        name_ = "";
    }
    auto removed = kept_.extract(name);
    if (removed) removed.mapped()->close(removed.mapped());
}
