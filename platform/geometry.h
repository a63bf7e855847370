#pragma once
#include <algorithm>
#include <cmath>
#include <string_view>

// Colours and alpha run from 0 to 1.
struct Color {
    double r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
    Color withAlpha(double alpha) const { return {r, g, b, alpha}; }
};
inline constexpr Color white{}, black{0, 0, 0, 1};

enum class Side { down, up, left, right };

// What a shape or text is filled with: one colour, or two that run into each other.
struct Fill {
    enum class Kind { plain, linear, radial, rays };
    Kind kind = Kind::plain;
    Color from = {}, to = {};
    Side direction = Side::down;  // linear: towards `to`

    // radial: centre and the two radii as shares of the box; rays: sunbeams from the centre
    double x = 0.5, y = 0.5, inner = 0, outer = 0.5, aspect = 1, seed = 0;
    Color base = {0, 0, 0, 0};  // radial: outside the outer radius

    Fill() = default;
    Fill(Color c) : from(c), to(c) {}
    Fill(Color start, Color end, Side towards = Side::down)
        : kind(Kind::linear), from(start), to(end), direction(towards) {}
    bool operator==(const Fill&) const = default;
};

struct Point {
    double x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

struct Box {
    double x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Box&) const = default;
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Point centre() const { return {x + width / 2, y + height / 2}; }
    bool contains(Point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    bool touches(const Box& o) const { return x < o.right() && o.x < right() && y < o.bottom() && o.y < bottom(); }
};

// A step from one object's units to another's: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Transform operator*(const Transform& inner) const {  // first inner, then this
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    double determinant() const { return a * d - b * c; }
    Transform inverse() const {
        double k = 1 / determinant();
        return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
    }
    Box operator()(const Box& box) const {  // the upright box round the turned one
        auto corner = [&](double px, double py) { return (*this)(Point{px, py}); };
        Point corners[] = {corner(box.x, box.y), corner(box.right(), box.y), corner(box.x, box.bottom()),
            corner(box.right(), box.bottom())};
        auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
        auto [top, bottom] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
        return {left, top, right - left, bottom - top};
    }
};
