#include <cmath>

#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/slidingBanner.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/magicBonus.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/silverToGold.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
const Color warm{1, 0.93, 0.6};
constexpr double middle = 27;  // of the strip

// What others have won and done, the player's own progress, and the magic bonus.
class IngameNotification : public SlidingBanner {
    notificationDataVO record_;
    Ref<Group> newStar_, fireworks_, wait_;
    Countdown clock_;

    void init(const notificationDataVO& record) override {
        record_ = record;
        if (isNewerThanTexts()) return void(after(1ms, onDone));
        bool isBonus = isFor("magicbonus");
        std::string kind = record_.p_notificationTarget + "/" + record_.p_notificationSlug;
        if (!isBonus) above_ = 8;
        addGround(kind + "_default", 60, isBonus ? -15 : 0)->onTap = clicking([this] { tapped(); });
        if (isFor("notification")) addPicture(kind + "_info", {.x = -235, .y = middle}, 80, 41);
        if (isBonus)
            buildMagicBonus();
        else if (isFor("journey"))
            buildJourney();
        else if (!isFor("broadcast"))
            buildMessage();
        else if (isAbout("jackpot"))
            buildJackpot();
        else if (isAbout("fortune"))
            buildPrize();
        start(record_.p_duration);
    }
    bool isNewerThanTexts() const {
        auto& text = record_.p_notificationText;
        return isFor("user") && text.starts_with("notification.") && !localizationManager->hasText(text);
    }
    bool isFor(const char* target) const { return record_.p_notificationTarget == target; }
    bool isOf(const char* type) const { return record_.p_notificationType == type; }
    bool isAbout(const char* slug) const { return record_.p_notificationSlug == slug; }

    // ---------------------------------------------------------------- to the player

    void buildMagicBonus() {
        write({.x = -100, .y = 13}, _S("magicbonus.title_text"), 13, 150, walletGold);
        write({.x = -100, .y = 28}, capitals(_S("magicbonus.tab_to_collect")), 8, 150);
        write({.x = 90, .y = 19}, capitals(_S("welcome.coins", {{"coins", record_.p_notificationText}})), 24, 200,
            walletGold);
    }

    void buildMessage() { write({.x = -20, .y = middle}, message(), 14, 330); }

    std::string message() const {
        auto& text = record_.p_notificationText;
        double part = record_.p_progress.value_or(0);
        if (isOf("progress")) return part == 1 ? _S(text + "_full") : _S(text, {{"progress", std::round(part * 100)}});
        return _S(text, isOf("textparam") ? record_.p_textParams : Value());
    }

    // ---------------------------------------------------------------- what others have won

    void buildJackpot() {
        auto& win = record_.p_notificationParam;
        for (int side : {-1, 1})
            for (int lamps : {2, 1}) {
                auto light = addPicture("broadcast/jackpot_lights_l" + std::to_string(lamps),
                    {.x = side * 137.0, .y = 49.5, .xScale = -double(side)}, 259, 8);
                every(1500ms, [=, this] {
                    to(light, {.alpha = 0}, {.time = 750ms, .delay = 750ms * (lamps - 1), .easing = continuousLoop});
                });
            }
        Value game = dataManager->getGameBySlug(win["slug"].text());
        auto picture = root()->add<Group>({.x = -4, .y = 25, .xScale = 0.32, .yScale = 0.32});
        picture->add<GamePicture>({}, {.game = game ? game : Value{{"slug", "generic"}}, .onSettled = expect()});
        write({.x = -36, .y = 18, .anchorX = 1}, capitals(win["username"].text()), 14, 190);
        write({.x = -36, .y = 36, .anchorX = 1}, _S(record_.p_notificationText, record_.p_textParams), 9, 190);
        root()->add<Text>({.x = 136, .y = 29.5},
            {.text = formatNumber(win["amount"]), .font = ledFont, .size = 20, .fill = silverToGold});
    }

    void buildPrize() {
        auto& win = record_.p_notificationParam;
        write({.x = -20, .y = 17}, _S(record_.p_notificationText, {{"name", win["username"]}}), 10, 230,
            themeManager->getDesignById("ingamenoti_broadcast_fortune_text"));
        write({.x = -20, .y = 36}, capitals(win["prize"].text()), 14, 230);
        if (auto avatar = win["avatar"].text(); !avatar.empty())
            root()->add<PlayerPicture>({.x = 145, .y = 26},
                {.avatar = avatar, .size = 35, .ring = "playerprofile/profile_player", .onSettled = expect()});
        auto prize = root()->add<Group>({.x = 205, .y = 26, .xScale = 0.19, .yScale = 0.19});
        prize->add<RemoteSourceImage>({},
            {.url = "ingamenotification/broadcast/win_prizeframe.png",
                .cdn = true,
                .width = 229,
                .height = 209,
                .onSettled = expect()});
        prize->add<RemoteSourceImage>({.y = -3, .rotation = 10},
            {.art = "prizes/" + win["slug"].text() + "/prize_square",
                .width = 150,
                .height = 150,
                .onSettled = expect()});
    }

    // ---------------------------------------------------------------- the journey

    void buildJourney() {
        bool isState = isOf("stateInfo");
        int stars = int(isState ? record_.p_progress.value_or(0)
                                : record_.p_notificationParam["challenge"]["achievedStars"].number(0));
        if (!isState && stars == 3) fireworks_ = addPicture("journey/fireworks", {.y = 30}, 570, 60);
        addPicture("journey/thumbnail", {.x = -190, .y = 26, .xScale = 0.6, .yScale = 0.6}, 106, 57);
        if (stars > 0 || !isState)
            addPicture("journey/checkmark", {.x = -160, .y = 34, .xScale = 0.8, .yScale = 0.8}, 31, 30);
        isState ? buildChallenge() : buildNewStar(stars);
    }

    void buildNewStar(int stars) {
        constexpr double wide = 200;
        std::string words = capitals(_S(record_.p_notificationText + std::to_string(stars)));
        bool isLong = utf8Length(words) > 21;
        auto text = write({.x = -30, .y = middle}, words, 14, isLong ? 0 : wide, warm);
        text->align = Align::center;
        if (isLong) text->resize(wide, 0);
        for (int star = 1; star <= 3; ++star) {
            Place where{.x = 90 + 30.0 * star, .y = 26};
            addPicture("journey/unlockstarblank", where, 34, 35);
            if (star > stars) continue;
            auto filled = addPicture("journey/unlockstar", where, 34, 35);
            if (star < stars) continue;
            filled->alpha = 0;
            newStar_ = filled;
        }
    }

    void shown() override {
        if (!newStar_) return;
        to(fireworks_, {.alpha = 0.3}, {.time = 1s, .delay = 500ms});  // the words lie on them
        after(500ms, [this] {
            newStar_->toFront();
            newStar_->rotation = 180;
            newStar_->xScale = newStar_->yScale = 5;
            to(newStar_, {.rotation = 0, .xScale = 1, .yScale = 1, .alpha = 1},
                {.time = record_.p_duration / 4, .easing = inBack});
            after(record_.p_duration * 17 / 80, [this] {  // just before it lands
                root()->add<StarDust>({.x = newStar_->x, .y = newStar_->y}, {.duration = record_.p_duration / 16});
            });
        });
    }

    void buildChallenge() {
        write({.x = 10, .y = 20}, record_.p_notificationText, 12, 250, warm);
        write({.x = 10, .y = 39}, capitals(_S("journey.tab_hereformap")), 8, 270);
        assetManager->getImageRectAdd(root(), "topbar4/r2v_timer", {.x = 190, .y = 26});
        double end = journeyManager->getCurrentProgress()["endDate"].number(0);
        write({.x = 190, .y = end ? 17.0 : 26},
            _S(end ? "journey.tab_timetop" : "journey.challenge_time_to_finish_none"), 7, 70);
        if (!end) return;
        auto text = root()->add<Text>({.x = 190, .y = 31}, {.font = boldFont, .size = 12});
        clock_.start(end, [text](double left) {
            text->text = timeToClock(std::max(0.0, left));
            if (left <= 0) text->fill = hex2rgb("ff3030");
        });
    }

    // ---------------------------------------------------------------- a tap leads on

    void tapped() {
        auto param = record_.p_notificationParam.text();
        if (isOf("directlink"))
            teaserManager->touchOnTeaserSimple("directlink", param);
        else if (isOf("game"))
            gameManager->startGame(param);
        else if (isOf("offer"))
            offerManager->showOfferWithURL(record_.p_offerUrl, {});
        else if (isFor("magicbonus") && isOf("collect"))
            collect();
        else if (isFor("journey") && isOf("challenge"))
            journeyManager->showRoadToVegas(journeyManager->getCurrentChallenge()["configId"], true);
        else if (isFor("journey") && isOf("stateInfo"))
            journeyManager->showRoadToVegas();
        else if (isFor("user") && isAbout("fortune") &&
                 !uiManager->getCurrentOverlayName().starts_with("src.view.fortunewheel"))  // where it may turn
            uiManager->showFortuneWheel();
    }

    // The banner stays until the chips are there.
    void collect() {
        if (leaves || wait_) return;
        wait_ = root()->add<Spinner>({.x = 225, .y = 20, .xScale = 0.6, .yScale = 0.6});
        auto leave = owned([this] { slideOut(); });
        collectMagicBonus({.wait = wait_,
            .onCollected = leave,
            .onRainDone = [] { connectionManager->_dispatchChangeEvent(); },
            .onError = leave,
            .rainDelay = 200ms});
    }
};
const ViewModule<IngameNotification> module{"src.view.ingamenotification.ingameNotification"};
}  // namespace
