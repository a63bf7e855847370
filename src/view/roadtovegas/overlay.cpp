#include <algorithm>
#include <cmath>

#include "platform/scroll.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/roadtovegas/city.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/pulse.h"

namespace {
constexpr double step = 92, aside = 130, entry = 128;  // from sign to sign; from the middle; below the first one
constexpr double sky = 26, cityEnd = sky + VegasCity::height;  // room for the heading above the city
const Color night = hex2rgb("0c1450"), collectGreen = hex2rgb("2f9a0e");

// The journey's map: a road winds from the desert up to the city, with a sign for each challenge.
class RoadToVegas : public Overlay, public OutlastsAbsence {
    Ref<ScrollView> map_;
    Ref<Group> land_, signs_, sparks_;
    Ref<Text> stars_;
    Ref<AnimatedCoinStackLayer> won_;
    Value shown_;  // the challenge that the map goes to
    bool isJackpotOpen_ = false, isClaiming_ = false;
    Countdown clock_;

    void init(const Params& params) override {
        shown_ = params.as<Value>()["showChallenge"];
        auto [width, height] = layoutManager->getActualSize();
        Ref<Shape> ground = std::make_shared<Shape>(Shape::Options{.width = width, .height = height, .fill = night});
        auto frame = root()->add<PopupFrame>(layoutManager->getCenter(), {.background = ground});
        map_ = frame->getBackgroundAddition()->add<ScrollView>(
            {}, {.width = width, .height = height, .horizontal = false, .hideScrollBar = true});
        land_ = map_->content()->add<Group>();
        signs_ = map_->content()->add<Group>();
        sparks_ = map_->content()->add<Group>();
        addHeading(frame->getBackgroundAddition());
        listen(journeyManager->updates, [this] { stage->whenReleased(owned([this] { showSigns(); })); });
        showSigns();
        journeyManager->refresh();
        googleAnalyticsManager->trackScreen("Journey");
    }

    // Nothing else tells of the jackpot that is on its way.
    bool isNeeded() const override { return isClaiming_; }

    // ---------------------------------------------------------------- the land

    static double count() { return double(journeyManager->getChallenges().size()); }
    static double mapHeight() { return cityEnd + step * count() + entry; }
    static double middle() { return layoutManager->getWidth() / 2; }
    // Of a sign, counted from 0. The last one stands before the city.
    static Point placeOf(double sign) {
        double fromCity = count() - sign;
        return {middle() + (std::fmod(fromCity, 2) ? aside : -aside), cityEnd + step * fromCity};
    }

    void buildLand() {
        double top = cityEnd, length = mapHeight() - top;
        land_->add<Shape>({.x = middle(), .y = top + length / 2},
            {.width = 2 * middle(), .height = length, .fill = {hex2rgb("3a1a4e"), hex2rgb("d98a4a")}});
        for (double y = top; y < top + length; y += 2 * step)
            assetManager->getImageRectAdd(land_, "roadtovegas/road", {.x = middle(), .y = y + step});
        for (double sign = 0; sign < count(); ++sign) {  // there is something to see across the road
            Point at = placeOf(sign);
            assetManager->getImageRectAdd(land_, "roadtovegas/sight" + numberText(1 + std::fmod(sign, 12)),
                {.x = at.x > middle() ? middle() - 100 : middle() + 100, .y = at.y - 2});
        }
        assetManager->getImageRectAdd(land_, "roadtovegas" + localizationManager->getLocaleShort() + "/welcome",
            {.x = middle() - 98, .y = mapHeight() - 38});
        land_->add<Shape>({.x = middle(), .y = sky / 2}, {.width = 2 * middle(), .height = sky, .fill = night});
        land_->add<VegasCity>({.x = middle(), .y = sky});
        map_->setScrollSize(2 * middle(), mapHeight());
    }

    void addHeading(const Ref<Group>& to) {
        auto [width, height] = layoutManager->getActualSize();
        Color shade = night.withAlpha(0.85);
        to->add<Shape>({.y = 17 - height / 2}, {.width = width, .height = 34, .fill = shade})->swallowTouches();
        to->add<Shape>({.y = 54 - height / 2}, {.width = width, .height = 40, .fill = {shade, night.withAlpha(0)}});
        to->add<Text>({.x = 10, .y = 17 - height / 2},
            {.text = _S("levelup.card_journey_title"),
                .font = boldFont,
                .size = 15,
                .fit = width - 290,
                .shadow = 0.8});
        double right = layoutManager->getContentSize().width / 2 - 40;
        assetManager->getImageRectAdd(
            to, "roadtovegas/star", {.x = right - 8, .y = 16 - height / 2, .xScale = 0.7, .yScale = 0.7});
        stars_ = to->add<Text>(
            {.x = right - 21, .y = 17 - height / 2, .anchorX = 1}, {.font = boldFont, .size = 13, .shadow = 0.8});
    }

    // From the city down to where the player is, or up to the jackpot that waits there.
    void glide() {
        auto challenges = journeyManager->getChallenges();
        auto place = std::ranges::find_if(challenges, [&](auto& challenge) { return challenge["configId"] == shown_; });
        double sign = place == challenges.end() ? playersSign() : double(place - challenges.begin());
        double height = layoutManager->getActualSize().height;
        double y = std::clamp(placeOf(sign).y - height / 2, 0.0, std::max(0.0, mapHeight() - height));
        if (isJackpotOpen_) y = 0;
        after(300ms, [=, this] { map_->scrollToPosition({}, -y, 1500ms); });
    }

    // ---------------------------------------------------------------- the signs

    // The running challenge, else the first one with stars left.
    static double playersSign() {
        auto challenges = journeyManager->getChallenges();
        auto first = std::ranges::find_if(challenges, [](auto& challenge) { return challenge["running"].isTrue(); });
        if (first == challenges.end())
            first = std::ranges::find_if(
                challenges, [](auto& challenge) { return journeyManager->getStars(challenge) < 3; });
        return std::min(double(first - challenges.begin()), count() - 1);
    }

    void showSigns() {
        clock_.stop();
        signs_->clear();
        int reached = 0;  // the running challenge may just have brought one
        for (auto& challenge : journeyManager->getChallenges()) reached += journeyManager->getStars(challenge);
        stars_->text = std::to_string(reached) + " / " + std::to_string(journeyManager->getOverallMaxStars());
        if (!journeyManager->hasData()) return;
        bool isNew = !land_->size();  // the journey may have come only now
        if (isNew) buildLand();
        bool wasOpen = std::exchange(isJackpotOpen_, journeyManager->isJackpotOpen());
        if (isNew || isJackpotOpen_ > wasOpen) glide();
        auto place = placeOf(playersSign());
        double inwards = place.x > middle() ? -1 : 1;
        signs_->add<PlayerPicture>(
            {.x = place.x + inwards * 74, .y = place.y + 22}, {.avatar = dataManager->avatar, .size = 42});
        double sign = 0;
        for (auto& challenge : journeyManager->getChallenges()) addSign(challenge, placeOf(sign++));
        if (isJackpotOpen_) addJackpot();
    }

    void addSign(const Value& challenge, Point where) {
        int reached = journeyManager->getStars(challenge), paid = int(challenge["collectedStars"].number(0));
        Value id = challenge["configId"];
        Ref<Group> board = std::make_shared<Group>();
        assetManager->getImageRectAdd(board, "roadtovegas/stop");
        for (int star = 0; star < 3; ++star)
            assetManager->getImageRectAdd(board, star < reached ? "roadtovegas/star" : "roadtovegas/starbase",
                {.x = 24.0 * (star - 1), .y = star == 1 ? -8.0 : -5, .xScale = 0.85, .yScale = 0.85});
        assetManager->getImageRectAdd(board, "leaderboard/player_level", {.x = -38, .y = -20});
        board->add<Text>({.x = -38, .y = -20}, {.text = id.text(), .font = boldFont, .size = 9});

        Callback<> onTap;
        if (reached > paid) {
            board->add<Shape>({.y = 15.5}, {.width = 69, .height = 13, .radius = 5.5, .fill = collectGreen});
            write(board, _S("journey.overlay_collect_button"));
            onTap = [=, this] {
                journeyManager->collectStars(
                    id, answered([=, this, bars = connectionManager->holdBars()](const Value&) { celebrate(where); }));
            };
        } else if (challenge["running"].isTrue()) {
            showTimeLeft(board);
        } else if (reached == 3) {
            assetManager->getImageRectAdd(board, "common/ico_yes", {.y = 15, .xScale = 0.55, .yScale = 0.55});
        } else if (!journeyManager->getCurrentChallenge()) {
            write(board, _S("journey.topbar_start"));
            onTap = [=, this] { journeyManager->startChallenge(id, answered()); };
        }
        auto sign = signs_->add<Group>({.x = where.x, .y = where.y});
        if (!onTap)
            sign->insert(board);
        else
            sign->add<TouchGroupButton>({}, {.display = board, .onTap = onTap});
        if (reached > paid) pulse(sign, {.xScale = 1.08, .yScale = 1.08}, {.xScale = 1, .yScale = 1});
        if (challenge["running"].isTrue()) addTask(sign, id);
    }

    static Ref<Text> write(const Ref<Group>& board, const std::string& text) {
        return board->add<Text>({.y = 15.5}, {.text = text, .font = boldFont, .size = 10, .fit = 64, .shadow = 0.8});
    }

    void showTimeLeft(const Ref<Group>& board) {
        auto& progress = journeyManager->getCurrentProgress();  // it comes after the challenge
        auto end = progress["endDate"].number();
        auto line = write(board, end || !progress["stars"] ? "" : _S("journey.challenge_time_to_finish_none"));
        if (!end) return;
        clock_.start(*end, [line](double left) {
            line->text = timeToClock(left);
            if (left <= 0) journeyManager->awaitEnd();
        });
    }

    // What the next star asks for, and a way out.
    void addTask(const Ref<Group>& sign, const Value& id) {
        auto task = std::make_shared<Text>(Text::Options{
            .text = journeyManager->getCurrentTask(), .font = boldFont, .size = 10, .fit = 120, .shadow = 0.8});
        if (!task->text.empty())
            sign->add<Shape>(
                {.y = 38}, {.width = task->width() + 14, .height = 16, .radius = 8, .fill = black.withAlpha(0.55)});
        sign->insert(Ref<Text>(task))->y = 38;
        Ref<Image> cross = assetManager->getImageRect("popup/btn_close");
        cross->xScale = cross->yScale = 0.6;
        sign->add<TouchGroupButton>({.x = 43, .y = -24},
            {.display = cross, .onTap = [=, this] { journeyManager->cancelChallenge(id, answered()); }});
    }

    // ---------------------------------------------------------------- rewards

    // One request at a time. The signs then show how things stand.
    Callback<const Value&> answered(Callback<const Value&> onYes = {}) {
        return awaited([=, this](const Value& answer) {
            isClaiming_ = false;
            answer ? onYes(answer) : uiManager->tellRefusal();
        });
    }

    void addJackpot() {
        auto claim = [this] {
            isClaiming_ = true;
            journeyManager->claimJackpot(answered([this, bars = connectionManager->holdBars()](const Value& answer) {
                if (double chips = answer["jackpot"]["chips"].number(0)) showJackpot(chips);
            }));
        };
        auto fireworks =
            assetManager->getImageRectAdd(signs_, "achievements/fireworks", {.x = middle(), .y = sky + 70});
        pulse(fireworks, {.xScale = 1, .yScale = 1, .alpha = 1}, {.xScale = 0.8, .yScale = 0.8, .alpha = 0.4},
            {1200ms, 600ms});
        assetManager->getImageRectAdd(signs_, "roadtovegas/jackpot", {.x = middle(), .y = sky + 70});
        auto button = signs_->add<GenericButton>({.x = middle(), .y = sky + 166},
            {.label = _S("journey.overlay_collect_button"), .height = 40, .onTap = claim, .color = hex2rgb("00ff00")});
        pulse(button, {.xScale = 1.08, .yScale = 1.08}, {.xScale = 1, .yScale = 1});
    }

    void showJackpot(double chips) {
        Ref<Group> header = std::make_shared<Group>();
        auto fireworks = assetManager->getImageRectAdd(header, "achievements/fireworks", {.y = -10});
        auto sign = assetManager->getImageRectAdd(header, "roadtovegas/jackpot");
        from(sign, {.xScale = 3, .yScale = 3, .alpha = 0}, {.time = 700ms, .easing = outBack});
        from(fireworks, {.xScale = 0.1, .yScale = 0.1}, {.time = 900ms, .delay = 400ms, .easing = outBack});
        flare(fireworks, 2, {.time = 600ms, .delay = 400ms});
        won_ = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = header, .bonusChips = chips, .headerBelowScore = true, .onStackMovedToWallet = [this] {
                 won_->fadeOut([this] { won_->removeSelf(); });
             }});
    }

    void celebrate(Point where) {
        constexpr const char* colours[] = {"ff5aa0", "ffd24a", "5ad2ff", "9aff6a", "ffd24a", "ff8ae0"};
        for (int i = 0; i < 6; ++i)
            after(150ms * i, [=, this] {
                sparks_->add<Firework>(
                    {.x = where.x + 26.0 * (i % 3 - 1), .y = where.y - 20 + 18.0 * (i % 2)}, {hex2rgb(colours[i])});
            });
    }
};
const ViewModule<RoadToVegas> module{"src.view.roadtovegas.overlay"};
}  // namespace
