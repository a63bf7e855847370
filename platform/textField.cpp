#include "platform/textField.h"

#include "platform/unicode.h"

namespace {
constexpr Color accent{0.04, 0.44, 0.95, 1};

std::string join(const std::vector<std::string>& letters, size_t from, size_t to) {
    std::string text;
    for (size_t i = from; i < std::min(to, letters.size()); ++i) text += letters[i];
    return text;
}

// As Hebrew and Arabic do: the first letter does, and so do most. Digits and signs go with them.
bool runsLeft(const std::vector<std::string>& letters, size_t from, size_t to) {
    std::vector<bool> left;
    for (size_t i = from; i < std::min(to, letters.size()); ++i)
        if (unsigned code = utf8Code(letters[i]); code >= 'A' && code < 0x2000) left.push_back(isLeftward(code));
    return !left.empty() && left[0] && 2 * std::ranges::count(left, true) > std::ssize(left);
}
}  // namespace

TextField::TextField(const Options& o) : options(o), text(o.text), width_(o.width), height_(o.height) {
    onTouch = [this](const Touch& touch) { touched(touch); };
    onTap = [] {};  // is not for what lies below
}

void TextField::touched(const Touch& touch) {
    Point at = contentToLocal({touch.x, touch.y});
    bool wasOpen = hasFocus();
    if (touch.phase == Touch::began) held_ = scroll_;
    if (touch.phase == Touch::moved && wasOpen) pull(touch);
    bool hasPulled = wasOpen && scroll_ != held_;
    if (touch.phase != Touch::ended || !covers(at) || hasPulled) return;
    focus();
    face();
    // A long text has just moved on to its end, away from the finger: there the player goes on.
    if (wasOpen || scroll_ == Point{}) putCursor(at);
}

// The finger may leave a narrow field meanwhile.
void TextField::pull(const Touch& touch) {
    constexpr double slack = 8;  // a tap strays no further
    Point start = contentToLocal({touch.xStart, touch.yStart}), at = contentToLocal({touch.x, touch.y});
    bool isOn = stage->focused(touch.id) == self();
    if (!covers(start) || (!isOn && std::hypot(at.x - start.x, at.y - start.y) < slack)) return;
    stage->setFocus(self(), touch.id);
    isPulled_ = true;
    scroll_ = {held_.x + start.x - at.x, held_.y + start.y - at.y};
    face();
}

bool TextField::hasFocus() const {
    return keyboard && keyboard->focused() && keyboard->focused().shared().get() == this;
}

void TextField::focus() {
    if (keyboard && !gone()) keyboard->focus(Ref<TextField>(std::static_pointer_cast<TextField>(shared_from_this())));
}

void TextField::onRemove() {
    if (hasFocus()) keyboard->close();
    face_->removeSelf();
    Object::onRemove();
}

const Ref<Group>& TextField::face() {
    if (!face_ && !gone()) {
        face_ = std::make_shared<Group>();
        ground_ = face_->add<Shape>({}, {.radius = 4, .stroke = {0.75, 0.75, 0.78, 1}, .strokeWidth = 0.5});
        window_ = face_->add<Clip>();
        texts_ = window_->add<Group>();
        cursor_ = window_->add<Shape>({.anchorX = 0}, {.fill = accent});
    }
    Point middle = box().centre();
    ground_->x = window_->x = middle.x, ground_->y = window_->y = middle.y;
    ground_->visible = options.background;
    ground_->resize(width_, height_);
    double edge = options.background ? 5 : 1;
    window_->resize(std::max(0.0, width_ - 2 * edge), height_);

    auto letters = shownLetters();
    breakLines(letters, options.lines ? window_->width() : HUGE_VAL);
    scrollToCursor(letters);
    showLines(letters);
    return face_;
}

std::vector<std::string> TextField::shownLetters() const {
    auto letters = utf8Chars(text);
    if (options.secure) std::fill(letters.begin(), letters.end(), "•");
    return letters;
}

double TextField::measure(const std::string& line) const {
    return Text({.text = line, .font = options.font, .size = options.size}).width();
}

double TextField::lineHeight() const {
    return Text({.text = "X", .font = options.font, .size = options.size}).height();
}

// Breaks after the last blank that fits, inside a word only when it is longer than a line.
void TextField::breakLines(const std::vector<std::string>& letters, double room) {
    lines_ = {{0, 0}};
    std::string written;
    size_t afterBlank = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
        Line& line = lines_.back();
        written += letters[i];
        if (letters[i] == "\n" && options.lines) {
            lines_.push_back({i + 1, i + 1});
            written.clear(), afterBlank = 0;
            continue;
        }
        if (room < HUGE_VAL && letters[i] != " " && i > line.from && measure(written) > room) {
            size_t next = afterBlank > line.from ? afterBlank : i;
            line.to = next;
            lines_.push_back({next, i + 1});
            written = join(letters, next, i + 1);
            continue;
        }
        line.to = i + 1;
        if (letters[i] == " ") afterBlank = i + 1;
    }
}

// Where a line begins in the window, from its left edge, before it is scrolled.
double TextField::lineStart(const std::string& line) const {
    double spare = window_->width() - measure(line);
    return spare <= 0 || options.align == Align::left ? 0 : options.align == Align::center ? spare / 2 : spare;
}

// In front of that letter.
double TextField::cursorAt(const std::vector<std::string>& letters, const Line& line, size_t letter) const {
    std::string whole = join(letters, line.from, line.to);
    double written = measure(join(letters, line.from, letter));
    return lineStart(whole) + (runsLeft(letters, line.from, line.to) ? measure(whole) - written : written);
}

size_t TextField::cursorLine() const {
    size_t line = 0;
    while (line + 1 < lines_.size() && lines_[line + 1].from <= keyboard->cursor()) ++line;
    return line;
}

bool TextField::runsLeftAtCursor() {
    face();
    Line line = lines_[cursorLine()];
    return runsLeft(shownLetters(), line.from, line.to);
}

void TextField::scrollToCursor(const std::vector<std::string>& letters) {
    cursor_->visible = hasFocus() && keyboard->cursorIsLit();
    if (!hasFocus()) {
        scroll_ = {};
        return;
    }
    size_t number = cursorLine();
    Line line = lines_[number];
    double height = lineHeight(), top = double(number) * height;
    double x = cursorAt(letters, line, keyboard->cursor());
    if (options.lines) x = std::min(x, window_->width() - 1);  // behind a blank that no longer fits
    // No further than to the end of the text, which may have become shorter. What lies beside the cursor shows too, so
    // that taps near the edge lead through a long text.
    auto follow = [this](double scroll, double from, double to, double end, double room) {
        if (isPulled_) return std::clamp(scroll, 0.0, std::max(0.0, end - room));
        double beside = std::clamp((room - to + from) / 2, 0.0, room / 4);
        from = std::max(0.0, from - beside), to = std::min(end, to + beside);
        return std::clamp(std::min(scroll, std::max(0.0, end - room)), std::max(0.0, to - room), from);
    };
    if (options.lines)
        scroll_ = {0, follow(scroll_.y, top, top + height, double(lines_.size()) * height, height_)};
    else
        scroll_ = {follow(scroll_.x, x, x + 1, measure(join(letters, line.from, line.to)) + 1, window_->width()), 0};
    cursor_->resize(1, options.size * 1.15);
    cursor_->x = x - scroll_.x - window_->width() / 2;
    cursor_->y = top + height / 2 + textTop();
}

// Of the first line, from the window's middle.
double TextField::textTop() const { return (options.lines ? -height_ / 2 : -lineHeight() / 2) - scroll_.y; }

void TextField::showLines(const std::vector<std::string>& letters) {
    bool empty = letters.empty();
    texts_->clear();
    for (size_t i = 0; i < lines_.size(); ++i) {
        std::string line = empty ? options.placeholder : join(letters, lines_[i].from, lines_[i].to);
        Color color = empty ? options.color.withAlpha(options.color.a * 0.45) : options.color;
        Place where{.x = lineStart(line) - scroll_.x - window_->width() / 2,
            .y = textTop() + double(i) * lineHeight(),
            .anchorX = 0,
            .anchorY = 0};
        texts_->add<Text>(where, {.text = line, .font = options.font, .size = options.size, .fill = color});
    }
}

void TextField::putCursor(Point at) {
    face();
    auto letters = shownLetters();
    double x = at.x - window_->x + window_->width() / 2 + scroll_.x, y = at.y - window_->y - textTop();
    size_t number = size_t(std::clamp(y / lineHeight(), 0.0, double(lines_.size() - 1)));
    Line line = lines_[number];
    // Behind the blank at which it is broken the next line begins.
    bool isBroken = number + 1 < lines_.size() && lines_[number + 1].from == line.to && letters[line.to - 1] == " ";
    if (isBroken) --line.to;
    auto distance = [&](size_t letter) { return std::abs(cursorAt(letters, line, letter) - x); };
    size_t nearest = line.from;
    for (size_t letter = line.from; letter <= line.to; ++letter)
        if (distance(letter) < distance(nearest)) nearest = letter;
    keyboard->setCursor(nearest);
}
