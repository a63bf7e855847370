#include "src/view/ui/rankingList.h"

#include <algorithm>

#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

struct RankingList::Letters {
    double head, rank, name, title, level, score, amount, bonus;
};

namespace {
// Columns are parts of the list's width.
constexpr double rankX = 0.06, faceX = 0.125, nameX = 0.17, levelX = 0.47, prizeX = 0.75, rewardX = 0.98;
constexpr double headHeight = 20;

bool hasPrize(const Value& reward) { return reward["prize_type"] && reward["prize_type"] != false; }
bool isMe(const Value& row) { return row["userId"].text() == dataManager->userId; }
}  // namespace

RankingList::RankingList(const Options& o) : options_(o) {
    static constexpr Letters usual{6, 9, 8, 6, 12, 10, 8, 6}, large{9, 11, 11, 8, 8, 11, 11, 8};
    letters_ = o.large ? &large : &usual;
    options_.prizes &= std::ranges::any_of(o.rows, [](auto& row) { return hasPrize(row["reward"]); });
    addHeads();
    list_ = add<ScrollView>({.x = -o.width / 2, .y = headHeight, .anchorX = 0, .anchorY = 0},
        {.width = o.width, .height = o.height - headHeight, .horizontal = false, .hideScrollBar = true});
    list_->onTouch = [this](const Touch& touch) { touched(touch); };
    double y = 0;
    auto addRow = [&](const Value& row) {
        list_->insertContent(buildRow(row))->y = y + o.rowHeight / 2;
        y += o.rowHeight + 2;
    };
    for (auto& row : o.rows)
        if (isMe(row)) addRow(row), y += 6;
    for (size_t i = 0; i < std::min(o.rows.size(), o.most); ++i) addRow(o.rows[i]);
    list_->setScrollSize(0, y + 10);
    list_->scrollToPosition({}, o.position);
    list_->contentRenewed();
    if (y == 0)
        add<Text>({.y = o.height / 2}, {.text = _S("leaderboard.no_data"), .size = 10, .fill = white.withAlpha(0.8)});
}

Place RankingList::at(double column, double y, double anchor) const {
    return {.x = column * options_.width, .y = y, .anchorX = anchor};
}

void RankingList::addHeads() {
    auto strip = add<Group>({.x = -options_.width / 2, .y = headHeight / 2});
    auto add = [&](const std::string& key, const Place& where) {
        strip->add<Text>(
            where, {.text = _S(key), .font = boldFont, .size = letters_->head, .fit = 0.16 * options_.width});
    };
    add("leaderboard.rank", at(0.01, 0, 0));
    add("leaderboard.player", at(nameX, 0, 0));
    add("leaderboard.level", at(levelX, 0));
    if (!options_.scoreHead.empty()) add(options_.scoreHead, at(scoreX(), 0, 1));
    if (options_.prizes) add("leaderboard.prize", at(prizeX, 0));
    add("leaderboard.reward", at(rewardX, 0, 1));
}

// A place without a name is free.
Ref<Group> RankingList::buildRow(const Value& row) const {
    bool isNamed = bool(row["name"]), isMine = isMe(row);
    Ref<Group> line = std::make_shared<Group>();
    if (!isNamed) line->alpha = 0.5;
    line->add<Shape>({.x = options_.width / 2},
        {.width = options_.width,
            .height = options_.rowHeight,
            .radius = 4,
            .fill = isMine ? white.withAlpha(0.1) : black.withAlpha(0.3)});
    auto bold = [&](const Place& where, const std::string& text, double size, const Fill& fill = white) {
        return line->add<Text>(where, {.text = text, .font = boldFont, .size = size, .fill = fill});
    };
    auto rank = bold(at(rankX, 0, 1), formatNumber(row["rank"]), letters_->rank);
    if (double place = row["rank"].number(0); place >= 1 && place <= 3) {
        auto medal = assetManager->getImageRectAdd(line, "leaderboard/medal" + rank->text, at(rankX, 0.5));
        medal->x -= rank->width() / 2;
        rank->toFront();
    }
    auto picture = line->add<PlayerPicture>(at(faceX, 0), {row["avatar"].text(), row["premium"].isTrue()});
    if (isNamed && options_.onPicture) picture->onTap = clicking([this, row] { options_.onPicture(row); });
    bold(at(nameX, -5, 0), isNamed ? utf8Beginning(row["name"].text(), 10) : _S("leaderboard.unknown_playername"),
        letters_->name, isMine ? white : options_.nameColor);
    line->add<Text>(at(nameX, 7, 0),
        {.text = isNamed ? row["title"].text() : "",
            .font = boldFont,
            .size = letters_->title,
            .fill = hex2rgb("fff3d6")});
    assetManager->getImageRectAdd(line, "leaderboard/player_level", at(levelX, 0));
    line->add<Text>(at(levelX, 0.5),
        {.text = isNamed ? row["level"].text("0") : "0", .font = boldFont, .size = letters_->level, .fit = 18});
    if (!options_.scoreHead.empty())
        addNumber(line, at(scoreX(), 0, 1), options_.score(row["scores"]), letters_->score);
    if (isNamed) addReward(line, row["reward"]);
    return line;
}

Ref<Text> RankingList::addNumber(
    const Ref<Group>& line, const Place& where, const std::string& number, double size) const {
    auto font = options_.large ? boldFont : regularFont;
    return line->add<Text>(where, {.text = number, .font = font, .size = size});
}

void RankingList::addReward(const Ref<Group>& line, const Value& reward) const {
    if (options_.prizes && hasPrize(reward)) {
        auto place = at(prizeX, 0);
        place.xScale = place.yScale = 0.5;
        line->add<Group>(place)->add<RemoteSourceImage>(
            {}, {.art = "prizes/" + reward["prize_slug"].text() + "/prize_small"});
    }
    if (!reward["amount"]) return;
    auto amount = addNumber(line, at(rewardX, -5, 1), formatNumber(reward["amount"]), letters_->amount);
    auto coin = assetManager->getImageRectAdd(line, "leaderboard/coin_small", at(rewardX, -5));
    coin->x -= amount->width() + 9;
    line->add<Text>(at(rewardX, 7, 1),
        {.text = _S("leaderboard.bonus"), .font = boldFont, .size = letters_->bonus, .fill = options_.bonusColor});
}

void RankingList::touched(const Touch& touch) {
    if (touch.phase != Touch::moved) {
        maySwipe_ = touch.phase == Touch::began;
        return;
    }
    double way = touch.x - touch.xStart, down = touch.y - touch.yStart;
    bool scrolls = down > 10 || -down > std::abs(way);  // a thumb reads on in an arc
    if (!maySwipe_ || std::abs(way) <= 50 || scrolls) return;
    maySwipe_ = false;
    options_.onSwipe(way > 0 ? -1 : 1);
}
