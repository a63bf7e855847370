#include "src/view/profile/pieces.h"

#include <algorithm>

#include "platform/motion.h"
#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/format.h"

Ref<Shape> addPanel(const Ref<Group>& group, const Place& where, const PanelLook& look) {
    std::string edge = look.colors + "_gradient_", id = look.design.empty() ? edge : edge + look.design + "_";
    auto panel = group->add<Shape>(where,
        {.width = look.width,
            .height = look.height,
            .radius = look.radius,
            .fill = {themeManager->getDesignById(id + "color_top"), themeManager->getDesignById(id + "color_bottom")},
            .stroke = themeManager->getDesignById(edge + "stroke_color"),
            .strokeWidth = themeManager->getDesignValueById(edge + "stroke_width")});
    panel->alpha = themeManager->getDesignValueById(id + "alpha");
    return panel;
}

Ref<Text> addEmptyNote(const Ref<Group>& group, double y, const std::string& text) {
    auto note = group->add<Text>(
        {.y = y}, {.text = text, .size = 12, .fill = white.withAlpha(0.8), .width = 300, .align = Align::center});
    note->visible = false;
    return note;
}

Ref<Shape> addDialogGround(const Ref<Group>& box, double width, double height) {
    auto ground = box->add<Shape>({},
        {.width = width,
            .height = height,
            .radius = 8,
            .fill = {themeManager->getDesignById("dialog_bg_gradient_color_top"),
                themeManager->getDesignById("dialog_bg_gradient_color_bottom")},
            .stroke = themeManager->getDesignById("searchfriends_bg_stroke"),
            .strokeWidth = 1.5});
    ground->swallowTouches();
    return ground;
}

Color dialogRowColor() { return themeManager->getDesignById("dialog_row_color").withAlpha(0.25); }

Ref<Group> addBar(
    const Ref<Group>& group, const Place& where, const std::string& empty, const std::string& full, double part) {
    auto bar = group->add<Group>(where);
    auto ground = assetManager->getImageRectAdd(bar, empty, {.anchorX = 0});
    auto fill = assetManager->getImageRect(full);
    double shown = fill->width() * std::clamp(part, 0.0, 1.0);
    auto clip = bar->add<Clip>(
        {.x = (ground->width() - fill->width()) / 2, .anchorX = 0}, {.width = shown, .height = fill->height()});
    clip->insert(fill)->x = (fill->width() - shown) / 2;
    return bar;
}

void addLevelStar(const Ref<Group>& group, const Place& where, double level) {
    auto star = group->add<Group>(where);
    assetManager->getImageRectAdd(star, "playerprofile/profile_star");
    star->add<Text>({.y = 2}, {.text = formatNumber(level), .font = boldFont, .size = 12, .fit = 20, .outline = 1});
}
