#include "src/view/fortunewheel/prizeGroups.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/fortuneWheelManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double rowWidth = 470, rowHeight = 97;
const Color pink = hex2rgb("f45cb5"), green = hex2rgb("3f8a10");

std::string text(const std::string& key) { return _S("fortunewheel." + key); }

Ref<Image> picture(const Ref<Group>& to, const std::string& name, const Place& where = {}) {
    return assetManager->getImageRectAdd(to, "puzzle_wheel3/" + name, where);
}

Ref<LayeredText> label(
    const Ref<Group>& to, const std::string& text, const Place& where, double size, double most, Color border = black) {
    auto label = to->insert(
        createBorderText({.text = text, .font = boldFont, .size = size, .align = Align::center}, Fill{border}, 0.5));
    static_cast<Place&>(*label) = where;
    double fits = std::min(1.0, most / label->textureFg->width());
    label->xScale = label->yScale = fits;
    return label;
}

Ref<RemoteSourceImage> remote(const Ref<Group>& to, const std::string& path, const std::string& type,
    const Place& where, double width, double height) {
    return to->add<RemoteSourceImage>(
        where, {.url = path + assetManager->getImageSuffix() + type, .cdn = true, .width = width, .height = height});
}

bool isLocked(const Value& prize) {
    double level = dataManager->level.value_or(0);
    auto most = prize["maxLevel"].number();
    return prize["minLevel"].number(0) > level || (most && *most <= level) || prize["status"].number(0) < 0;
}
}  // namespace

double PrizeGroups::Row::height() const { return rowHeight + (isOpen ? (lines() - 1) * (rowHeight - 5) : 0); }

PrizeGroups::PrizeGroups(const Options& o)
    : onChoice_(o.onChoice),
      isPlain_(o.isPlain),
      charge_(fortuneWheelManager->getUserChargeData()["charge"].number(0)) {
    double height = layoutManager->getHeight(), top = 66;
    list_ = add<ScrollView>({.y = height * 2, .anchorY = 0, .alpha = 0},
        {.width = rowWidth, .height = height - top - 10, .horizontal = false, .hideScrollBar = true});
    to(list_, {.y = top - height / 2, .alpha = 1}, {.time = 600ms});
    addSteps();
    for (auto& prizes : fortuneWheelManager->getPrizeGroups()) {
        if (prizes.empty()) continue;
        size_t index = rows_.size();
        rows_.push_back({prizes, list_->content()->add<Group>({.y = -height})});
        rows_.back().view->onTap = clicking([=, this] { open(index); });
        drawClosed(rows_.back());
    }
    arrange(1650ms);
}

// Charge the wheel, choose a prize, spin.
void PrizeGroups::addSteps() {
    double way = 0.3 * layoutManager->getWidth();
    auto steps = add<Group>({.y = 38 - layoutManager->getHeight() / 2});
    int active = charge_ < 100 ? 1 : 2;
    for (int step = 1; step <= 3; ++step) {
        double x = way * (step - 2) - 30;
        auto number = std::to_string(step);
        auto image = picture(steps, "step" + number + (step == active ? "_active" : "_norm"), {.x = x});
        if (step == 1) firstStep_ = image;
        if (step < active) picture(steps, "step_checker", {.x = x + 14, .y = -10});
        if (step < 3) picture(steps, "step_divider", {.x = x + way / 2 + 32, .xScale = (way - 108) / 60});
        if (isPlain_) continue;
        steps->add<Text>({.x = x + 21, .anchorX = 0},
            {.text = text("ntstep" + number),
                .font = boldFont,
                .size = 7,
                .outline = 1.5,
                .outlineColor = step == active ? green : pink});
    }
}

// Only one is open at a time, where there is something to choose.
void PrizeGroups::open(size_t opened) {
    if (isPlain_ && rows_[opened].prizes.size() == 1) return;
    for (size_t i = 0; i < rows_.size(); ++i) {
        auto& row = rows_[i];
        bool isOpen = i == opened || (isPlain_ && row.isOpen);
        if (row.isOpen == isOpen) continue;
        row.isOpen = isOpen;
        row.view->clear();
        row.isOpen ? drawOpen(row) : drawClosed(row);
    }
    arrange(200ms);
    double start = 0;
    for (size_t i = 0; i < opened; ++i) start += rows_[i].height();
    double end = start + rows_[opened].height(), now = list_->getContentPosition().y;
    list_->scrollToPosition({}, std::max(std::min(now, list_->height() - end), -start), 200ms);
}

void PrizeGroups::arrange(Millis time) {
    double y = 0;
    for (auto& row : rows_) {
        to(row.view, {.y = y}, {.time = time, .easing = time > 1s ? outElastic : outQuad});
        y += row.height();
    }
    list_->setScrollSize(0, y);
}

// ---- a group

void PrizeGroups::addFlag(const Ref<Group>& to, double middle, double y) {
    picture(to, "category_flag_left", {.x = 4, .y = y});
    auto plate = picture(to, "category_flag_mid", {.x = 8 + middle / 2, .y = y});
    plate->resize(middle, plate->height());
    picture(to, "category_flag_right", {.x = 14 + middle, .y = y});
}

void PrizeGroups::drawClosed(const Row& row) {
    constexpr double middle = rowHeight / 2;
    auto& first = row.prizes.front();
    std::string group = first["group"].text();
    picture(row.view, "category_dummy", {.x = rowWidth / 2, .y = middle});
    if (isPlain_) {
        if (row.prizes.size() == 1) fillBox(row.view->add<Group>({.x = rowWidth / 2, .y = middle}), first);
        return;
    }
    if (group.size() < 2) group.insert(0, "0");
    remote(row.view, "fortunewheel/cat" + group, ".jpg", {.x = 235, .y = middle}, 455, 94);
    remote(row.view, "fortunewheel/prize-template-left", ".png", {.x = 8, .y = middle}, 6, 94);
    remote(row.view, "fortunewheel/prize-template-right", ".png", {.x = 462, .y = middle}, 6, 94);

    addFlag(row.view, 66, middle);
    picture(row.view, "category_flag_divider", {.x = 38, .y = middle, .rotation = 90});
    bool isFrom = first["minLevel"].number().has_value();
    label(row.view, text("ngroup"), {.x = 38, .y = middle - 29}, 8, 60);
    label(row.view, first["group"].text(), {.x = 38, .y = middle - 14}, 13, 60);
    label(row.view, text(isFrom ? "ngroupfree" : "ngroupfreeto"), {.x = 38, .y = middle + 12}, 7, 60);
    label(row.view, _S("levelup.label_level") + " " + first[isFrom ? "minLevel" : "maxLevel"].text(),
        {.x = 38, .y = middle + 25}, 9, 60);
}

void PrizeGroups::drawOpen(const Row& row) {
    double height = row.height();
    row.view->add<Shape>({.x = rowWidth / 2, .y = height / 2},
        {.width = rowWidth, .height = height - 2, .radius = 6, .fill = black.withAlpha(0.5)});
    if (!isPlain_) labelOpen(row);
    for (size_t i = 0; i < row.prizes.size(); ++i) {
        Place where{.x = 98 + 103. * double(i % Row::boxes), .y = 43 + 88. * double(i / Row::boxes), .alpha = 0};
        auto box = row.view->add<Group>(where);
        fillBox(box, row.prizes[i]);
        to(box, {.alpha = 1}, {.time = 300ms, .delay = Millis(100 * long(i + 1))});
    }
}

void PrizeGroups::labelOpen(const Row& row) {
    double middle = row.height() / 2;
    addFlag(row.view, 26, middle);
    for (auto& [text, x, size] :
        {std::tuple{text("ngroup"), 14., 8.}, {row.prizes.front()["group"].text(), 28., 13.}}) {
        auto upwards = label(row.view, text, {.x = x, .y = middle}, size, 60);
        upwards->rotation = -90;
        from(upwards, {.xScale = upwards->xScale / 10}, {.time = 1250ms, .delay = 150ms, .easing = outElastic});
    }
    row.view->add<Text>({.x = rowWidth / 2 + 20, .y = 88 * row.lines() + 3},
        {.text = text("ntapchooseprize"), .font = boldFont, .size = 7, .outline = 1});
}

void PrizeGroups::fillBox(const Ref<Group>& box, const Value& prize) {
    picture(box, "prize_box");
    if (isPlain_) return;
    from(remote(box, "prizes/" + prize["slug"].text() + "/prize_small", ".png", {.y = -4}, 70, 70), {.xScale = 0.1},
        {.time = 1200ms, .delay = 340ms, .easing = outElastic});
    from(box->add<Shape>({.y = 30}, {.width = 90, .height = 19, .fill = black.withAlpha(0.5)}), {.xScale = 0},
        {.time = 250ms, .delay = 150ms});
    auto title = box->add<Text>(
        {.x = -44, .y = 30, .anchorX = 0}, {.text = prize["title"].text(), .font = boldFont, .size = 8, .width = 80});
    if (title->height() > 20) title->size = 6;
    auto info = picture(box, "prize_info", {.x = 40, .y = -32});
    info->onTap = clicking([=, this] { describe(prize); });
    from(info, {.xScale = 0, .yScale = 0}, {.time = 250ms, .delay = 450ms});
    Ref<Image> lock;
    if (isLocked(prize)) {
        lock = picture(box, "category_lock", {.x = 38, .y = 26, .xScale = 0.4, .yScale = 0.4});
        from(lock, {.xScale = 0, .yScale = 0}, {.time = 250ms, .delay = 350ms});
    }
    box->onTap = clicking([=, this] { choose(prize, lock); });
}

// ---- the choice

void PrizeGroups::choose(const Value& prize, const Ref<Image>& lock) {
    bool isCharged = charge_ >= 100;
    if (isCharged && !lock) return onChoice_(prize);
    std::string why = text("bar_not_charge") + " " + text("intro_tut_text3");
    if (lock) {
        motions->cancel(Ref<Object>(lock));
        lock->rotation = 0;
        to(lock, {.rotation = 360}, {.time = 1200ms, .easing = outElastic});
        to(lock, {.xScale = 0.8, .yScale = 0.8}, {.time = 800ms, .easing = outBack});
        to(lock, {.xScale = 0.4, .yScale = 0.4}, {.time = 180ms, .delay = 810ms, .easing = outBack});
        why = isCharged ? text("nnotreqlevel") : why + " " + text("nreachlevel");
        if (prize["status"].number(0) < -1) why = text("nnotavailable");
    }
    if (!isCharged) blinkDisplayObject(firstStep_, 300ms, 2);
    tell(why);
}

void PrizeGroups::tell(const std::string& text) {
    message_->removeSelf();
    auto message = message_ = add<Group>({.alpha = 0});
    message->add<Shape>({}, {.width = 250, .height = 50, .radius = 6, .fill = black.withAlpha(0.85)});
    message->add<Text>({}, {.text = text, .font = boldFont, .size = 8, .width = 220});
    auto close = [=, this] {
        to(message, {.alpha = 0}, {.time = 300ms, .onComplete = [=] { message->removeSelf(); }});
    };
    message->onTap = close;
    to(message, {.alpha = 1}, {.time = 300ms});
    after(3000ms, close);
}

bool PrizeGroups::closeDescription() {
    bool wasOpen = bool(description_);
    description_->removeSelf();
    return wasOpen;
}

void PrizeGroups::describe(const Value& prize) {
    auto panel = description_ = add<Group>();
    panel->onTap = [=] { panel->removeSelf(); };
    Size screen = layoutManager->getActualSize();
    panel->add<Shape>({}, {.width = screen.width, .height = screen.height, .fill = black.withAlpha(0.4)});
    panel->add<Shape>({}, {.width = 250, .height = 150, .radius = 6, .fill = black.withAlpha(0.85)});
    remote(panel, "prizes/" + prize["slug"].text() + "/prize_small", ".png", {.x = -65}, 90, 90);
    auto add = [&](const char* field, double y, double size, double height) {
        panel->add<Text>({.x = -10, .y = y, .anchorX = 0, .anchorY = 0},
            {.text = prize[field].text(), .font = boldFont, .size = size, .width = 125, .height = height});
    };
    add("title", -62, prize["title"].text().size() > 36 ? 8 : 12, 30);
    add("description", -30, prize["description"].text().size() > 300 ? 6.5 : 8, 84);
    panel->add<Text>({.y = 65}, {.text = text("nttaptoclose"), .size = 7, .fill = pink, .outline = 1});
}
