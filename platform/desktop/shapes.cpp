#include "platform/desktop/shapes.h"

#include <numbers>

uint32_t packed(const Color& color, double alpha) {
    double a = color.a * alpha * 255;
    auto part = [](double x) { return uint32_t(std::clamp(x, 0.0, 255.0) + 0.5); };
    return part(a) << 24 | part(color.b * a) << 16 | part(color.g * a) << 8 | part(color.r * a);
}

Color operator*(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Color colorAt(const Fill& fill, double x, double y) {
    if (fill.kind != Fill::Kind::linear) return fill.from;
    double way = fill.direction == Side::down    ? y
                 : fill.direction == Side::up    ? 1 - y
                 : fill.direction == Side::right ? x
                                                 : 1 - x;
    way = std::clamp(way, 0.0, 1.0);
    auto mix = [&](double from, double to) { return from + (to - from) * way; };
    return {mix(fill.from.r, fill.to.r), mix(fill.from.g, fill.to.g), mix(fill.from.b, fill.to.b),
        mix(fill.from.a, fill.to.a)};
}

namespace {
// Lays rings round a shape, each at some distance from its edge.
class Rings {
    const Transform& toPixels_;
    Box box_;
    double radius_, xScale_, yScale_;
    int steps_;  // in each round corner
    size_t size_ = 0;

public:
    Mesh mesh;

    Rings(const Shape& shape, const Transform& toPixels) : toPixels_(toPixels), box_(shape.box()) {
        radius_ = std::clamp(shape.radius, 0.0, std::min(box_.width, box_.height) / 2);
        xScale_ = std::max(1e-6, std::hypot(toPixels.a, toPixels.b));
        yScale_ = std::max(1e-6, std::hypot(toPixels.c, toPixels.d));
        steps_ = radius_ > 0 ? std::clamp(int(2 * std::sqrt(radius_ * std::max(xScale_, yScale_))), 3, 40) : 0;
    }
    double scale() const { return std::sqrt(xScale_ * yScale_); }

    // Outwards by some units and some pixels; the colour is asked for by the place in the box.
    template <class F>
    void add(double units, double pixels, F color) {
        size_t first = mesh.points.size();
        double xOut = units + pixels / xScale_, yOut = units + pixels / yScale_;
        for (int corner = 0; corner < 4; ++corner) {
            double xSide = corner == 1 || corner == 2 ? 1 : -1, ySide = corner >= 2 ? 1 : -1;
            for (int i = 0; i <= steps_; ++i) {
                double angle = (corner + 2 + double(i) / std::max(1, steps_)) * std::numbers::pi / 2;
                Point way = steps_ ? Point{std::cos(angle), std::sin(angle)} : Point{xSide, ySide};
                auto reach = [&](double middle, double half, double side, double way, double out) {
                    double r = radius_ + out;  // a line inside a round corner ends in a sharp one
                    double place = side * (half - radius_) + (r > 0 ? way : side) * r;
                    return middle + (place * side < 0 ? 0 : place);
                };
                Point p{reach(box_.centre().x, box_.width / 2, xSide, way.x, xOut),
                    reach(box_.centre().y, box_.height / 2, ySide, way.y, yOut)};
                double u = (p.x - box_.x) / box_.width, v = (p.y - box_.y) / box_.height;
                Point at = toPixels_(p);
                mesh.points.push_back({float(at.x), float(at.y), float(u), float(v), color(u, v)});
            }
        }
        size_ = mesh.points.size() - first;
        if (first) join(first - size_, first);
    }
    void fillFirst() {
        for (size_t i = 2; i < size_; ++i)
            for (size_t corner : {size_t(0), i - 1, i}) mesh.corners.push_back(uint16_t(corner));
    }

private:
    void join(size_t inner, size_t outer) {
        for (size_t i = 0; i < size_; ++i) {
            size_t next = (i + 1) % size_;
            for (size_t corner : {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next})
                mesh.corners.push_back(uint16_t(corner));
        }
    }
};

bool isUpright(const Transform& t) {
    return (std::abs(t.b) < 1e-9 && std::abs(t.c) < 1e-9) || (std::abs(t.a) < 1e-9 && std::abs(t.d) < 1e-9);
}
}  // namespace

Mesh insideOf(const Shape& shape, const Transform& toPixels, double alpha) {
    Rings rings(shape, toPixels);
    auto full = [&](double u, double v) { return packed(colorAt(shape.fill, u, v) * shape.tint, alpha); };
    auto none = [](double, double) { return 0u; };
    if (shape.radius <= 0 && isUpright(toPixels)) {  // hard edges: such boxes are put side by side
        rings.add(0, 0, full);
    } else {
        rings.add(0, -0.5, full);
        rings.add(0, 0.5, none);
    }
    rings.fillFirst();
    return std::move(rings.mesh);
}

Mesh strokeOf(const Shape& shape, const Transform& toPixels, double alpha) {
    Rings rings(shape, toPixels);
    double half = shape.strokeWidth / 2, pixels = shape.strokeWidth * rings.scale();
    double edge = std::min(0.5, pixels / 2);
    auto full = [&](double, double) { return packed(shape.stroke * shape.tint, alpha * std::min(1.0, pixels)); };
    auto none = [](double, double) { return 0u; };
    rings.add(-half, -0.5, none);
    rings.add(-half, edge, full);
    rings.add(half, -edge, full);
    rings.add(half, 0.5, none);
    return std::move(rings.mesh);
}
