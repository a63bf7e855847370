#include "src/view/ui/bottombar/infoBar.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"

InfoBar::InfoBar(const Options&) {
    auto strip = insert(assetManager->getImageRect("info/info_bar"));
    std::string news;
    for (auto& entry : dataManager->config["newsticker"].items()) news += "  ##  " + entry.text();
    auto window = add<Clip>({.x = strip->width() / 2}, {.width = strip->width(), .height = strip->height()});
    line_ = window->add<Text>({.anchorX = 0}, {.text = news, .font = regularFont, .size = 6});
    auto badge = insert(assetManager->getImageRect("info/info_badge"));
    strip->anchorX = badge->anchorX = 0;
    add<Text>({.x = badge->width() / 2}, {.text = _S("div.label_info"), .font = boldFont, .size = 6});
    run();
}

void InfoBar::run() {
    double start = -line_->parent()->width() / 2;  // of the strip
    line_->x = start + layoutManager->getWidth();
    to(line_, {.x = start + 60 - line_->width()}, {.time = 20s, .onComplete = [this] { run(); }});
}
