#pragma once
#include <string>

#include "platform/display.h"

// What the pages of the profile have in common.

struct PanelLook {
    std::string colors;       // "friendlist_bg": of the designs "friendlist_bg_gradient_color_top" and so on
    std::string design = {};  // "archivment": of "profile_bg_gradient_archivment_color_top"
    double width = 0, height = 0, radius = 4;
};
Ref<Shape> addPanel(const Ref<Group>& group, const Place& where, const PanelLook& look);

// The dark ground of a dialog, with a gold rim. It keeps touches from what lies below.
Ref<Shape> addDialogGround(const Ref<Group>& box, double width, double height);
Color dialogRowColor();

// Takes the place of a list while that is empty. Hidden at first.
Ref<Text> addEmptyNote(const Ref<Group>& group, double y, const std::string& text);

// A bar of which the left part is full. It stands where its left end is.
Ref<Group> addBar(
    const Ref<Group>& group, const Place& where, const std::string& empty, const std::string& full, double part);

// The star with the player's level.
void addLevelStar(const Ref<Group>& group, const Place& where, double level);
