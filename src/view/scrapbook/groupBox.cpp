#include "src/view/scrapbook/groupBox.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
double enough() { return scrapbookEventManager->getShownStage()["partsGroup"].number(0); }
}  // namespace

GroupBox::GroupBox(const Options& o) : id_(o.group["groupId"]) {
    face_ = add<Group>({.xScale = 0.01, .yScale = 0.01});
    card_ = assetManager->getImageRectAdd(face_, albumArt("group" + id_.text() + albumLook().groupSuffix));
    frame_ = assetManager->getImageRectAdd(face_, albumArt("highlightframe"), {.alpha = 0});
    bar_ = face_->add<AlbumBar>(
        {.y = 46}, {.frame = albumArt("smallbar_frame"), .fill = albumArt("smallbar_fill"), .letterSize = 8});
    auto area = add<Shape>({.alpha = 0}, {.width = 80, .height = 100});
    area->hitTestable = true;
    area->onTap = [this, onTap = o.onTap] { onTap(*this); };

    update();
    to(face_, {.xScale = 1, .yScale = 1}, {.delay = 50ms * id_.whole(), .easing = outBack});
}

void GroupBox::update() {
    parts_ = scrapbookEventManager->getGroupStatus(id_)["parts"].number(0);
    if (!reward_) bar_->show(parts_, enough());
    showStatus();
}

void GroupBox::addCards(double parts) {
    parts_ += parts;
    bar_->show(parts_, enough());
    flash();
    plopIn(face_);
    showStatus();
}

void GroupBox::flash() {
    frame_->alpha = 1;
    to(frame_, {.alpha = 0});
    flare(card_, 0.6, {.time = 300ms});
}

void GroupBox::showStatus() {
    int status = int(scrapbookEventManager->getGroupStatus(id_)["status"].whole());
    if (status == ScrapbookEventManager::full && !reward_) addReward();
    if (status == ScrapbookEventManager::collected && !check_) addCheck();
}

void GroupBox::addReward() {
    bar_->write(albumText("Complete"));
    reward_ = face_->add<Group>();
    assetManager->getImageRectAdd(reward_, albumArt("coin_overlay"));
    auto amount = formatNumber(scrapbookEventManager->getShownStage()["rewardGroup_amount"]);
    amount_ = reward_->insert(
        createGlowText({.text = amount, .font = boldFont, .size = 14, .fit = 56, .fill = {white, hex2rgb("ffe27a")}},
            Fill{hex2rgb("5a2c00")}, 1, 3));
    every(1000ms + Millis(randomly->whole(0, 500)), [this] { shine(); });
}

void GroupBox::shine() {
    if (!reward_ || collecting_) return;
    to(frame_, {.alpha = 1}, {.time = 200ms});
    to(frame_, {.alpha = 0.3}, {.delay = 500ms});
    to(reward_, {.xScale = 1.2, .yScale = 1.2}, {});
    to(reward_, {.xScale = 1, .yScale = 1}, {.delay = 500ms});
}

// Who has left by then sees at once what it has paid.
void GroupBox::collect(Callback<double> done) {
    if (std::exchange(collecting_, true)) return;
    click();
    to(reward_, {.xScale = 1.2, .yScale = 1.2}, {.time = 3s});
    amount_->visible = false;
    auto wait = reward_->add<Spinner>();
    auto paid = [=, this, here = self(), bars = connectionManager->holdBars()](std::optional<double> chips) {
        if (!here) return connectionManager->_dispatchChangeEvent();
        collecting_ = false;
        wait->removeSelf();
        amount_->visible = true;
        if (!chips) {
            uiManager->tellRefusal();
            scrapbookEventManager->loadConfig();  // it may have been collected on another device
            return shine();
        }
        showStatus();
        done(*chips);
    };
    scrapbookEventManager->collectGroupReward(id_, paid);
}

void GroupBox::addCheck() {
    motions->cancel(frame_);
    frame_->alpha = 1;
    check_ = assetManager->getImageRectAdd(face_, albumArt("ico_check"), {.x = 26, .y = -36});
    if (!reward_) return;
    reward_->removeSelf();
    check_->xScale = check_->yScale = 2.5;
    to(check_, {.xScale = 1, .yScale = 1}, {.time = 400ms, .easing = outBack});
    flare(check_, 1, {.time = 200ms});
    flare(frame_, 0.6, {});
}
