#include "platform/stage.h"

#include <algorithm>

#include "platform/screen.h"

Stage::~Stage() {
    native_->removeSelf();
    root_->removeSelf();
}

namespace {
using Objects = std::vector<std::shared_ptr<Object>>;

void add(Objects& list, const std::shared_ptr<Object>& object) {
    if (std::find(list.begin(), list.end(), object) == list.end()) list.push_back(object);
}

// Collects what lies under a point, topmost first, each followed by its groups.
void collect(const std::shared_ptr<Object>& object, const Transform& parent, Point at, bool shown, Objects& chain,
    Objects& found) {
    if (!object->visible && !object->hitTestable) return;  // nor what is in it
    shown = shown && object->visible && object->alpha > 0;
    Transform toContent = parent * object->transform();
    if (toContent.determinant() == 0) return;
    Point local = toContent.inverse()(at);
    auto* group = dynamic_cast<Group*>(object.get());
    if (!shown && !object->hitTestable && !group) return;
    if (auto& mask = object->mask(); mask && !mask->transform()(mask->box()).contains(local)) return;
    if (dynamic_cast<Clip*>(group) && !group->box().contains(local)) return;
    chain.push_back(object);
    if (group)
        for (size_t i = group->size(); i-- > 0;)
            collect(group->children()[i], toContent, at, shown || object->hitTestable, chain, found);
    if ((shown || object->hitTestable) && object->covers(local))
        for (size_t i = chain.size(); i-- > 0;) add(found, chain[i]);
    chain.pop_back();
}
}  // namespace

Objects Stage::under(Point at) const {
    Objects found, chain;
    collect(native_.shared(), {}, at, true, chain, found);
    auto sheets = long(found.size());
    collect(root_.shared(), {}, at, true, chain, found);
    std::stable_partition(found.begin() + sheets, found.end(), [](auto& object) { return object->liesOnTop(); });
    return found;
}

void Stage::touch(Touch::Phase phase, Point at, int id) {
    if (!multitouch && phase == Touch::began && !presses_.empty() && !presses_.contains(id)) return;
    if (phase != Touch::began && !presses_.contains(id)) return;
    if (phase == Touch::began && rests() && native_->children().empty()) return;
    if (screen) screen->hurry();
    Objects now = under(at);
    if (phase == Touch::began) presses_[id] = {at, now};
    Point start = presses_[id].start;
    Touch touch{phase, id, at.x, at.y, start.x, start.y, loop->sinceStart(), {}};

    auto deliver = [&](const std::shared_ptr<Object>& object) {
        bool handled = false;
        touch.target = object;
        loop->run([&] { handled = object->onTouch(touch); });
        return handled;
    };
    touch.target = now.empty() ? nullptr : Ref<Object>(now.front());
    loop->run([&] { touches(touch); });
    if (auto focus = focus_.find(id); focus != focus_.end() && focus->second) {
        deliver(focus->second.shared());
    } else {
        for (auto& object : now)
            if (!object->gone() && object->onTouch && deliver(object)) break;
    }
    if (phase != Touch::ended && phase != Touch::cancelled) return;
    auto press = std::move(presses_.extract(id).mapped());
    focus_.erase(id);
    if (phase == Touch::ended && press.tap) tap(press, now);
}

void Stage::tap(const Press& press, const Objects& now) {
    for (auto& object : now) {
        if (object->gone() || !object->onTap) continue;
        if (std::find(press.under.begin(), press.under.end(), object) == press.under.end()) continue;
        loop->run(Callback<>(object->onTap));
        return;
    }
}

void Stage::setFocus(const Ref<Object>& object, int id) {
    focus_[id] = object;
    if (auto press = presses_.find(id); press != presses_.end()) press->second.tap = false;
}
