#include "src/view/chat/messagePane.h"

#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/format.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double faceSize = 40, besideFace = 58, historyHeight = 80;

std::string messageOf(const Value& line) {
    std::string text = unescape(line["message"].text());
    auto most = dataManager->config["max_chatmsg_length"].number();
    return most ? utf8Beginning(text, size_t(*most)) : text;
}

Text::Options nameOf(const Value& line) {
    Text::Options name{.text = line["nickname"].text(), .font = boldFont, .size = 12, .shadow = 0.8};
    bool isMember = line["ug"] != "moderator" && line["ug"] != "admin";
    if (!isMember) name.text = _S("chat.c_" + line["ug"].text());
    name.fill = isMember ? themeManager->getDefaultTextColor() : Color{1, 0.44, 1};
    return name;
}
}  // namespace

MessagePane::MessagePane(const Options& o) : options_(o) {
    lines_ = add<ScrollView>({},
        {.width = o.width, .height = o.height, .horizontal = false, .onScroll = [this](const ScrollEvent& event) {
             if (!event.direction.empty()) follows_ = event.direction == "up" && event.limitReached;
         }});
    lines_->scrollToPosition({}, end());
}

void MessagePane::addMessage(const Value& line) {
    std::string sender = line["userId"].text();
    bool isOwn = sender == dataManager->userId, isFirst = sender != std::exchange(previousSender_, sender);
    y_ += isFirst ? 7 : 0;
    auto row = lines_->insertContent(Ref<Group>(std::make_shared<Group>()));
    row->y = y_;
    double height = addBubble(row, line, isOwn, isFirst);
    if (isFirst) {
        row->add<PlayerPicture>({.x = isOwn ? options_.width - 28 : 28, .y = faceSize / 2},
            {.avatar = line["avt"].text(),
                .premium = line["premium"].isTrue(),
                .size = faceSize,
                .ring = "chat/chat_player_img",
                .userId = sender,
                .opener = "chat"});
        height = std::max(height, faceSize);
    }
    y_ += height + 3;
    if (!follows_) return;
    bool isNew = loop->now() - opened_ < 2s;
    lines_->scrollToPosition({}, end(), isNew ? 0ms : 500ms);
}

// Gives its height.
double MessagePane::addBubble(const Ref<Group>& row, const Value& line, bool isOwn, bool isFirst) const {
    constexpr double margin = 7;
    const double widest = std::min(250.0, options_.width - besideFace - 22);
    Ref<Group> bubble = std::make_shared<Group>();
    auto message = bubble->add<Text>({.x = margin, .y = isFirst ? 16 : 2, .anchorX = 0, .anchorY = 0},
        {.text = messageOf(line), .font = regularFont, .size = 13});
    double width = message->width();
    if (width > widest) message->resize(width = widest, 0);
    auto time = bubble->add<Text>({.anchorX = 1, .anchorY = 1},
        {.text = localTime(line["created"].number(0), "%H:%M:%S"), .size = 7, .fill = Color{0.7, 0.7, 0.7}});
    width = std::max(width, time->width());
    if (isFirst) {
        auto name = nameOf(line);
        name.fit = widest - 10;
        auto title = bubble->add<Text>({.x = margin, .y = 1, .anchorX = 0, .anchorY = 0}, name);
        width = std::max(width, title->width() + 10);
    }
    width += 2 * margin;
    double height = message->height() + (isFirst ? 25 : 12);
    time->x = width - margin, time->y = height - 1;

    Color color = isOwn ? black.withAlpha(0.45) : white.withAlpha(0.2);
    auto plate = bubble->add<Shape>(
        {.anchorX = 0, .anchorY = 0}, {.width = width, .height = height, .radius = 6, .fill = color});
    plate->toBack();
    bubble->x = isOwn ? options_.width - besideFace - width : besideFace;
    row->insert(bubble);
    if (isFirst) {
        auto arrow = assetManager->getImageRectAdd(row, "chat/arrow_other", {.y = faceSize / 2, .alpha = color.a});
        arrow->tint = color.withAlpha(1);
        arrow->x = isOwn ? options_.width - besideFace + 4.5 : besideFace - 4.5;
        if (isOwn) arrow->xScale = -1;
    }
    return height;
}

void MessagePane::addHistoryButton(const std::string& text, const Callback<>& onTap) {
    history_ = lines_->insertContent(Ref<Group>(std::make_shared<Group>()));
    history_->x = options_.width / 2;
    history_->add<Text>({.y = 18}, {.text = text, .size = 8, .width = 200, .align = Align::center});
    history_->add<TouchGroupButton>({.y = 48, .xScale = 0.7, .yScale = 0.7},
        {.picture = "feedback/btn_next",
            .label = {.text = _S("chat.c_show_more"), .font = boldFont, .size = 14, .fit = 110},
            .onTap = onTap});
    y_ = historyHeight;
}

void MessagePane::clearEdge() {
    double hidden = y_ - options_.height, further = historyHeight - hidden;
    if (!history_ || hidden <= 0 || further <= 0) return;
    for (auto& row : lines_->content()->children())
        if (row.get() != history_.shared().get()) row->y += further;
    y_ += further;
    lines_->scrollToPosition({}, end());
}

// The lines stay where they are as far as they can.
void MessagePane::hideTop(double height) {
    double room = options_.height - height, more = room - lines_->height();
    double from = std::max(0.0, placeRead().value_or(HUGE_VAL) - more);
    lines_->resize(options_.width, room);
    lines_->y = height / 2;
    follows_ = -from <= end();
    lines_->scrollToPosition({}, std::max(end(), -from));
}

std::optional<double> MessagePane::placeRead() const {
    return follows_ ? std::nullopt : std::optional(-lines_->getContentPosition().y);
}

void MessagePane::showFrom(double y) {
    follows_ = false;
    lines_->scrollToPosition({}, std::max(end(), -y));
}
