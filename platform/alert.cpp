#include "platform/alert.h"

#include <algorithm>

namespace {
constexpr double boxWidth = 250, edge = 18, buttonHeight = 38;
constexpr Color paper{0.97, 0.97, 0.98, 1}, ink{0.11, 0.11, 0.12, 1}, line{0.78, 0.78, 0.82, 1},
    accent{0.04, 0.44, 0.95, 1};

class AlertBox : public Widget {
    Ref<Group> box_;
    double height_ = edge;
    Callback<int> chosen_;

    void write(const std::string& text, const std::string& font, double size) {
        if (text.empty()) return;
        Text::Options how{.text = text,
            .font = font,
            .size = size,
            .fill = ink,
            .width = boxWidth - 2 * edge,
            .align = Align::center};
        auto written = box_->add<Text>({.anchorY = 0}, how);
        while (written->height() > 170 && written->size > 6) written->size -= 0.5;
        written->y = height_;
        height_ += written->height() + 6;
    }

    void rule(const Place& where, double width, double height) {
        box_->add<Shape>(where, {.width = width, .height = height, .fill = line});
    }

    Ref<Group> addButton(const std::string& label, int number, bool strong) {
        auto button = box_->add<Group>();
        std::string font = strong ? boldFont : regularFont;
        button->add<Text>({}, {.text = label, .font = font, .size = 13, .fill = accent});
        button->onTap = [this, number] { choose(number); };
        return button;
    }

    // Two short ones side by side, otherwise one below another.
    void addButtons(const std::vector<std::string>& labels) {
        std::vector<Ref<Group>> buttons;
        double widest = 0;
        for (auto& label : labels) {
            bool isUsual = &label == (labels.size() > 2 ? &labels.front() : &labels.back());
            buttons.push_back(addButton(label, int(buttons.size()) + 1, isUsual));
            widest = std::max(widest, buttons.back()->width());
        }
        bool beside = labels.size() == 2 && widest < boxWidth / 2 - 10;
        double width = beside ? boxWidth / 2 : boxWidth;
        height_ += edge - 6;
        for (auto& button : buttons) {
            button->x = !beside ? 0 : button == buttons[0] ? -width / 2 : width / 2;
            button->y = height_ + buttonHeight / 2;
            button->add<Shape>({}, {.width = width, .height = buttonHeight, .fill = paper.withAlpha(0)});
            rule({.x = button->x, .y = height_}, width, 0.5);
            if (!beside) height_ += buttonHeight;
        }
        if (!beside) return;
        rule({.y = height_ + buttonHeight / 2}, 0.5, buttonHeight);
        height_ += buttonHeight;
    }

    void choose(int number) {
        auto keep = shared_from_this();
        removeSelf();
        showNext();
        chosen_(number);
    }

public:
    const bool stays;
    AlertBox(const std::string& title, const std::string& message, std::vector<std::string> buttons,
        Callback<int> chosen, bool stays)
        : chosen_(std::move(chosen)), stays(stays) {
        visible = false;  // until it is its turn
        auto& area = stage->area;
        Place middle{.x = area.contentWidth / 2, .y = area.contentHeight / 2};
        add<Shape>(middle, {.width = area.actualWidth(), .height = area.actualHeight(), .fill = black.withAlpha(0.5)})
            ->swallowTouches();
        box_ = add<Group>(middle);
        auto ground = box_->add<Shape>({.anchorY = 0}, {.width = boxWidth, .radius = 13, .fill = paper});
        write(title, boldFont, 14);
        write(message, regularFont, 11);
        if (buttons.empty()) buttons = {"OK"};
        addButtons(buttons);
        ground->resize(boxWidth, height_);
        for (auto& part : box_->children()) part->y -= height_ / 2;
    }

    void show() {
        if (visible) return;
        visible = hitTestable = true;  // felt from the first moment, also while it fades in
        from(self(), {.alpha = 0}, {.time = 150ms});
        from(box_, {.xScale = 1.08, .yScale = 1.08}, {.time = 200ms, .easing = outQuad});
    }

    static void showNext() {
        for (auto& sheet : stage->native()->children())
            if (auto* box = dynamic_cast<AlertBox*>(sheet.get())) {
                box->show();
                break;
            }
        stage->alerts();
    }
};

Ref<Object> open(const Ref<Object>& box) {
    stage->native()->insert(box);
    AlertBox::showNext();
    return box;
}
}  // namespace

void alert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
    Callback<int> chosen) {
    open(Ref<Object>(std::make_shared<AlertBox>(title, message, buttons, std::move(chosen), false)));
}

Ref<Object> openAlert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
    Callback<int> chosen) {
    return open(Ref<Object>(std::make_shared<AlertBox>(title, message, buttons, std::move(chosen), true)));
}

void closeAlert(const Ref<Object>& one) {
    if (!one) return;
    one->removeSelf();
    AlertBox::showNext();
}

void closeAlerts(bool all) {
    auto sheets = stage->native()->children();
    for (auto& sheet : sheets)
        if (auto* box = dynamic_cast<AlertBox*>(sheet.get()); box && (all || !box->stays)) sheet->removeSelf();
    AlertBox::showNext();
}

bool alertIsOpen() {
    auto& sheets = stage->native()->children();
    return std::any_of(sheets.begin(), sheets.end(), [](auto& sheet) { return dynamic_cast<AlertBox*>(sheet.get()); });
}
