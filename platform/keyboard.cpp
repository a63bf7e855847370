#include <algorithm>

#include "platform/device.h"
#include "platform/textField.h"
#include "platform/unicode.h"

void Keyboard::focus(const Ref<TextField>& field) {
    if (field == field_ || (!field && !field_)) return;
    if (field_) tell(InputEvent::ended);
    bool wasOpen = bool(field_);
    field_ = field;
    if (!field_) return close();
    setCursor(std::string::npos);
    tell(InputEvent::began);
    if (!wasOpen) {
        open_.begin();
        open_.every(500ms, [] {});  // the screen is drawn again: the cursor blinks
    }
    showHeight(height);
}

void Keyboard::close() {
    field_ = {};
    open_.end();
    showHeight(0);
}

void Keyboard::showHeight(double pixels) {
    if (height <= 0) return;
    loop->post([pixels] { device->events("onKeyboardHeightChanged", {{"height", pixels}}); });
}

void Keyboard::tell(InputEvent::Phase phase) {
    loop->post([field = field_, event = InputEvent{phase, field_->text}] {
        if (field) field->options.onInput(event);
    });
}

size_t Keyboard::cursor() const {
    size_t length = utf8Length(field_->text);
    return written_.starts_with(field_->text) ? std::min(cursor_, length) : length;
}

void Keyboard::setCursor(size_t letter) {
    written_ = field_->text;
    cursor_ = std::min(letter, utf8Length(written_));
    moved_ = loop->now();
    field_->showCursor();
}

bool Keyboard::cursorIsLit() const { return (loop->now() - moved_) / 500ms % 2 == 0; }

// What the keys of this kind of keyboard can write.
static bool canType(const TextField::Options& field, const std::string& letter) {
    auto first = static_cast<unsigned char>(letter[0]);
    if (first < ' ' || first == 0x7f) return field.lines && letter == "\n";
    if (field.keyboard == "number") return letter.size() == 1 && std::isdigit(first);
    return field.keyboard != "email" || letter != " ";
}

void Keyboard::type(const std::string& text) {
    if (!field_) return;
    auto letters = utf8Chars(text);
    std::erase_if(letters, [&](auto& letter) { return !canType(field_->options, letter); });
    if (letters.empty()) return;
    size_t at = cursor();
    std::string before = utf8Sub(field_->text, 0, at);
    for (auto& letter : letters) before += letter;
    field_->text = before + utf8Sub(field_->text, at);
    setCursor(utf8Length(before));  // an accent joins the letter before it
    tell(InputEvent::editing);
}

void Keyboard::press(const std::string& key) {
    if (!field_) return;
    size_t at = cursor(), length = utf8Length(field_->text);
    auto erase = [&](size_t letter) {
        field_->text = utf8Sub(field_->text, 0, letter) + utf8Sub(field_->text, letter + 1);
        setCursor(letter);
        tell(InputEvent::editing);
    };
    if (key == "backspace" && at > 0) erase(at - 1);
    if (key == "delete" && at < length) erase(at);
    if (key == "left" || key == "right") {
        bool isForward = (key == "left") == field_->runsLeftAtCursor();
        setCursor(isForward ? at + 1 : std::max<size_t>(at, 1) - 1);
    }
    if (key == "home") setCursor(0);
    if (key == "end") setCursor(length);
    if (key == "return") pressReturn();
    if (key == "tab") changeField(1);
    if (key == "shift tab") changeField(-1);
}

void Keyboard::pressReturn() {
    bool done = field_->options.returnKey == "done";
    if (field_->options.lines && !done) {
        type("\n");
        return tell(InputEvent::enter);
    }
    tell(InputEvent::submitted);
    if (done) focus({});
}

static void collectFields(const Group& group, std::vector<Ref<TextField>>& found) {
    for (auto& child : group.children()) {
        if (auto* inner = dynamic_cast<Group*>(child.get())) collectFields(*inner, found);
        if (auto field = std::dynamic_pointer_cast<TextField>(child); field && field->isShown()) found.push_back(field);
    }
}

void Keyboard::changeField(int step) {
    std::vector<Ref<TextField>> fields;
    collectFields(*stage->root(), fields);
    auto now = std::find(fields.begin(), fields.end(), field_);
    if (now != fields.end())
        focus(fields[(size_t(now - fields.begin()) + fields.size() + size_t(step)) % fields.size()]);
}
