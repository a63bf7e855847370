#include "platform/stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/screen.h"
#include "platform/swallow.h"

Stage::~Stage() {
    native_->removeSelf();
    root_->removeSelf();
}

namespace {
constexpr Millis secondTap = 400ms;  // at most so long after the first
constexpr double fingertip = 30;
constexpr double thumb = 10;  // beside a small button, and still meant for it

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

// The topmost one that feels a finger.
std::shared_ptr<Object> feeling(const Objects& found) {
    auto first =
        std::find_if(found.begin(), found.end(), [](auto& object) { return object->onTap || object->onTouch; });
    return first == found.end() ? nullptr : *first;
}

// Nearest first.
std::vector<Point> around(Point at) {
    std::vector<Point> all;
    for (double far : {thumb / 3, thumb * 2 / 3, thumb})
        for (double angle = 0; angle < 2 * std::numbers::pi; angle += std::numbers::pi / 4)
            all.push_back({at.x + far * std::cos(angle), at.y + far * std::sin(angle)});
    return all;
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

std::shared_ptr<Object> Stage::tappable(const Objects& found) {
    auto first = std::find_if(found.begin(), found.end(), [](auto& object) { return bool(object->onTap); });
    return first == found.end() ? nullptr : *first;
}

bool Stage::isStray(Point at, const std::shared_ptr<Object>& target) const {
    return lastTap_ && loop->sinceStart() < lastTap_->time + secondTap &&
           std::hypot(at.x - lastTap_->at.x, at.y - lastTap_->at.y) < fingertip && target != lastTap_->target.lock();
}

void Stage::touch(Touch::Phase phase, Point at, int id) {
    if (!multitouch && phase == Touch::began && !presses_.empty() && !presses_.contains(id)) return;
    if (phase != Touch::began && !presses_.contains(id)) return;
    if (phase == Touch::began && rests() && native_->children().empty()) return;
    if (screen) screen->hurry();
    Objects now = under(at);
    auto target = tappable(now);
    if (auto ground = feeling(now); phase != Touch::moved && (!ground || ground->onTap == swallowTap))
        for (Point near : around(at)) {
            Objects there = under(near);
            auto button = tappable(there);
            if (!button || button->onTap == swallowTap) continue;
            if (ground && std::find(there.begin(), there.end(), ground) == there.end()) continue;  // it lies below
            target = button;
            break;
        }
    if (phase == Touch::began) presses_[id] = {at, isStray(at, target) ? nullptr : target};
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
    if (phase != Touch::ended || !press.target || press.target != target) return;
    lastTap_ = {at, loop->sinceStart(), target};
    loop->run(Callback<>(target->onTap));
}

void Stage::whenReleased(const Callback<>& f) const {
    if (!isTouched()) return f();
    loop->after(200ms, [=, this] { whenReleased(f); });
}

void Stage::setFocus(const Ref<Object>& object, int id) {
    focus_[id] = object;
    if (auto press = presses_.find(id); press != presses_.end()) press->second.target = nullptr;
}
