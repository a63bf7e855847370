#include "src/view/ingamenotification/titledBanner.h"

#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

void TitledBanner::build(const std::string& art, const char* title, const std::string& line, Callback<> onTap) {
    addGround(art + "/notification_default", 47)->onTap = clicking([=, this] {
        if (slideOut()) onTap();
    });
    left_ = addPicture(art + "/notification_light_left", {.x = 83 - edge(), .y = 20, .alpha = 0}, 166, 44);
    right_ = addPicture(art + "/notification_light_right", {.x = edge() - 49, .y = 20, .alpha = 0}, 98, 45);
    title_ = write(14, capitals(_S(title)), 14, white);
    line_ = write(30, line, 10, hex2rgb("8cff5a"));
}

Ref<Text> TitledBanner::write(double y, const std::string& text, double size, const Color& color) {
    return SlidingBanner::write({.y = y, .alpha = 0}, text, size, 300, color);
}

void TitledBanner::dropIn(const Ref<Text>& text, double way, const Motion& how) {
    double home = text->y;
    text->y -= way;
    to(text, {.y = home, .alpha = 1}, how);
}

void TitledBanner::shown() {
    dropIn(title_, 10, {.time = 600ms, .delay = 300ms, .easing = outBack});
    dropIn(line_, 10, {.time = 600ms, .delay = 400ms, .easing = outBack});
    to(left_, {.alpha = 1}, {.time = 1000ms, .delay = 200ms});
    to(right_, {.alpha = 1}, {.time = 1000ms, .delay = 500ms});
}
