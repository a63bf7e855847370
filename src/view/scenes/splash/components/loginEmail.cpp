#include "src/view/scenes/splash/components/loginEmail.h"

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/genericButton.h"

LoginEmail::LoginEmail(const Options& o)
    : onLogin_(o.onLogin), onError_(o.onError), onViewChange_(o.onViewChange), onAction_(o.onAction) {
    for (View view : {VIEW_LOGIN, VIEW_FORGET, VIEW_FORGET_SUCCESS}) {
        views_[view] = add<Group>({.y = view == VIEW_LOGIN ? 0. : 30.});
        fields_[view] = views_[view]->add<Group>();
    }
    buildLogin(o);
    buildForget();
    buildSuccess();
    for (auto& fields : fields_) fields->toFront();
    makeRoomForKeyboard(*this);
    show(VIEW_LOGIN);
}

// ---------------------------------------------------------------- what it looks like

void LoginEmail::buildLogin(const Options& o) {
    email_ = addField(VIEW_LOGIN, 73, "login/input_ico_mail",
        {.text = o.email, .placeholder = _S("login.placeholder_email"), .keyboard = "email"});
    password_ = addField(VIEW_LOGIN, 110, "login/input_ico_key",
        {.text = o.userPw, .placeholder = _S("login.placeholder_password"), .secure = true});
    addButtons(VIEW_LOGIN, 152, {"login.label_signin", [this] { signIn(); }},
        {"login.retrieve_password", [this] { askForMail(); }});
}

void LoginEmail::buildForget() {
    forgotten_ = addField(
        VIEW_FORGET, 70, "login/input_ico_mail", {.placeholder = _S("login.placeholder_email"), .keyboard = "email"});
    sendButton_ = addButtons(VIEW_FORGET, 118, {"login.label_sendmail", [this] { sendMail(); }},
        {"login.back_button", [this] { stepBack(); }});
}

void LoginEmail::buildSuccess() {
    views_[VIEW_FORGET_SUCCESS]->add<Text>({.y = 75},
        {.text = _S("login.resendpassword_success_line1"),
            .font = boldFont,
            .size = 12,
            .width = 250,
            .align = Align::center,
            .shadow = 0.8});
    addButtons(VIEW_FORGET_SUCCESS, 130, {"login.resend_button", [this] { show(VIEW_FORGET); }},
        {"login.back_button", [this] { stepBack(); }});
}

Ref<TextField> LoginEmail::addField(View view, double y, const char* icon, const TextField::Options& what) {
    constexpr double width = 245, middle = 10;
    auto row = views_[view]->add<Group>({.x = middle, .y = y});
    auto strip = assetManager->getImageRectAdd(row, "login/input_mid");
    strip->resize(width, strip->height());
    auto cap = assetManager->getImageRectAdd(row, what.secure ? "login/input_left" : "login/input_left_active");
    cap->x = 23 - (width + cap->width()) / 2;
    assetManager->getImageRectAdd(row, icon, {.x = cap->x});
    assetManager->getImageRectAdd(row, "login/input_right", {.x = width / 2 + 3});

    auto field = what;
    field.width = 205, field.height = 22;
    field.background = false;
    field.returnKey = "done";
    field.onInput = [this](const InputEvent& event) { typed(event); };
    auto added = fields_[view]->add<TextField>({.x = 20, .y = y}, field);
    row->onTap = [added] { added->focus(); };  // its icon is a part of it
    return added;
}

Ref<TouchGroupButton> LoginEmail::addButtons(View view, double y, const Choice& main, const Choice& other) {
    auto add = [&](double x, const Choice& choice, Color color, double size, bool twoLines) {
        return views_[view]->add<GenericButton>({.x = x, .y = y},
            {.label = capitals(_S(choice.label)),
                .width = 100,
                .height = 35,
                .onTap = choice.onTap,
                .color = color,
                .fontSize = size,
                .twoLines = twoLines});
    };
    add(-60, other, themeManager->getDesignById("login_back_button_color"), 11, true);
    return add(60, main, hex2rgb("ebb021"), 12, false);
}

void LoginEmail::typed(const InputEvent& event) {
    if (event.phase == InputEvent::submitted) deviceConfig->hideSystemStatusBarUI();
    after(300ms, androidMoveStageAboveKeyboard);
}

void LoginEmail::show(View view) {
    view_ = view;
    changedAt_ = loop->now();
    keyboard->focus({});
    for (int i = 0; i < 3; ++i) {
        motions->cancel(views_[i]);
        views_[i]->visible = fields_[i]->visible = i == view;
        views_[i]->alpha = 1;
    }
    onViewChange_(view);
}

void LoginEmail::fadeTo(View view) {
    if (view == view_ || loop->now() < changedAt_ + 400ms) return;  // a second tap
    auto old = views_[view_], next = views_[view];
    show(view);
    old->visible = true;
    fields_[view]->visible = false;
    next->alpha = 0;
    to(old, {.alpha = 0}, {.time = 200ms, .easing = inCirc, .onComplete = [old] { old->visible = false; }});
    to(next, {.alpha = 1},
        {.time = 200ms, .easing = inCirc, .onComplete = [fields = fields_[view]] { fields->visible = true; }});
}

// ---------------------------------------------------------------- what it does

void LoginEmail::signIn() {
    onAction_();
    std::string email = email_->text, password = password_->text;  // a login can close this panel
    if (email.empty()) return email_->focus();
    if (password.empty()) return password_->focus();
    onLogin_(email, password);
}

void LoginEmail::askForMail() {
    if (!email_->text.empty()) forgotten_->text = email_->text;
    fadeTo(VIEW_FORGET);
}

bool LoginEmail::stepBack() {
    if (view_ == VIEW_LOGIN) return false;
    fadeTo(VIEW_LOGIN);
    return true;
}

void LoginEmail::sendMail() {
    onAction_();
    if (forgotten_->text.empty()) return forgotten_->focus();
    sendButton_->setWaiting(true);
    connectionManager->sendPasswordEmail(forgotten_->text, owned([this](const Value&) { mailSent(); }),
        owned([this](const Value& answer) { mailFailed(answer); }));
}

// The player may have gone back meanwhile.
void LoginEmail::mailSent() {
    sendButton_->setWaiting(false);
    if (email_->text.empty()) email_->text = forgotten_->text;
    if (view_ == VIEW_FORGET) show(VIEW_FORGET_SUCCESS);
}

void LoginEmail::mailFailed(const Value& answer) {
    static constexpr struct {
        int code;
        const char* text;
    } faults[] = {{223, "login.alert_forgot_email_not_known"}, {222, "login.alert_forgot_email_not_valid"},
        {212, "login.alert_reg_invalid_name"}, {100, "login.alert_login_failed"}};
    sendButton_->setWaiting(false);
    if (view_ != VIEW_FORGET) return;
    for (auto& [code, text] : faults)
        if (answer["errors"][0]["code"] == code) return onError_(_S(text));
    onError_(_S("profile.alert_title_conn_error"));
}
