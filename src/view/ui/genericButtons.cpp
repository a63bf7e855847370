#include "src/view/ui/genericButtons.h"

#include "src/manager/assetManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"

namespace {
constexpr double joint = 3;  // the three pieces overlap by this much

struct Plate {
    Ref<Group> group;
    double capLeft = 0;  // where the left piece begins
};

// Two caps with a stretched piece between them, coloured by a plate that lies over them.
Plate makePlate(double width, const ButtonLook& look, const ButtonTheme& theme) {
    Plate plate{std::make_shared<Group>()};
    auto middle = assetManager->getImageRectAdd(plate.group, "common/button_mid", {.anchorX = 0});
    auto left = assetManager->getImageRectAdd(plate.group, "common/button_l", {.anchorX = 0});
    auto right = assetManager->getImageRectAdd(plate.group, "common/button_r", {.anchorX = 0});
    double cap = left->width(), scale = look.height ? look.height / left->height() : 1;
    middle->resize(width / scale + 2 + theme.sizeCorrection, middle->height());

    double from = -(middle->width() + cap) / 2 + theme.leftCorrection;
    left->x = plate.capLeft = from - theme.middleCorrection;
    middle->x = from + cap - joint;
    right->x = middle->x + middle->width() - joint + theme.middleCorrection;

    plate.group->add<Shape>({.x = theme.recX, .y = theme.recY, .alpha = theme.recAlpha},
                            {.width = cap + middle->width() + right->width() + theme.width,
                             .height = left->height() + theme.height,
                             .radius = theme.recRounded,
                             .fill = look.color.value_or(themeManager->getDefaultButtonColor())});
    if (theme.strokeSize > 0) {
        auto colour = plate.group->children().back();
        plate.group->add<Shape>({.x = theme.recX, .y = theme.recY}, {.width = colour->width(),
                                                                     .height = colour->height(),
                                                                     .radius = theme.recRounded,
                                                                     .fill = white.withAlpha(0),
                                                                     .stroke = theme.strokeColor,
                                                                     .strokeWidth = theme.strokeSize});
    }
    plate.group->xScale = plate.group->yScale = scale;
    return plate;
}

Ref<TouchGroupButton> makeButton(const Ref<Object>& face, Callback<> onTap) {
    return std::make_shared<TouchGroupButton>(TouchGroupButton::Options{.display = face, .onTap = std::move(onTap)});
}

Ref<Group> faceOf(const Plate& plate) {
    Ref<Group> face = std::make_shared<Group>();
    face->insert(plate.group);
    return face;
}

// Shrunk to the width unless its size is fixed.
void addLabel(const Ref<Group>& face, const Place& where, const std::string& label, double fit, double size) {
    auto text = face->add<Text>(
        where, {.text = label, .font = uiManager->getBoldFont(), .size = size ? size : 20, .shadow = 0.6});
    if (!size) scaleText(text, fit, true);
}

void addLines(const Ref<Group>& face, const Place& where, const std::string& label, double width, double size) {
    face->add<Text>(
        where, {.text = label, .font = uiManager->getBoldFont(), .size = size, .width = width, .align = Align::center});
}
}  // namespace

Ref<TouchGroupButton> getGenericButton(const std::string& label, double width, Callback<> onTap,
                                       const ButtonLook& look) {
    auto& theme = themeManager->getButtonTheme();
    auto face = faceOf(makePlate(width, look, theme));
    addLabel(face, {.x = 2, .y = theme.recTextY}, label, width - 6, look.letterSize);
    return makeButton(face, onTap);
}

Ref<TouchGroupButton> getGenericIconButton(const Ref<Object>& icon, const std::string& label, double width,
                                           Callback<> onTap, const ButtonLook& look) {
    auto& theme = themeManager->getButtonTheme();
    auto face = faceOf(makePlate(width, look, theme));
    double iconWidth = icon->width() * std::abs(icon->xScale);
    icon->x = -width / 2 + iconWidth / 2 + 5;
    face->insert(icon);
    addLabel(face, {.x = -width / 2 + iconWidth + 10, .y = theme.recTextY, .anchorX = 0}, label,
             width - iconWidth / 2 - 4, look.letterSize);
    return makeButton(face, onTap);
}

Ref<TouchGroupButton> getGeneric2LineButton(const std::string& label, double width, Callback<> onTap,
                                            const ButtonLook& look) {
    auto& theme = themeManager->getButtonTheme();
    auto face = faceOf(makePlate(width, look, theme));
    addLines(face, {.x = 3, .y = theme.recTextY + 1}, label, width - 6, 11);
    return makeButton(face, onTap);
}

Ref<TouchGroupButton> getGeneric2LineIconButton(const std::string& icon, const std::string& label, double width,
                                                Callback<> onTap, const ButtonLook& look) {
    auto& theme = themeManager->getButtonTheme();
    auto plate = makePlate(width, look, theme);
    auto picture = assetManager->getImageRectAdd(plate.group, icon, {.anchorX = 0});
    double iconWidth = picture->width();
    picture->x = plate.capLeft + iconWidth / 2 + 2;
    auto face = faceOf(plate);
    addLines(face, {.x = iconWidth / 2 + 3, .y = theme.recTextY + 1}, label, width - 5 - iconWidth, 10);
    return makeButton(face, onTap);
}

Ref<TouchGroupButton> getGenericContentButton(const Ref<Object>& content, double width, Callback<> onTap,
                                              const ButtonLook& look) {
    static const ButtonTheme plain{.recRounded = 5, .recX = 2, .recY = -2, .width = -11, .height = -6, .recAlpha = 0.4};
    auto face = faceOf(makePlate(width, look, plain));
    face->insert(content);
    return makeButton(face, onTap);
}

Ref<Group> stretchAsset(const std::string& name, const StretchedPicture& parts, double middleWidth) {
    Ref<Group> whole = std::make_shared<Group>();
    double end = 0;
    auto addPiece = [&](double from, double width) {
        auto piece = assetManager->getImageRectAdd(whole, name, {.x = end, .anchorX = 0});
        auto pixels = imageSize(piece->file);
        double x = pixels.width / piece->width(), height = pixels.height;
        piece->part = {from * x, 0, width * x, height};
        piece->resize(width, piece->height());
        end += width;
    };
    addPiece(0, parts.left);
    for (double rest = middleWidth; rest > 0; rest -= parts.slice) addPiece(parts.left, std::min(parts.slice, rest));
    auto size = assetManager->getImageRect(name);
    addPiece(size->width() - parts.right, parts.right);
    return whole;
}
