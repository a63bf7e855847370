#include "src/view/eventsystem/big-winner/layerComponents/tableComponent.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"

namespace {
constexpr int left = -1, right = 1;
constexpr double overlap = 7, inset = 13;  // of the columns at the middle; of the rows from there

Text::Options lookOf(const std::string& status, bool isHidden) {
    if (status == "won") return {.size = 10, .fill = {white, hex2rgb("d8ffb0")}, .shadow = 0.8};
    if (status == "active") return {.size = 12, .outline = 1};
    if (isHidden) return {.size = 10, .fill = hex2rgb("a8a0b8"), .outline = 1};
    return {.size = 10, .fill = hex2rgb("ffe27a"), .outline = 1, .outlineColor = hex2rgb("8a3a00")};
}
}  // namespace

WinnerTable::WinnerTable(const Options& o) {
    if (!o.steps) return;
    rows_.resize(o.steps.size());
    tableLeft = addColumn(o.steps, left);
    tableRight = addColumn(o.steps, right);
}

// Both are built outwards from their inner edge.
Ref<Group> WinnerTable::addColumn(const Value& steps, int side) {
    auto column = add<Group>();
    auto ground =
        assetManager->getImageRectAdd(column, "bigwinner/background_lft", {.xScale = -1.03 * side, .yScale = 1.03});
    double width = 1.03 * ground->width(), top = -1.03 * ground->height() / 2;
    column->x = side * (width / 2 - overlap);

    column->add<Text>({.y = top + 17},
        {.text = capitals(_S(side == left ? "bigwinner.winlayer_win_step" : "bigwinner.winlayer_bonus_chips")),
            .font = boldFont,
            .size = 11,
            .fit = 105,
            .fill = {white, hex2rgb("c8c8d8")},
            .outline = 1});
    if (side == left) assetManager->getImageRectAdd(column, "bigwinner/ico_cup", {.x = 24 - width / 2, .y = top + 17});

    auto rows = column->add<Group>({.x = side * (inset - width / 2), .y = top + 41});
    for (size_t i = 0; i < steps.size(); ++i) rows_[i][side == right] = addRow(rows, steps[i], side, i);
    return column;
}

Ref<Text> WinnerTable::addRow(const Ref<Group>& column, const Value& step, int side, size_t index) {
    std::string status = step["status"].text();
    bool isWon = status == "won", isNext = status == "active", isHidden = side == left && !isWon && !isNext;
    double y = 14.65 * double(index);
    if (isWon || isNext) {
        std::string art = isWon ? "bigwinner/highlighter_complete_" : "bigwinner/highlighter_next_";
        auto bar = column->add<Group>({.y = y, .xScale = double(side)});
        auto body = assetManager->getImageRectAdd(bar, art + "lft", {.anchorX = 0});
        auto cap = assetManager->getImageRectAdd(bar, art + "rgt", {.anchorX = 0});
        cap->x = 122 - 3.8 * double(index) - cap->width();
        body->resize(cap->x, body->height());
    }
    auto look = lookOf(status, isHidden);
    look.text = isHidden ? "???" : formatNumber(step[side == left ? "win" : "reward"]);
    look.font = boldFont;
    return column->add<Text>({.x = side * 15., .y = y, .anchorX = side == left ? 1. : 0.}, look);
}

void WinnerTable::startIdle(Millis delay) {
    if (!rows_.empty()) after(delay, [this] { stir(rows_.size() - 1); });
}

void WinnerTable::stir(size_t row) {
    for (int side : {left, right}) {
        auto text = rows_[row][side == right];
        double home = side * 15.;
        to(text, {.x = home + side, .xScale = 1.1, .yScale = 1.1}, {.easing = inQuad});
        to(text, {.x = home, .xScale = 1, .yScale = 1}, {.delay = 501ms, .easing = inQuad});
    }
    after(row ? 300ms : 5s, [=, this] { stir(row ? row - 1 : rows_.size() - 1); });
}
