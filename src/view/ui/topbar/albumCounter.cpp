#include "src/view/ui/topbar/albumCounter.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/utils/format.h"
#include "src/view/ui/topbar/barSparkles.h"
#include "src/view/ui/touchButtons.h"

AlbumCounter::AlbumCounter(const Options&) {
    visible = false;
    picture("emevent/topbar_flag");
    icon_ = add<Group>({.x = -6, .y = -2});
    assetManager->getImageRectAdd(icon_, "emevent/topbar_icon");
    card_ = add<Group>({.x = 14, .y = -5});
    count_ = add<Text>({.y = 12}, {.font = boldFont, .size = 13, .shadow = 0.8});
    onTap = clicking([] { scrapbookEventManager->showScrapbook(); });
    listen(scrapbookEventManager->updates, "topbar", [this] { update(); });
    listen(connectionManager->updates, "topbar", [this](const ChangeEventVO&) { update(); });
    update();
}

void AlbumCounter::update() {
    bool isThere = dataManager->isScrapbookEnabled();
    if (std::exchange(visible, isThere) != isThere) onResize();
    double parts = scrapbookEventManager->getHiddenPartsCount();
    count_->text = formatNumber(parts);
    if (parts > std::exchange(shown_, parts)) hop();
    std::string stage = scrapbookEventManager->getShownStage()["slug"].text();
    if (std::exchange(stage_, stage) == stage) return;
    card_->clear();
    if (auto card = assetManager->getImageRectFailSave("emevent/ico_card_" + stage)) card_->insert(card);
}

void AlbumCounter::hop() {
    if (!isRunning()) return;
    to(icon_, {.y = -12}, {.time = 200ms, .easing = outQuad});
    to(icon_, {.y = -2}, {.time = 400ms, .delay = 200ms, .easing = outBounce});
    flare(icon_, 0.8, {.time = 500ms});
    if (barIsFree()) add<BarSparkles>({}, {.size = 10.3, .count = 10, .turn = 80});
}
