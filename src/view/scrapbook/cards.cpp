#include "src/view/scrapbook/cards.h"

#include "platform/device.h"
#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double menu = 60, header = 38;  // what the book leaves free at the left and above
double halfWidth() { return layoutManager->getWidth() / 2; }
double halfHeight() { return layoutManager->getActualSize().height / 2; }
double tilt() { return randomly->whole(-20, 20); }
bool isOver() { return scrapbookEventManager->getActiveStageId() < 0; }
}  // namespace

AlbumCards::AlbumCards(const Options& o) : onGroupPaid_(o.onGroupPaid) {
    soundManager->stopSound(albumLook().celebration);
    soundManager->playSFX(albumLook().opening, {}, albumLook().hasBook ? 0 : 0.3);
    if (albumLook().isEaster) soundManager->playSFX("easter_bird");
    if (albumLook().hasBook) {
        auto book = insert(assetManager->getImageRect(albumArt("bg_cards")));
        book->resize(2 * halfWidth() - menu - 8, 2 * halfHeight() - header - 4);
        book->x = menu / 2;
        book->y = header / 2;
    }
    addProgress();
    addGroups();
    showNewCards();
    listen(scrapbookEventManager->updates, [=, this, stage = scrapbookEventManager->getActiveStageId()] {
        if (scrapbookEventManager->getActiveStageId() != stage) return o.onOtherStage();
        showNewCards();
        updateGroups();
    });
    onEnd([this] {
        if (flyingChips_) connectionManager->chipsArrive();
    });
}

void AlbumCards::addProgress() {
    double x = menu + 10, y = -halfHeight();
    add<Text>(
        {.x = x, .y = y + 10}, {.text = capitals(albumText("status")), .font = boldFont, .size = 9, .shadow = 0.8});
    progress_ = add<AlbumBar>({.x = x, .y = y + 25}, {.frame = albumArt("bigbar_bg"), .fill = albumArt("bigbar_fill")});
    showProgress();
}

void AlbumCards::showProgress() {
    parts_ = isOver() ? scrapbookEventManager->getCurrentStageTotalPartsCount()  // its groups are gone
                      : scrapbookEventManager->getCurrentStagePartsCount();
    addLanded(0);
}

void AlbumCards::addLanded(double parts) {
    parts_ += parts;
    progress_->show(parts_, scrapbookEventManager->getCurrentStageTotalPartsCount());
}

// Two rows that scroll sideways, filled column by column.
void AlbumCards::addGroups() {
    constexpr double columnWidth = 90, rowHeight = 115;
    double width = 2 * halfWidth() - menu - 24, height = 2 * halfHeight() - header - 16;
    scroll_ = add<ScrollView>({.x = menu / 2, .y = header / 2},
        {.width = width,
            .height = height,
            .vertical = false,
            .hideScrollBar = true,
            .slack = device->info.isAndroid() ? 20. : 8.});
    double left = 55;
    if (isOver()) {
        addTicket();
        left += 230;
    }
    for (int i = 0; i < 24; ++i) {
        Value group = scrapbookEventManager->getGroups()[std::to_string(i + 1)];
        if (!group["slug"]) continue;
        auto box = std::make_shared<GroupBox>(
            GroupBox::Options{.group = group, .onTap = [this](GroupBox& tappedBox) { tapped(tappedBox); }});
        box->x = left + columnWidth * (i / 2);
        box->y = height / 2 + rowHeight * (i % 2 - 0.5);
        boxes_[group["groupId"].text()] = scroll_->insertContent(Ref<GroupBox>(box));
    }
    scroll_->setLocked(isOver() && albumLook().hasBook, true);
    double right = left + columnWidth * 12 + 60;  // so that no box stays below the new cards
    scroll_->setScrollSize(right, height);
    end_ = width - right;
}

// To the middle, as far as the page goes.
void AlbumCards::scrollTo(const Ref<GroupBox>& box) {
    scroll_->scrollToPosition(std::min(0.0, std::max(end_, scroll_->width() / 2 - box->x)), {}, 450ms);
}

// Answers may come that an earlier page has asked for.
void AlbumCards::updateGroups() {
    if (revealing_ || flyingCards_) return;
    showProgress();
    for (auto& [group, box] : boxes_) box->update();
}

// Who has collected all stages sees the ticket for the draw before the cards.
void AlbumCards::addTicket() {
    auto ticket = scroll_->content()->add<Group>({.x = 120, .y = scroll_->height() / 2});
    assetManager->getImageRectAdd(ticket, albumArt(albumLook().ticket));
    auto words = ticket->add<Group>({.y = albumLook().hasBook ? -8. : 37., .rotation = 5});
    auto write = [&](const std::string& text, double y, double size) {
        words->add<Text>({.y = y},
            {.text = text,
                .font = boldFont,
                .size = size,
                .fill = hex2rgb("331829"),
                .width = 104,
                .align = Align::center});
    };
    std::string lot = scrapbookEventManager->getLotNumber(1);
    write(albumText("lotnumber"), -18, 8);
    write(lot.empty() ? "-" : lot, -2, 18);
    write(albumDrawText(scrapbookEventManager->getStageName()), 18, 7);

    auto shine = ticket->add<Group>();
    assetManager->setMask(shine, "ticket_mask");
    auto light = shine->add<Shape>({.x = -100, .rotation = 20, .alpha = 0}, {.width = 30, .height = 220});
    every(4s, [=, this] {
        light->x = -100, light->alpha = 0;
        to(light, {.x = 140, .alpha = 0.3}, {.time = 1s, .easing = inQuad});
    });

    auto spark = assetManager->getImageRectAdd(ticket, albumArt(std::string(albumLook().ticket) + "_spark"));
    pulse(spark, {.y = -100, .alpha = 0}, {.y = -30, .alpha = 1}, {.up = 2500ms, .down = 800ms, .easing = linear});
}

// ---- new cards

void AlbumCards::showNewCards() {
    if (!revealing_) stackCards(scrapbookEventManager->getHiddenPartsCount());
}

void AlbumCards::stackCards(double parts) {
    cancel(shaking_);
    stack_->removeSelf();
    if (isOver() || (revealing_ && parts <= 0)) return;
    stack_ = add<Group>({.x = halfWidth() - 56, .y = halfHeight() - 70});
    if (parts > 0) {
        card_ = stack_->add<Group>({.x = 100});
        assetManager->getImageRectAdd(card_, albumArt("new_scrapbook_item"));
        to(card_, {.x = 0, .rotation = -8}, {.time = 1s, .easing = outExpo});
        auto place = stack_->add<Shape>({.alpha = 0}, {.width = card_->width(), .height = card_->height()});
        place->hitTestable = true;  // a tap before the card has come in does not meet the group below
        bool hasRoom = scrapbookEventManager->getCurrentStagePartsCount() <
                       scrapbookEventManager->getCurrentStageTotalPartsCount();
        if (hasRoom)
            shaking_ =
                after(albumLook().firstShake - 2s, [this] { shaking_ = every(2s, [this] { shakeObject(card_); }); });
        Callback<> open = clicking([=, this] { hasRoom ? openCards() : showFullGroup(); });
        stack_->onTap = revealing_ ? [] {} : open;
    }
    assetManager->getImageRectAdd(stack_, albumArt("tab_newcards"), {.y = 56});
    stack_->add<Text>({.y = 55},
        {.text = albumText(parts == 1 ? "newcard" : "newcards") + ": " + numberText(parts),
            .font = boldFont,
            .size = 9,
            .fit = 76,
            .shadow = 0.8});
}

// More cards can be opened once the full groups are collected.
void AlbumCards::showFullGroup() {
    Ref<GroupBox> next;
    for (auto& [group, box] : boxes_)
        if (box->isFull() && (!next || box->x < next->x)) next = box;
    if (!next) return;
    scrollTo(next);
    after(450ms, [next] { plopIn(next); });
}

// Until the answer is there the stack takes taps and does nothing, and is seen to wait.
void AlbumCards::openCards() {
    revealing_ = true;
    stack_->onTap = [] {};
    cancel(shaking_);
    stack_->add<Spinner>();
    using Opened = ScrapbookEventManager::Opened;
    scrapbookEventManager->openScrapbookParts(owned([this](const std::optional<Opened>& opened) {
        if (!opened) uiManager->tellRefusal();
        revealAll(opened.value_or(Opened{}));
    }));
}

void AlbumCards::revealAll(const ScrapbookEventManager::Opened& opened) {
    double left = 0;
    for (auto& [group, parts] : opened) left += parts;
    Millis delay = 0ms;
    for (auto& [group, parts] : opened) {
        if (parts <= 0 || !boxes_.contains(group)) continue;
        left -= parts;
        ++flyingCards_;
        after(delay, [=, this, box = boxes_[group]] {
            auto card = card_;
            insert(card)->swallowTouches();
            card->x = stack_->x, card->y = stack_->y;
            stackCards(left);
            card->toFront();
            reveal(card, box, parts);
        });
        delay += 500ms;
    }
    after(std::max(0ms, delay - 500ms), [this] {
        revealing_ = false;
        showNewCards();
        updateGroups();
    });
}

// It flies to the middle, shows what it is, and on to the group it belongs to.
void AlbumCards::reveal(const Ref<Group>& card, const Ref<GroupBox>& box, double parts) {
    playAlbumSound(albumLook().flight);
    scrollTo(box);
    motions->cancel(card);
    to(card, {.x = scroll_->x, .y = scroll_->y, .rotation = tilt()},
        {.time = 250ms, .onComplete = [=, this] { turnUp(card, box, parts); }});
    after(410ms, [=, this] { land(card, box, parts); });
}

void AlbumCards::turnUp(const Ref<Group>& card, const Ref<GroupBox>& box, double parts) {
    card->clear();
    auto face = assetManager->getImageRectAdd(card, box->picture());
    if (parts > 1)
        card->add<Text>({.y = 30}, {.text = "x" + numberText(parts), .font = boldFont, .size = 20, .shadow = 0.8});
    flare(face, 0.6, {.time = 200ms});
    card->xScale = card->yScale = 1.3;
    to(card, {.xScale = 1, .yScale = 1}, {.easing = outBack});
}

void AlbumCards::land(const Ref<Group>& card, const Ref<GroupBox>& box, double parts) {
    Point here = scroll_->content()->contentToLocal(card->localToContent({}));
    scroll_->content()->insert(card);
    card->x = here.x, card->y = here.y;
    to(card, {.x = box->x, .y = box->y + 40, .rotation = tilt()}, {.time = 300ms});
    to(card, {.xScale = 0, .yScale = 0, .alpha = 0},
        {.time = 300ms, .delay = 300ms, .easing = inBack, .onComplete = [=, this] {
             card->removeSelf();
             addLanded(parts);
             box->addCards(parts);
             playAlbumSound(albumLook().landing);
             --flyingCards_;
             updateGroups();
         }});
}

// ---- rewards

void AlbumCards::tapped(GroupBox& box) {
    if (box.isFull()) return box.collect([this, &box](double chips) { payOut(box, chips); });
    if (box.isCollected()) return click(), plopIn(box.self());
    if (bubble_) return;
    playAlbumSound(albumLook().bubble);
    bubble_ =
        add<AlbumBubble>({.x = menu / 2}, {.top = albumText("info_card_top"), .bottom = albumText("info_card_buttom")});
}

// A chip flies into the wallet.
void AlbumCards::payOut(const GroupBox& box, double chips) {
    if (chips <= 0) return onGroupPaid_();
    ++flyingChips_;
    connectionManager->holdBars(2s);
    Point from = contentToLocal(box.localToContent({})), wallet{18 - halfWidth(), 16 - halfHeight()};
    playAlbumSound(albumLook().bubble);
    add<CoinSparks>({.x = from.x - 13, .y = from.y + 15});
    auto chip = insert(assetManager->getImageRect("popup/bar_chip"));
    chip->x = from.x, chip->y = from.y;
    chip->xScale = chip->yScale = 0;
    to(chip, {.xScale = 1, .yScale = 1}, {.easing = outBack});
    progress({.time = 1100ms, .delay = 300ms}, [=](double part) {
        double left = 1 - part, bend = 2 * part * left;
        chip->x = left * left * from.x + bend * (from.x + 40) + part * part * wallet.x;
        chip->y = left * left * from.y + bend * (from.y + 80) + part * part * wallet.y;
    });
    to(chip, {.xScale = 0, .yScale = 0}, {.time = 300ms, .delay = 1400ms, .onComplete = [=, this] {
                                              chip->removeSelf();
                                              --flyingChips_;
                                              connectionManager->chipsArrive();
                                              after(500ms, [this] {
                                                  if (!flyingChips_) onGroupPaid_();
                                              });
                                          }});
}
