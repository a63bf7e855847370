#include "tests/fit.h"

#include <map>

#include "platform/desktop/textures.h"
#include "platform/stage.h"
#include "platform/value.h"
#include "src/view/ui/confettiCannon.h"

namespace {
struct Piece {
    const Object* object;
    Transform fromContent;
    Box box, inContent;
    double alpha;
};

// In the order of drawing. What a list or window cuts off is left out.
void collect(const Object& object, const Transform& parent, double alpha, const Box& window, std::vector<Piece>& all) {
    Transform to = parent * object.transform();
    alpha *= object.alpha;
    if (!object.visible || alpha < 0.3 || to.determinant() == 0 || object.mask()) return;  // a mask hides most of it
    if (dynamic_cast<const ConfettiCannon*>(&object)) return;                              // its paper flies past
    Box box = object.box(), inContent = to(box);
    auto* group = dynamic_cast<const Group*>(&object);
    if (!group) {
        bool isText = dynamic_cast<const Text*>(&object);
        bool isWhole =
            window.contains({inContent.x, inContent.y}) && window.contains({inContent.right(), inContent.bottom()});
        if (isText ? isWhole : inContent.touches(window)) all.push_back({&object, to.inverse(), box, inContent, alpha});
        return;
    }
    for (auto& child : group->children())
        collect(*child, to, alpha, dynamic_cast<const Clip*>(group) ? inContent : window, all);
}

double alphaOf(const Image& image, double x, double y) {  // shares of its width and height
    static std::map<std::string, Bitmap> read;
    auto [place, isNew] = read.try_emplace(image.file);
    auto& bitmap = place->second;
    if (isNew) bitmap = readBitmap(image.file);
    if (bitmap.pixels.empty()) return 0;
    Box part = image.part.width ? image.part : Box{0, 0, double(bitmap.width), double(bitmap.height)};
    auto row = size_t(part.y + y * part.height), column = size_t(part.x + x * part.width);
    return (bitmap.pixels[row * size_t(bitmap.width) + column] >> 24) / 255.;
}

bool covers(const Piece& piece, Point at) {
    if (!piece.inContent.contains(at)) return false;
    Point p = piece.fromContent(at);
    if (!piece.box.contains(p)) return false;
    if (auto* shape = dynamic_cast<const Shape*>(piece.object)) return piece.alpha * shape->fill.from.a > 0.3;
    auto* image = dynamic_cast<const Image*>(piece.object);
    if (!image || image->picture) return bool(image);
    double x = (p.x - piece.box.x) / piece.box.width, y = (p.y - piece.box.y) / piece.box.height;
    return piece.alpha * alphaOf(*image, x, y) > 0.3;
}
// Both belong to one screen. What only lies on the same stage may cover it: a drawer, a coin that flies past.
bool isBeside(const Object& one, const Object& other) {
    for (auto* group = one.parent(); group && group->parent(); group = group->parent())
        for (auto* its = other.parent(); its; its = its->parent())
            if (its == group) return true;
    return false;
}
}  // namespace

std::vector<std::string> textsThatDoNotFit() {
    std::vector<Piece> all;
    auto& area = stage->area;
    collect(*stage->root(), {}, 1, {area.left(), area.top(), area.actualWidth(), area.actualHeight()}, all);
    std::vector<std::string> found;
    for (size_t i = 0; i < all.size(); ++i) {
        auto* text = dynamic_cast<const Text*>(all[i].object);
        if (!text || text->text.size() < 3 || text->TextLook::width) continue;  // one that wraps knows its room
        Transform to = all[i].fromContent.inverse();
        Box box = all[i].box;
        auto topmost = [&](size_t from, size_t to, Point at) {  // of the pieces from `from` on and before `to`
            while (to-- > from)
                if (!dynamic_cast<const Text*>(all[to].object) && isBeside(*text, *all[to].object) &&
                    covers(all[to], at))
                    return to;
            return all.size();
        };
        size_t bearer = topmost(0, i, to(box.centre()));
        if (bearer == all.size()) continue;
        auto isBorne = [&](double x) {
            Point at = to(Point{x, box.centre().y});
            return topmost(i, all.size(), at) == all.size() && topmost(bearer, i, at) == bearer;
        };
        double left = box.x, right = box.right();
        while (left < right && !isBorne(left)) left += 0.5;
        while (left < right && !isBorne(right)) right -= 0.5;
        double beside = std::max(left - box.x, box.right() - right);
        // More is meant so: a title over rays, a screen below another.
        if (beside > 1 && beside < box.width / 6) found.push_back(text->text + " (" + numberText(beside) + ")");
    }
    return found;
}
