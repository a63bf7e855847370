#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/scrapbook/cards.h"
#include "src/view/scrapbook/congrats.h"
#include "src/view/scrapbook/introduction.h"
#include "src/view/scrapbook/spring.h"
#include "src/view/scrapbook/winners.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
enum Tab { cards, prizes, winners, help };

// The album of a season: one page of it at a time, and a menu.
class Album : public Overlay {
    Ref<PopupFrame> frame_;
    Ref<Group> page_;
    Ref<AlbumBubble> bubble_;
    Ref<Streamers> streamers_;
    int tab_ = -1;                               // the last one tapped; none: each can be
    Tab shown_ = cards;                          // the page that stands
    bool isAsking_ = false, isRefused_ = false;  // for a stage's reward; the next opening of the album asks again

    void init(const Params& params) override {
        listen(scrapbookEventManager->updates, [=, this, album = scrapbookEventManager->getActiveLocaSlug()] {
            if (scrapbookEventManager->getActiveLocaSlug() == album) return;  // another one may have begun
            std::string next = scrapbookEventManager->getView();
            next.empty() ? giveUp() : uiManager->showOverlay(next, params, {.force = true});
        });
        googleAnalyticsManager->trackScreen(albumLook().screen);
        frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
        decorate(frame_->getBackgroundAddition());
        addMenu();
        page_ = root()->add<Group>(layoutManager->getCenter());
        scrapbookEventManager->loadConfig(awaited([this, wantsWinners = params.as<bool>()](bool ok) {
            if (scrapbookEventManager->isStageMissing()) return giveUp();
            if (!ok) uiManager->tellRefusal();  // it shows what is known
            after(400ms, [=, this] {
                if (tab_ >= 0) return;
                if (wantsWinners) return frame_->select(winners);
                albumLook().hasIntroduction && !scrapbookEventManager->getSplash() ? introduce() : showCards();
            });
        }));
    }

    void decorate(const Ref<Group>& wall) {
        if (albumLook().isEaster) {
            double left = -layoutManager->getWidth() / 2, bottom = layoutManager->getActualSize().height / 2;
            assetManager->getImageRectAdd(
                wall, albumArt("bg_front"), {.x = left, .y = bottom, .anchorX = 0, .anchorY = 1});
            streamers_ = wall->add<Streamers>();
            wall->add<SpringClouds>();
            wall->add<ParachuteEggs>({}, {.right = -left});
        }
        if (!albumLook().hasBook) wall->insert(getEventBackground());
        auto cover = wall->add<Darkener>({}, {.alpha = 1});
        to(cover, {.alpha = 0}, {.delay = 20ms, .onComplete = [cover] { cover->removeSelf(); }});
    }

    // ---- the menu

    void addMenu() {
        std::string slug = scrapbookEventManager->getActiveSlug();
        std::vector<PopupMenuEntryVO> entries;
        for (std::string name : {"cards", "prizes", "winner", "help"}) {
            int tab = int(entries.size());
            entries.push_back({.icon = albumArt("menu_ico_" + name + (tab == winners ? "s" : "")),
                .label = _S(slug + ".menu_" + name),
                .onSelect = [this, tab] { select(tab); },
                .active = tab == cards,
                .labelColor = hex2rgb(albumLook().menuColor),
                .labelBackground = albumArt("bg_menutext")});
        }
        frame_->addMenu(entries, albumArt("bg_menu"));
        from(frame_->getBg(), {.x = frame_->getBg()->x - 50}, {.time = 300ms});
        for (int i = 0; i < 4; ++i) rollIn(frame_->getMenu(i), 400ms + 100ms * std::min(i, 2));
    }

    void rollIn(const Ref<TouchToggleButton>& button, Millis delay) {
        button->alpha = 0;
        auto ball = button->parent()->insert(assetManager->getImageRect(albumArt("menu_ico_blank")));
        ball->x = -button->x, ball->y = button->y;
        to(ball, {.x = button->x, .rotation = 360},
            {.delay = delay, .onComplete = [=, this] {
                 button->alpha = 1;
                 to(ball, {.alpha = 0}, {.time = 300ms, .onComplete = [ball] { ball->removeSelf(); }});
             }});
    }

    void select(int tab) {
        if (tab == tab_) return;
        bubble_->removeSelf();
        playAlbumSound(albumLook().tab);
        if (tab == help) return openHelp();
        tab_ = tab;
        if (tab == cards) showCards();
        if (tab == prizes) showPrizes();
        if (tab == winners) showWinners();
    }

    // The menu shows the page that stands, and any other can be asked for again.
    void stay() {
        tab_ = -1;
        frame_->light(shown_);
    }

    void openHelp() {  // over the album
        stay();
        if (*albumLook().helpScreen) googleAnalyticsManager->trackScreen(albumLook().helpScreen);
        uiManager->showHelp(dataManager->config.at("faqContent::scrapbookEventFaqURL").text());
    }

    // ---- the pages

    void leavePage(Tab next = cards) {
        shown_ = next;
        page_->clear();
        streamers_->drop();
    }

    void introduce() {
        persistantManager->preload(AlbumIntroduction::pictures(),
            awaited([this] { page_->add<AlbumIntroduction>({}, {.onGo = [this] { showCards(); }}); }));
    }

    void returnToCards() {
        tab_ = -1;
        frame_->select(cards);
    }

    void showCards() {
        leavePage();
        if (!isRefused_ && scrapbookEventManager->getCollectableStageId() > 0) {
            showWaitBlocker();
            return collectStage();
        }
        auto finishStage = [this] {
            if (scrapbookEventManager->getCollectableStageId() > 0) collectStage();
        };
        page_->add<AlbumCards>({}, {.onGroupPaid = finishStage, .onOtherStage = [this] { openStage(); }});
    }

    // Who has left by then sees at once what it has paid.
    void collectStage() {
        if (std::exchange(isAsking_, true)) return;
        connectionManager->holdBars(*this);
        std::string stage = scrapbookEventManager->getShownStage()["slug"].text();
        scrapbookEventManager->collectStageReward(scrapbookEventManager->getCollectableStageId(),
            [=, this, here = page_](const std::optional<ScrapbookEventManager::StageReward>& reward) {
                connectionManager->_dispatchChangeEvent();  // held until the chips arrive, or the album is closed
                if (!here) return;
                uiManager->hideWaitBlocker();
                isAsking_ = false;
                isRefused_ = !reward;
                if (reward) return congratulate(stage, *reward);
                connectionManager->chipsArrive();
                uiManager->tellRefusal();
                returnToCards();
                scrapbookEventManager->loadConfig();  // it may have been collected on another device
            });
    }

    void congratulate(const std::string& stage, const ScrapbookEventManager::StageReward& reward) {
        bubble_->removeSelf();
        leavePage();
        tab_ = cards;
        page_->add<StageCongratulation>({},
            {.stage = stage, .chips = reward.chips, .lotNumber = reward.lotNumber, .onClose = [this] { openStage(); }});
    }

    // The next stage has groups of its own.
    void openStage() {
        leavePage();
        scrapbookEventManager->loadConfig(awaited([this](bool ok) { ok ? returnToCards() : giveUp(); }));
    }

    void giveUp() {
        uiManager->hideOverlay();
        uiManager->tellRefusal();
    }

    void showPrizes() {
        leavePage(prizes);
        auto picture = page_->add<Group>({.x = 30, .xScale = 0.5, .yScale = 0.5});
        picture->add<RemoteSourceImage>({},
            {.url = albumRemoteArt(scrapbookEventManager->getStageName() + albumLook().prizeSuffix +
                                   localizationManager->getLocaleShort()),
                .cdn = true,
                .onLoaded = [=, this](
                                RemoteSourceImage&) { to(picture, {.xScale = 1, .yScale = 1}, {.easing = outBack}); },
                .onSettled = awaited([] {})});
    }

    // Until the draw there is nothing to see but the cards.
    void showWinners() {
        scrapbookEventManager->getWinners(awaited([this](const Value& answer) {
            if (tab_ != winners) return;
            if (!answer) {
                uiManager->tellRefusal();
                stay();
                if (!page_->size()) showCards();
                return;
            }
            Value drawn = answer["winners"], prizes = drawn["winners"]["1"];
            if (prizes) {
                leavePage(winners);
                page_->add<AlbumWinners>({}, {.own = drawn["lotNumbers"]["1"], .winners = prizes});
            } else {
                tellToWait();
            }
        }));
    }

    void tellToWait() {
        playAlbumSound(albumLook().landing);
        std::string slug = scrapbookEventManager->getActiveSlug();
        bubble_ = root()->add<AlbumBubble>(layoutManager->getCenter(),
            {.top = _S(slug + ".info_winner_not_ready"),
                .bottom = _S(slug + ".info_winner_not_ready_button"),
                .time = 5s,
                .onGone = [this] { shown_ == cards && page_->size() ? stay() : frame_->select(cards); }});
    }
};
const ViewModule<Album> albums[] = {ViewModule<Album>("src.view.scrapbook.easter2017-sb.overlay"),
    ViewModule<Album>("src.view.scrapbook.halloween2016.overlay"),
    ViewModule<Album>("src.view.scrapbook.karneval2017-sb.overlay"),
    ViewModule<Album>("src.view.scrapbook.newyear2016-sb.overlay")};
}  // namespace
