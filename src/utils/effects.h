#pragma once
#include <string_view>
#include <vector>

#include "platform/display.h"

Color hex2rgb(std::string_view hex);  // "ffcd48" or "#ffcd48"

// What lies below the object feels no touch on it.
inline void stopPropagation(const Ref<Object>& object) { object->swallowTouches(); }

bool isTablet();
bool isiPhone4();

// ---- short motions

void pulsate(const Ref<Object>& object, Millis time, Millis delay = 0ms);  // fades away from nearly full
void plopIn(const Ref<Object>& object, Millis time = 500ms);
void shakeObject(const Ref<Object>& object);
void blinkDisplayObject(const Ref<Object>& object, Millis time, int times);

// ---- texts over a layer of their own shape

class LayeredText : public Group {
public:
    Ref<Text> textureFg;
    Ref<Object> textureBg;  // none without a colour for it
};
// With a soft light round the letters.
Ref<LayeredText> createGlowText(
    const Text::Options& text, const std::optional<Fill>& glow, double glowAlpha = 0.8, double blur = 5);
// With a line round the letters.
Ref<LayeredText> createBorderText(
    const Text::Options& text, const std::optional<Fill>& border, double borderAlpha = 0.8);
// With a shadow on all sides.
Ref<Group> createShadowText(const Text::Options& text, const Fill& shadow = black, double anchorX = 0.5);

// A text whose letters move one by one.
class LetterRow : public Group {
public:
    std::vector<Ref<LayeredText>> letters;
};
Ref<LetterRow> buildLetterText(const Text::Options& text, const Fill& border, double spacing = 0);

// ---- shapes

Ref<Group> createEllipse(double radius, double xScale, double yScale, Color color, double blur = 0);
// A mask that lets this shape show in the middle of the screen.
std::shared_ptr<Picture> makeMask(const Ref<Object>& shape);

// ---- pictures of pictures

// A piece of the picture, from so many units after its left end.
Ref<Image> cutImage(const Ref<Image>& picture, double width, double from = 0);
// As long as the middle needs, without stretching the ends: the slice right after the left one is repeated.
Ref<Group> stretchAsset(const Ref<Image>& picture, double left, double slice, double right, double middle);

// An object as it looks now, twice, one over the other.
class Copies : public Group {
public:
    Ref<Image> copyOne, copyTwo;
};
Ref<Copies> copyDisplayObject(const Ref<Object>& object);
// Of the second one only a small window shows, which the caller moves.
Ref<Copies> makeMaskEffect(const Ref<Object>& object, Callback<Copies&, Ref<Image> /*mask*/> made = {});

// ---- typing: on Android the app itself makes room for the keyboard

void androidMoveStageAboveKeyboard();         // for the field that has the focus; none: back again
void androidMoveStageAboveKeyboardByValue();  // less, and on every device
void activateAndroidResizeHandler();          // a touch beside the field closes the keyboard
void deactivateAndroidResizeHandler();
// The field that has the focus stays right above the keyboard. At the scope's end the keyboard goes.
void makeRoomForKeyboard(Scope& screen);
