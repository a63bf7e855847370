#include "platform/scroll.h"
#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/playerPicture.h"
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
    Value asked_, board_, roundEvent_;
    double width_ = layoutManager->getWidth(), height_ = layoutManager->getActualSize().height;
    double listWidth_ = kind_.width * width_;
    Millis askedAt_{0};
    Countdown update_, round_;

    void init(const Params& params) override {
        asked_ = params.as<Value>().copy();
        if (!kind_.isFull) asked_.remove("rounds");
        if (!kind_.isFull || !asked_["boardSpan"]) asked_.set("boardSpan", "day");
        if (*kind_.board) asked_.set("boardSlug", kind_.board);
        root()->x = layoutManager->getCenterX();
        root()->y = layoutManager->getTop();
        load();
    }

    void load() {
        askedAt_ = loop->now();
        showWaitBlocker();
        connectionManager->getLeaderBoardData(asked_["boardSlug"].text(), asked_["boardSpan"].text(),
                                              owned([this](const Value& answer) {
                                                  uiManager->hideWaitBlocker();
                                                  board_ = answer["leaderboard"];
                                                  board_ ? build() : uiManager->hideOverlay();
                                              }),
                                              owned([](const Value&) {
                                                  uiManager->hideWaitBlocker();
                                                  uiManager->hideOverlay();
                                              }));
    }

    // ---- the page

    void build() {
        Value entry = eventManager->getInfoTeaserByEvent(asked_["eventSlug"].text());
        roundEvent_ = eventManager->getEventBySlug(entry["eventId"].text());
        root()->clear();
        root()->add<Darkener>();
        Fill ground(hex2rgb("5b2a63"), hex2rgb("2e1532"));
        ground.kind = Fill::Kind::radial;
        ground.y = 0.1, ground.inner = 0.1, ground.outer = 0.95;
        root()->add<Shape>({.y = height_ / 2}, {.width = width_, .height = height_, .fill = ground});
        addHeader(kind_.isFull ? entry["teaser"]["multilanguage"] : asked_["multilanguage"]);
        double y = 104;
        if (asked_["rounds"].isTrue()) addRounds(std::exchange(y, y + 36) + 18);
        addNextUpdate(y + 8);
        addColumns(y + 26);
        addList(y + 36);
        root()->add<TouchGroupButton>({.x = width_ / 2 - 17, .y = 17},
                                      {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
    }

    void addHeader(const Value& multilanguage) {
        auto picture =
            teaserPicture({{"slug", asked_["eventSlug"]}, {"multilanguage", multilanguage}}, "leaderboard_splash");
        picture.width = std::max(570.0, width_), picture.height = picture.width * 80 / 570;
        root()->add<Group>({.y = 80 - picture.height / 2})->add<RemoteSourceImage>({}, picture);
        root()->add<Shape>({.y = 92}, {.width = width_, .height = 24, .fill = black.withAlpha(0.3)});
        std::string title = asked_["rounds"].isTrue() ? "rapidrounds" : "spinpoints";
        root()->add<Text>({.y = 92}, {.text = _S("eventsystem." + title + "_ranking_title"),
                                      .font = uiManager->getBoldFont(),
                                      .size = 15,
                                      .fill = {white, hex2rgb("d832dd")},
                                      .shadow = 0.8});
    }

    // A board that is out of date for the service's clock only is not asked for all the time.
    void addNextUpdate(double y) {
        auto line = root()->add<Text>({.y = y}, {.size = 9, .fill = white.withAlpha(0.8)});
        update_.start(board_.at("config::nextRun::time").number(0), [=, this](double left) {
            if (left > 0)
                line->text = _S("leaderboard.nextupdatein", {{"timetogo", timeToClock(left)}});
            else
                after(std::max(0ms, askedAt_ + 30s - loop->now()), [this] { load(); });
        });
    }

    // ---- rounds: what the last one brought, and the present one

    void addRounds(double y) {
        auto timer = root()->add<Group>({.x = -120, .y = y});
        assetManager->getImageRectAdd(timer, "leaderboard/btn_timer");
        timer->add<Text>({.x = 10, .y = -6}, {.text = _S("eventsystem.rapidround_countdown"), .size = 7});
        auto clock =
            timer->add<Text>({.x = 10, .y = 5}, {.text = "00:00:00", .font = uiManager->getBoldFont(), .size = 12});
        if (auto end = roundEvent_["countdown"].number())
            round_.start(*end, [clock](double left) { clock->text = timeToClock(std::max(0.0, left)); });
        Value rounds = board_["config"]["collections"][asked_["boardSlug"].text()][asked_["boardSpan"].text()];
        Value now = rounds[0]["timestamp"], last = rounds.size() > 1 ? rounds[1]["timestamp"] : now;
        bool isLast = asked_["spanTime"] && asked_["spanTime"] == last;
        addTab({.x = 0, .y = y}, "eventsystem.previous_round", isLast, last);
        addTab({.x = 120, .y = y}, "eventsystem.current_round", !isLast, now);
    }

    void addTab(const Place& where, const char* label, bool isSelected, const Value& round) {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, isSelected ? "leaderboard/btn_selected" : "leaderboard/btn_unselected");
        auto text = face->add<Text>({}, {.text = _S(label), .font = uiManager->getBoldFont(), .size = 11});
        scaleText(text, 95, true);
        root()->add<TouchGroupButton>(where, {.display = face, .onTap = [this, round] {
                                                  asked_.set("spanTime", round);
                                                  load();
                                              }});
    }

    // ---- the ranking. Columns are parts of the list's width.

    static constexpr double rankX = 0.07, faceX = 0.12, nameX = 0.165, levelX = 0.47, scoreX = 0.66, prizeX = 0.75,
                            rewardX = 0.98;

    Place at(double column, double y, double anchor = 0.5) const {
        return {.x = column * listWidth_, .y = y, .anchorX = anchor};
    }

    void addColumns(double y) {
        auto strip = root()->add<Group>({.x = -listWidth_ / 2, .y = y});
        Fill fill = white.withAlpha(themeManager->getDesignValueById("leaderboard_head_alpha"));
        auto add = [&](const char* key, const Place& where) {
            auto text = strip->add<Text>(where, {.text = _S(key), .size = 9, .fill = fill});
            scaleText(text, 0.16 * listWidth_, true);
        };
        add("leaderboard.rank", at(0.01, 0, 0));
        add("leaderboard.player", at(nameX, 0, 0));
        add("leaderboard.level", at(levelX, 0));
        add("leaderboard.spinpoints", at(scoreX, 0, 1));
        if (kind_.isFull) add("leaderboard.prize", at(prizeX, 0));
        add("leaderboard.reward", at(rewardX, 0, 1));
    }

    size_t mostRows() const {
        const char* name = "leaderboard_size";
        double own = eventManager->getEventBySlug(asked_["eventSlug"].text())["outputData"][name].number(100);
        double first = kind_.isFull ? eventManager->getEventParam(name).number(0) : 0;
        return size_t(std::max(0.0, first > 0 ? first : own));
    }

    // The player's own place stands above all, and again where it belongs.
    void addList(double top) {
        auto list = root()->add<ScrollView>(
            {.x = -listWidth_ / 2, .y = top, .anchorX = 0, .anchorY = 0},
            {.width = listWidth_, .height = height_ - top, .horizontal = false, .hideScrollBar = true});
        double y = 0;
        auto add = [&](const Value& row) {
            list->insertContent(buildRow(row))->y = y + kind_.rowHeight / 2;
            y += kind_.rowHeight + 2;
        };
        auto rows = board_["ranking"].items();
        for (auto& row : rows)
            if (isMe(row)) add(row), y += 6;
        for (size_t i = 0; i < std::min(rows.size(), mostRows()); ++i) add(rows[i]);
    }

    static bool isMe(const Value& row) { return row["userId"].text() == dataManager->userId; }

    Ref<Group> buildRow(const Value& row) {
        bool isNamed = bool(row["name"]), isMine = isMe(row);
        Ref<Group> line = std::make_shared<Group>();
        if (!isNamed) line->alpha = 0.5;
        line->add<Shape>({.x = listWidth_ / 2}, {.width = listWidth_,
                                                 .height = kind_.rowHeight,
                                                 .radius = 4,
                                                 .fill = isMine ? white.withAlpha(0.1) : black.withAlpha(0.3)});
        auto bold = [&](const Place& where, const std::string& text, double size, const Fill& fill = white) {
            return line->add<Text>(where, {.text = text, .font = uiManager->getBoldFont(), .size = size, .fill = fill});
        };
        bold(at(rankX, 0, 1), formatNumber(row["rank"]), 11);
        line->add<PlayerPicture>(at(faceX, 0), {row["avatar"].text(), row["premium"].isTrue()});
        bold(at(nameX, -5, 0), isNamed ? utf8Sub(row["name"].text(), 0, 10) : _S("leaderboard.unknown_playername"), 11,
             isMine ? white : themeManager->getDefaultTextColor());
        line->add<Text>(at(nameX, 7, 0),
                        {.text = isNamed ? row["title"].text() : "", .size = 8, .fill = white.withAlpha(0.7)});
        assetManager->getImageRectAdd(line, "leaderboard/player_level", at(levelX, 0));
        bold(at(levelX, 0.5), isNamed ? row["level"].text("0") : "0", 8);
        bold(at(scoreX, 0, 1), formatNumber(row["scores"]), 11);
        if (isNamed) addReward(line, row["reward"]);
        return line;
    }

    void addReward(const Ref<Group>& line, const Value& reward) {
        if (kind_.isFull && reward["prize_type"] && reward["prize_type"] != false) {
            std::string picture =
                "prizes/" + reward["prize_slug"].text() + "/prize_small" + assetManager->getImageSuffix() + ".png";
            auto place = at(prizeX, 0);
            place.xScale = place.yScale = 0.5;
            line->add<Group>(place)->add<RemoteSourceImage>({}, {.url = picture, .cdn = true});
        }
        if (!reward["amount"]) return;
        auto amount = line->add<Text>(
            at(rewardX, -5, 1),
            {.text = formatNumber(reward["amount"]), .font = uiManager->getBoldFont(), .size = 11, .fill = white});
        auto coin = assetManager->getImageRectAdd(line, "leaderboard/coin_small", at(rewardX, -5));
        coin->x -= amount->width() + 9;
        line->add<Text>(at(rewardX, 7, 1), {.text = _S("leaderboard.bonus"), .size = 8, .fill = hex2rgb("8d8799")});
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
