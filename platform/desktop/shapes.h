#pragma once
#include "platform/desktop/batch.h"

uint32_t packed(const Color& color, double alpha);
Color operator*(const Color& a, const Color& b);
// The colour of a fill at a point of its box, given in shares.
Color colorAt(const Fill& fill, double x, double y);

// A shape's inside and its edge line as triangles whose borders fade out over a pixel.
Mesh insideOf(const Shape& shape, const Transform& toPixels, double alpha);
Mesh strokeOf(const Shape& shape, const Transform& toPixels, double alpha);
