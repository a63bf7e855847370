#pragma once
#include "platform/textField.h"
#include "platform/value.h"
#include "src/view/ui/touchButtons.h"

// Asks for e-mail and password, and sends a new password to who has forgotten it. Its host logs in, and shows what went
// wrong.
class LoginEmail : public Widget {
public:
    enum View { VIEW_LOGIN, VIEW_FORGET, VIEW_FORGET_SUCCESS };
    struct Options {
        std::string email = {}, userPw = {};
        Callback<const std::string& /*email*/, const std::string& /*password*/> onLogin = {};
        Callback<const std::string& /*text*/> onError = {};
        Callback<View> onViewChange = {};
        Callback<> onAction = {};  // the player tries again
    };
    LoginEmail() = default;
    explicit LoginEmail(const Options& o);
    View getCurrentViewState() const { return view_; }
    const std::string& getEmailInput() const { return email_->text; }
    void clearPassword() { password_->text = ""; }
    bool stepBack();  // to the login; false: it shows

private:
    struct Choice {
        const char* label;
        Callback<> onTap;
    };
    void buildLogin(const Options& o);
    void buildForget();
    void buildSuccess();
    Ref<TextField> addField(View view, double y, const char* icon, const TextField::Options& what);
    Ref<TouchGroupButton> addButtons(View view, double y, const Choice& main, const Choice& other);
    void typed(const InputEvent& event);

    void show(View view);
    void fadeTo(View view);
    void signIn();
    void askForMail();
    void sendMail();
    void mailSent();
    void mailFailed(const Value& answer);

    Callback<const std::string&, const std::string&> onLogin_;
    Callback<const std::string&> onError_;
    Callback<View> onViewChange_;
    Callback<> onAction_;
    View view_ = VIEW_LOGIN;
    Millis changedAt_{0};
    Ref<Group> views_[3], fields_[3];  // fields show at once, when everything else has faded in
    Ref<TextField> email_, password_, forgotten_;
    Ref<TouchGroupButton> sendButton_;
};
