#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/rankingList.h"
#include "src/view/ui/touchButtons.h"

namespace {
struct Kind {
    const char* board;  // none: the one that the teaser names
    double width, rowHeight;
    bool isFull;  // with prizes, and with rounds if the teaser says so
};
constexpr Kind general{"", 0.9, 38, true}, americanDays{"spinpoints", 0.8, 28, false},
    presentHunter{"", 0.8, 28, false};

// Who has done best in an event. Parameters: {eventSlug, boardSlug, boardSpan, rounds, multilanguage}.
class EventBoard : public Overlay {
public:
    explicit EventBoard(const Kind& kind) : kind_(kind) {}

private:
    const Kind& kind_;
    Value asked_, board_;
    Value began_;             // when the round that shows did; absent: the present one
    std::string roundEvent_;  // tells how long that goes on
    Ref<Text> clock_;
    Ref<RankingList> ranking_;
    double width_ = layoutManager->getWidth(), height_ = layoutManager->getActualSize().height;
    Millis reloadedAt_{-30s};  // because its time had come
    long reload_ = 0;
    Countdown update_, round_;

    void init(const Params& params) override {
        asked_ = params.as<Value>().copy();
        if (!kind_.isFull) asked_.remove("rounds");
        if (!kind_.isFull || !asked_["boardSpan"]) asked_.set("boardSpan", "day");
        if (*kind_.board) asked_.set("boardSlug", kind_.board);
        root()->x = layoutManager->getCenterX();
        root()->y = layoutManager->getTop();
        if (asked_["rounds"].isTrue()) listen(eventManager->updates, [this] { countRound(); });
        load(began_);
    }

    void load(const Value& began, bool isReload = false) {
        cancel(reload_);
        update_.stop();
        connectionManager->getLeaderBoardData(asked_["boardSlug"].text(), asked_["boardSpan"].text(),
            awaited([=, this](const Value& answer) {
                began_ = began;
                board_ = answer["leaderboard"];
                board_ ? build(isReload ? ranking_->getPosition() : 0) : uiManager->hideOverlay();
            }),
            awaited([=, this](const Value&) {
                if (!isReload) uiManager->tellRefusal();
                board_ ? reloadLater() : uiManager->hideOverlay();
            }),
            began);
    }

    // A board that is out of date for the service's clock only is not asked for all the time.
    void reloadLater() {
        reload_ = after(std::max(0ms, reloadedAt_ + 30s - loop->now()), [this] {
            reloadedAt_ = loop->now();
            load(began_, true);
        });
    }

    // ---- the page

    void build(double position) {
        Value entry = eventManager->getInfoTeaserByEvent(asked_["eventSlug"].text());
        roundEvent_ = entry["eventId"].text();
        root()->clear();
        root()->add<Darkener>();
        Fill ground(hex2rgb("5b2a63"), hex2rgb("2e1532"));
        ground.kind = Fill::Kind::radial;
        ground.y = 0.1, ground.inner = 0.1, ground.outer = 0.95;
        root()->add<Shape>({.y = height_ / 2}, {.width = width_, .height = height_, .fill = ground});
        // A field in the main bar may have no words though the pictures of its event have.
        addHeader(asked_["multilanguage"].isTrue() || entry["teaser"]["multilanguage"].isTrue());
        double y = 104;
        if (asked_["rounds"].isTrue()) addRounds(std::exchange(y, y + 36) + 18);
        addNextUpdate(y + 8);
        ranking_ = root()->add<RankingList>({.y = y + 16},
            {.rows = board_["ranking"].items(),
                .width = kind_.width * width_,
                .height = height_ - y - 16,
                .rowHeight = kind_.rowHeight,
                .scoreHead = "leaderboard.spinpoints",
                .most = mostRows(),
                .prizes = kind_.isFull,
                .large = true,
                .position = position,
                .nameColor = hex2rgb("fff3d6"),
                .bonusColor = hex2rgb("f3c152")});
        root()->add<TouchGroupButton>(
            {.x = width_ / 2 - 17, .y = 17}, {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
    }

    void addHeader(bool multilanguage) {
        auto picture =
            teaserPicture({{"slug", asked_["eventSlug"]}, {"multilanguage", multilanguage}}, "leaderboard_splash");
        picture.width = std::max(570.0, width_), picture.height = picture.width * 80 / 570;
        root()->add<Group>({.y = 80 - picture.height / 2})->add<RemoteSourceImage>({}, picture);
        root()->add<Shape>({.y = 92}, {.width = width_, .height = 24, .fill = black.withAlpha(0.3)});
        std::string title = asked_["rounds"].isTrue() ? "rapidrounds" : "spinpoints";
        root()->add<Text>({.y = 92},
            {.text = _S("eventsystem." + title + "_ranking_title"),
                .font = boldFont,
                .size = 15,
                .fill = walletGold,
                .shadow = 0.8});
    }

    void addNextUpdate(double y) {
        auto line = root()->add<Text>({.y = y}, {.font = boldFont, .size = 9});
        update_.start(board_.at("config::nextRun::time").number(0), [=, this](double left) {
            line->text = _S("leaderboard.nextupdatein", {{"timetogo", timeToClock(std::max(0.0, left))}});
            if (left <= 0) reloadLater();
        });
    }

    // ---- rounds: what the last one brought, and the present one

    void addRounds(double y) {
        auto timer = root()->add<Group>({.x = -120, .y = y});
        assetManager->getImageRectAdd(timer, "leaderboard/btn_timer");
        timer->add<Text>({.x = 10, .y = -6}, {.text = _S("eventsystem.rapidround_countdown"), .size = 7});
        clock_ = timer->add<Text>({.x = 10, .y = 5}, {.text = "00:00:00", .font = boldFont, .size = 12});
        countRound();
        Value rounds = board_["config"]["collections"][asked_["boardSlug"].text()][asked_["boardSpan"].text()];
        Value now = rounds[0]["timestamp"], last = rounds.size() > 1 ? rounds[1]["timestamp"] : now;
        // Of one before the last the service tells no more: midnight has made another the last one.
        bool isLast = began_ && (began_ == last || began_ != now);
        began_ = isLast ? last : Value();
        addTab({.x = 0, .y = y}, "eventsystem.previous_round", isLast, last);
        addTab({.x = 120, .y = y}, "eventsystem.current_round", !isLast, now);
    }

    void countRound() {
        if (auto end = eventManager->getEventBySlug(roundEvent_)["countdown"].number())
            round_.start(*end, [this](double left) { clock_->text = timeToClock(std::max(0.0, left)); });
    }

    void addTab(const Place& where, const char* label, bool isSelected, const Value& round) {
        root()->add<TouchGroupButton>(where,
            {.picture = isSelected ? "leaderboard/btn_selected" : "leaderboard/btn_unselected",
                .label = {.text = _S(label), .font = boldFont, .size = 11, .fit = 95},
                .onTap = [this, round] { load(round); }});
    }

    size_t mostRows() const {
        const char* name = "leaderboard_size";
        double own = eventManager->getEventBySlug(asked_["eventSlug"].text())["outputData"][name].number(100);
        double first = kind_.isFull ? eventManager->getEventParam(name).number(0) : 0;
        return size_t(std::max(0.0, first > 0 ? first : own));
    }
};

template <const Kind& kind>
struct BoardOf : EventBoard {
    BoardOf() : EventBoard(kind) {}
};
const ViewModule<BoardOf<general>> generic{"src.view.eventsystem.generic.leaderboard"};
const ViewModule<BoardOf<americanDays>> american{"src.view.eventsystem.american-days.leaderboard"};
const ViewModule<BoardOf<presentHunter>> presents{"src.view.eventsystem.present-hunter.leaderboard"};
}  // namespace
