#include <array>

#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ratebox/pages.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr std::array questions{"gfxquality", "games", "prizesandevents", "overallfun"};
constexpr int stars = 5, enough = 15;  // with more than that the player is content
constexpr double reward = 100'000;

// Four questions that are answered with stars; a content player is led to the store. It promises chips that the service
// does not pay yet: nothing may open it before it does. Parameters: {open: "start"}, otherwise it begins with the
// thanks.
class Questionnaire : public RatePages {
    size_t question_ = 0;
    int points_ = 0;
    long next_ = 0;  // the step that a further star puts off
    std::vector<Ref<Image>> lit_;

    void init(const Params& params) override {
        RatePages::init(params);
        root()->add<Darkener>();
        params.as<Value>()["open"] == "start" ? showStart() : showThanks();
    }

    Ref<Text> addBold(const std::string& text, double y, double size, double width) {
        auto line = addDescription(text, y, size, width);
        line->font = boldFont;
        return line;
    }

    static std::string chips() { return " " + _S("topbar.label_chips"); }

    Ref<Text> addAmount(double y, double amount) {
        page_->add<Shape>({.y = y}, {.width = 220, .height = 46, .radius = 6, .fill = black.withAlpha(0.5)});
        return page_->add<Text>({.y = y},
            {.text = formatNumber(amount) + chips(), .font = ledFont, .size = 26, .fit = 200, .fill = walletGold});
    }

    void showStart() {
        turnTo("Feedback Questions", say("feedback.full_title"), 17, {.contentHeight = 200, .darkener = false});
        addBold(say("feedback.full_desc"), -45, 12, 360);
        addAmount(5, reward);
        page_->add<GenericButton>({.y = 65},
            {.label = _S("feedback.full_start"),
                .width = 160,
                .onTap = [this] { showQuestion(); },
                .color = hex2rgb("00ff00")});
    }

    void showThanks() {
        turnTo("Feedback Finish", say("feedback.rateview_title"), 20, {.contentHeight = 180, .darkener = false});
        addBold(say("feedback.full_thanks"), -35, 14, 320);
        showScore2(addAmount(35, 0), reward, 2000ms, {.start = 0, .fitWidth = 200, .suffix = chips()});
        Motion away{.time = 500ms, .easing = inBack, .onComplete = [this] {
                        showRating("Feedback Rating ", {.contentHeight = 180, .darkener = false});
                    }};
        after(2700ms, [=, this] { to(page_, {.xScale = 0.01, .yScale = 0.01, .alpha = 0}, away); });
    }

    // ---- the questions

    void showQuestion() {
        std::string name = questions[question_];
        turnTo("Feedback Question: " + name,
            _S("feedback.full_count", {{"number", question_ + 1}, {"count", questions.size()}}), 22,
            {.contentHeight = 200, .darkener = false});
        addBold(_S("feedback.question_" + name), -45, 16, 400);
        lit_.clear();
        for (int star = 1; star <= stars; ++star) addStar(star);
        addBold(_S("feedback.full_hint"), 70, 10, 400);
    }

    void addStar(int star) {
        Place where{.x = 62. * (star - 3), .y = 12};
        assetManager->getImageRectAdd(page_, "feedback/star", where)->onTap = clicking([=, this] { rate(star); });
        where.visible = false;
        lit_.push_back(assetManager->getImageRectAdd(page_, "feedback/staron", where));
        page_->add<Text>({.x = where.x, .y = where.y + 2},
            {.text = std::to_string(star), .font = boldFont, .size = 7. + star, .outline = 1});
    }

    void rate(int given) {
        for (int i = 0; i < stars; ++i) {
            auto& star = lit_[size_t(i)];
            motions->cancel(star);
            star->visible = i < given;
            star->xScale = star->yScale = 0.01;
            to(star, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 50ms * i, .easing = outBack});
        }
        cancel(next_);
        if (question_ < questions.size()) next_ = after(1400ms, [=, this] { count(given); });
    }

    // Who is not content stays with the last question until he closes it.
    void count(int given) {
        points_ += given;
        if (++question_ < questions.size()) return showQuestion();
        if (points_ > enough) showThanks();
    }
};
const ViewModule<Questionnaire> module{"src.view.ratebox.overlay_full"};
}  // namespace
