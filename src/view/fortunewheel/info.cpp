#include "platform/scroll.h"
#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
// Questions about the fortune wheel, and who has won real prizes lately. Who came from the wheel, {opener: "wheel"},
// goes back there by closing it; whatever else closes it leads elsewhere.
class FortuneWheelInfo : public Overlay, public TakesBackKey {
    Ref<Group> frame_;
    double width_ = 0;
    Callback<> goBack_;

    void init(const Params& params) override {
        if (params.as<Value>()["opener"] == "wheel") goBack_ = [] { uiManager->showFortuneWheel(); };
        auto frame = root()->add<PopupFrame>(layoutManager->getCenter(), {.onClose = goBack_});
        frame_ = frame;
        width_ = 0.95 * frame->getInnerWidth();
        double height = frame->getInnerHeight(), top = 40 - layoutManager->getHeight() / 2;
        double faqHeight = 0.3 * height + 5, winners = top + 10 + faqHeight + 14;
        addHeader("fortunewheel.faq_header", top);
        addQuestions(top + 10, faqHeight);
        addHeader("fortunewheel.new_winner", winners);
        addColumns(winners + 17);
        addWinners(winners + 25, layoutManager->getHeight() / 2 - 8);
    }

    void onBackKey() override {
        uiManager->hideOverlay();
        goBack_();
    }

    Ref<Text> addText(const Ref<Group>& to, const std::string& text, const Place& where, double size,
        bool isBold = false, const Fill& fill = white) {
        return to->add<Text>(
            where, {.text = text, .font = isBold ? boldFont : regularFont, .size = size, .fill = fill});
    }

    void addHeader(const char* key, double y) {
        frame_->add<Shape>({.y = y}, {.width = width_, .height = 20, .fill = black.withAlpha(0.6)});
        addText(frame_, _S(key), {.x = 15 - width_ / 2, .y = y, .anchorX = 0}, 10);
    }

    Ref<ScrollView> addList(double top, double height) {
        return frame_->add<ScrollView>(
            {.y = top, .anchorY = 0}, {.width = width_, .height = height, .horizontal = false, .hideScrollBar = true});
    }

    void addQuestions(double top, double height) {
        frame_->add<Shape>({.y = top, .anchorY = 0}, {.width = width_, .height = height, .fill = black.withAlpha(0.2)});
        auto list = addList(top + 5, height - 5);
        double y = 0;
        auto add = [&](const std::string& key, bool isQuestion) {
            auto text = list->content()->add<Text>({.x = 5, .y = y, .anchorX = 0, .anchorY = 0},
                {.text = _S("fortunewheel." + key),
                    .font = isQuestion ? boldFont : regularFont,
                    .size = isQuestion ? 10. : 9.,
                    .fill = isQuestion ? white : Color{0.8, 0.8, 0.8},
                    .width = width_ - 10});
            y += text->height() + (isQuestion ? 2 : 3);
        };
        for (std::string key : {"what_is", "when_spin_wheel", "what_fill_bar"}) {
            add(key, true);
            add(key + "_desc", false);
        }
    }

    // ---- the winners

    void addColumns(double y) {
        auto strip = frame_->add<Group>({.x = -width_ / 2, .y = y});
        strip->add<Shape>(
            {.x = width_ / 2}, {.width = width_, .height = 11, .radius = 3, .fill = black.withAlpha(0.2)});
        Fill faint = white.withAlpha(0.5);
        addText(strip, _S("leaderboard.player"), {.x = 44, .anchorX = 0}, 6, false, faint);
        addText(strip, _S("leaderboard.level"), {.x = 180}, 6, false, faint);
        addText(strip, _S("fortunewheel.won_a_prize"), {.x = width_ - 42, .anchorX = 1}, 6, false, faint);
    }

    void addWinners(double top, double bottom) {
        auto list = addList(top, bottom - top);
        double y = 16;
        for (auto& winner : dataManager->getFortuneWheelWinners().items()) {
            if (!winner["name"]) continue;
            addWinner(list->content()->add<Group>({.y = y}), winner);
            y += 35;
        }
        if (list->content()->size() == 0)
            addText(list->content(), _S("leaderboard.no_data"), {.x = width_ / 2, .y = 20}, 10, false,
                white.withAlpha(0.8));
    }

    void addWinner(const Ref<Group>& row, const Value& winner) {
        row->add<Shape>({.x = width_ / 2}, {.width = width_, .height = 28, .radius = 3, .fill = black.withAlpha(0.3)});
        row->add<PlayerPicture>(
            {.x = 25}, {.avatar = winner["avatar"].text(), .userId = winner["id"].text(), .opener = "prizeinfo"});
        addText(row, utf8Beginning(winner["name"].text(), 10), {.x = 44, .y = -4, .anchorX = 0}, 8, true,
            themeManager->getDefaultTextColor());
        addText(row, winner["title"].text(), {.x = 44, .y = 6, .anchorX = 0}, 6, false, white.withAlpha(0.8));
        assetManager->getImageRectAdd(row, "leaderboard/player_level", {.x = 180});
        addText(row, winner["level"].text(), {.x = 180}, 12, true);

        std::string slug = winner["price"].text();
        Value title = dataManager->getFortuneWheelPrizeInfo(slug)["title"];
        addText(row, title.text(winner["prizeTitle"].text()), {.x = width_ - 42, .anchorX = 1}, 9);
        row->add<RemoteSourceImage>(
            {.x = width_ - 22}, {.art = "prizes/" + slug + "/prize_small", .width = 38, .height = 38});
    }
};
const ViewModule<FortuneWheelInfo> module{"src.view.fortunewheel.info"};
}  // namespace
