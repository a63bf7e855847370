#pragma once
#include "platform/scroll.h"
#include "platform/value.h"

// The lines of a chat. The newest stands at the bottom, right above a keyboard, unless the player has scrolled up.
class MessagePane : public Widget {
public:
    struct Options {
        double width = 0, height = 0;
    };
    MessagePane() = default;
    explicit MessagePane(const Options& o);

    void addMessage(const Value& line);  // {nickname, message, avt, userId, ug, created, premium}
    // Above all lines, before there are any.
    void addHistoryButton(const std::string& text, const Callback<>& onTap);
    void hideHistoryButton() { history_->visible = false; }
    void clearEdge();  // moves the lines down a little where the button would be cut in half

    void hideTop(double height);  // it lies beyond the screen's edge; the oldest line can still be pulled into sight

    void follow() { follows_ = true; }  // again, also when the player has scrolled up

    double length() const { return y_; }
    void showFrom(double y);                  // at the upper edge
    std::optional<double> placeRead() const;  // there, when the player has scrolled up

private:
    double addBubble(const Ref<Group>& row, const Value& line, bool isOwn, bool isFirst) const;
    double end() const { return lines_->height() - y_; }  // where the last line stands at the bottom

    Options options_;
    Ref<ScrollView> lines_;
    Ref<Group> history_;
    double y_ = 0;  // below all lines
    std::string previousSender_;
    bool follows_ = true;
    Millis opened_ = loop->now();
};
