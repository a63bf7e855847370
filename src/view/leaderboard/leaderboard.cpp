#include <array>

#include "platform/unicode.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/loadingSpinOverlay.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/rankingList.h"

namespace {
struct Board {
    const char *name, *icon, *label, *more, *scoreHead;
    std::string (*score)(const Value&) = [](const Value& score) { return formatNumber(score); };
};
std::string percent(const Value& ratio) { return percentText(std::ceil(ratio.number(0))); }
constexpr Board boards[] = {
    {"winbetratio", "ratio", "leaderboard.win", "leaderboard.bet", "leaderboard.ratio", percent},
    {"totalwin", "total", "leaderboard.total", "leaderboard.win", "leaderboard.chips"},
    {"levelup", "current", "leaderboard.levelup", "", ""},
    {"biggestwin", "biggest", "leaderboard.biggest", "leaderboard.win", "leaderboard.chips"}};
constexpr size_t usualBoard = 1;
constexpr std::array spans{"day", "week", "month"};

// Who has done best today, this week and this month. Parameters: {open: a board's name}.
class Leaderboard : public Overlay {
    size_t board_ = usualBoard, span_ = 0;
    struct Ranking {
        std::vector<Value> rows;
        double end = 0;  // of its round; the next one is asked for then
    };
    std::map<size_t, std::map<size_t, Ranking>> rankings_;  // those that were shown: board → span
    Ref<PopupFrame> frame_;
    std::array<Ref<Shape>, spans.size()> plates_;
    Ref<Text> nextUpdate_;
    Ref<Group> list_;
    Ref<RankingList> ranking_;
    Ref<LoadingSpinOverlay> spinner_;  // while the service is asked
    Countdown countdown_;
    static constexpr double rest = 30, usualRound = 3600;  // seconds

    void init(const Params& params) override {
        googleAnalyticsManager->trackScreen("Leaderboard");
        for (size_t i = 0; i < std::size(boards); ++i)
            if (params.as<Value>()["open"] == boards[i].name) board_ = i;
        frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
        addMenu();
        for (size_t span = 0; span < spans.size(); ++span) addSpan(span);
        nextUpdate_ = frame_->add<Text>({.x = middle(), .y = top() + 41},
            {.font = boldFont, .size = 7, .fill = themeManager->getDesignById("leaderboard_timer_text")});
        load(board_, span_);
    }

    double middle() const { return frame_->getMenuWidth() / 2; }
    double top() const { return 35 - layoutManager->getActualSize().height / 2; }  // below the bar with the chips

    void addMenu() {
        std::vector<PopupMenuEntryVO> entries;
        for (size_t i = 0; i < std::size(boards); ++i) {
            auto& board = boards[i];
            std::string label = _S(board.label);
            if (*board.more) label += " " + _S(board.more);
            label = utf8Upper(utf8Sub(label, 0, 1)) + utf8Sub(label, 1);  // a word may stand first or second
            entries.push_back(
                {.icon = board.icon, .label = label, .onSelect = [this, i] { select(i); }, .active = i == board_});
        }
        frame_->addMenu(entries);
    }

    // While the service is asked, the menu stays at the board that is to come.
    void select(size_t board) { spinner_&& board != board_ ? frame_->select(int(board_)) : load(board, span_); }

    void addSpan(size_t span) {
        Ref<Group> face = std::make_shared<Group>();
        plates_[span] = face->add<Shape>({.alpha = themeManager->getDesignValueById("leaderboard_header_fill_alpha")},
            {.width = 100, .height = 30, .radius = 6, .strokeWidth = 1});
        face->add<Text>(
            {}, {.text = _S(std::string("leaderboard.") + spans[span]), .font = boldFont, .size = 11, .shadow = 0.7});
        frame_->add<TouchGroupButton>({.x = middle() + 108 * (double(span) - 1), .y = top() + 15},
            {.display = face, .onTap = [this, span] { load(board_, span); }});
    }

    void paintSpans() {
        auto color = [](const std::string& part, const char* state) {
            return themeManager->getDesignById("leaderboard_header_" + part + "_" + state);
        };
        for (size_t span = 0; span < spans.size(); ++span) {
            auto* state = span == span_ ? "active" : "inactive";
            double border = themeManager->getDesignValueById(std::string("leaderboard_header_stroke_border_") + state);
            plates_[span]->fill = {color("fill_gradient_color_top", state), color("fill_gradient_color_bottom", state)};
            plates_[span]->stroke = color("stroke_color", state).withAlpha(border);
        }
    }

    void load(size_t board, size_t span, bool isReload = false) {
        if (spinner_) return;
        board_ = board;
        span_ = span;
        paintSpans();
        if (!isReload) list_->removeSelf();
        auto known = rankings_[board].find(span);
        if (known != rankings_[board].end() && known->second.end > dataManager->getServerTime()) {
            showList();
            return awaitUpdate(known->second.end);
        }
        spinner_ = frame_->add<LoadingSpinOverlay>({.x = middle(), .y = 30});
        connectionManager->getLeaderBoardData(boards[board].name, spans[span],
            owned([=, this](const Value& answer) { take(answer["leaderboard"], isReload); }),
            owned([=, this](const Value&) {
                spinner_->removeSelf();
                if (!isReload) uiManager->tellRefusal();
                if (rankings_[board_].contains(span_)) showList();
                awaitUpdate(dataManager->getServerTime() + rest);
            }));
    }

    void take(const Value& answer, bool isReload) {
        spinner_->removeSelf();
        // A service whose next round is always about to begin is not asked all the time.
        double seconds = answer.at("config::nextRun::sec").number(usualRound);
        double end = dataManager->getServerTime() + std::max(seconds, isReload ? rest : 1.0);
        rankings_[board_][span_] = {answer["ranking"].items(), end};
        showList();
        awaitUpdate(end);
    }

    void awaitUpdate(double end) {
        countdown_.start(end, [this](double left) {
            if (left > 0) {
                nextUpdate_->text = _S(
                    "leaderboard.nextupdatein", {{"timetogo", left < 3600 ? timeToClock(left, true) : timeLeft(left)}});
                return;
            }
            load(board_, span_, true);
        });
    }

    void showList() {
        double width = frame_->getInnerWidth() - 16, height = frame_->getInnerHeight() - 80;
        double alpha = themeManager->getDesignValueById("leaderboard_bg_gradient_alpha");
        auto color = [&](const char* end) {
            return themeManager->getDesignById(std::string("leaderboard_bg_gradient_color_") + end).withAlpha(alpha);
        };
        double position = ranking_ ? ranking_->getPosition() : 0;
        list_->removeSelf();
        list_ = frame_->add<Group>({.x = middle(), .y = top() + 50});
        list_->add<Shape>({.y = height / 2},
            {.width = width, .height = height, .radius = 6, .fill = {color("top"), color("bottom")}});
        list_->add<Shape>({.y = 10}, {.width = width, .height = 20, .radius = 6, .fill = black.withAlpha(0.2)});
        auto& board = boards[board_];
        ranking_ = list_->add<RankingList>({},
            {.rows = rankings_[board_][span_].rows,
                .width = width - 12,
                .height = height,
                .scoreHead = board.scoreHead,
                .score = board.score,
                .position = position,
                .nameColor = themeManager->getDesignById("leaderboard_not_player_text_color"),
                .bonusColor = themeManager->getDesignById("leaderboard_bonus_text"),
                .onPicture = [this](const Value& row) { openProfile(row["userId"]); },
                .onSwipe =
                    [this](int way) {
                        if (span_ + size_t(way) < spans.size()) load(board_, span_ + size_t(way));
                    }});
    }

    void openProfile(const Value& userId) {
        uiManager->showOverlay("src.view.profile.otherprofile",
            Value{{"userId", userId}, {"opener", "ranking"}, {"boardType", boards[board_].name}});
    }
};
const ViewModule<Leaderboard> module{"src.view.leaderboard.leaderboard"};
}  // namespace
