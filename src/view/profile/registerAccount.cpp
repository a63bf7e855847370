#include "platform/alert.h"
#include "platform/textField.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/profile/pieces.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Two ways never to lose the account of a guest: the social network, and an e-mail address with a password.
class RegisterAccount : public ProfileTab {
    Ref<TextField> userName_, email_, password_, again_;
    bool isUnderWay_ = false;

    void init() override {
        googleAnalyticsManager->trackScreen("Register Account");
        double strip = width - 24, y = (height - 254) / 2;
        root()->add<Shape>({.y = y}, {.width = strip, .height = 22, .radius = 4, .fill = black.withAlpha(0.4)});
        auto reason = addLine(y, "profile.phrase_reg", strip - 40);
        assetManager->getImageRectAdd(root(), "playerprofile/reg_info", {.x = -reason->width() / 2 - 12, .y = y});
        addStrip(y + 26, "profile.phrase_fb_connect", strip);
        bool isGuest = !dataManager->isUserEmailSet();
        addButton(isGuest ? y + 54 : height / 2, "playerprofile/reg_fb", 8, "profile.phrase_connect_with_facebook", [] {
            loginProcess->connectFacebook();
            uiManager->hideOverlay();
        });
        if (isGuest) addForm(y + 84, strip);
    }

    bool isNeeded() const override { return !(userName_->text + email_->text + password_->text).empty(); }

    Ref<Text> addLine(double y, const char* key, double atMost) {
        return root()->add<Text>(
            {.y = y}, {.text = _S(key), .font = boldFont, .size = 10, .fit = atMost, .shadow = 0.6});
    }

    void addStrip(double y, const char* key, double strip) {
        addPanel(root(), {.y = y}, {.colors = "profile_bg", .design = "archivment", .width = strip, .height = 20});
        addLine(y, key, strip - 10);
    }

    void addButton(double y, const char* picture, double labelX, const char* label, Callback<> onTap) {
        root()->add<TouchGroupButton>({.y = y},
            {.picture = picture,
                .label = {.text = _S(label), .font = boldFont, .size = 12, .fit = 160, .shadow = 0.6},
                .labelAt = {.x = labelX},
                .onTap = onTap});
    }

    // ---- e-mail

    void addForm(double y, double strip) {
        addStrip(y, "profile.phrase_register_email", strip);
        userName_ = addField(y + 28, "common/ico_user", {.placeholder = _S("login.placeholder_username")});
        email_ =
            addField(y + 60, "common/ico_mail", {.placeholder = _S("login.placeholder_email"), .keyboard = "email"});
        password_ =
            addField(y + 92, "common/ico_lock", {.placeholder = _S("login.placeholder_password"), .secure = true});
        again_ = addField(
            y + 124, "common/ico_lock", {.placeholder = _S("login.placeholder_password_confirm"), .secure = true});
        addButton(y + 162, "playerprofile/reg_btn", 0, "login.label_register", [this] { registerMe(); });
        makeRoomForKeyboard(*this);
        activateAndroidResizeHandler();
        onEnd(deactivateAndroidResizeHandler);
    }

    Ref<TextField> addField(double y, const char* icon, TextField::Options what) {
        auto ground = assetManager->getImageRectAdd(root(), "common/big_button_ico", {.y = y});
        assetManager->getImageRectAdd(root(), icon, {.x = 17 - ground->width() / 2, .y = y});
        what.width = 192, what.height = 22;
        what.background = false;
        what.returnKey = "done";
        what.onInput = [this](const InputEvent&) { after(300ms, androidMoveStageAboveKeyboard); };
        auto field = root()->add<TextField>({.x = 16, .y = y}, what);
        ground->onTap = [field] { field->focus(); };  // its icon is a part of it
        return field;
    }

    void registerMe() {
        std::string name = userName_->text, email = email_->text, password = password_->text;
        bool isTypedTwice = !password.empty() && password == again_->text;
        const char* missing =
            name.empty()    ? "login.alert_reg_username_mis"
            : email.empty() ? "login.alert_reg_email_mis"
            : isTypedTwice  ? nullptr
                            : "login.alert_reg_password_mis";
        if (missing) return alert(_S(missing), _S("login.alert_reg_complete_form"), {_S("div.label_ok")});
        showWaitBlocker();
        if (std::exchange(isUnderWay_, true)) return;  // on a bad line the answer outlasts the blocker
        loginProcess->registerQuickPlayWithEmail(email, name, password,  // told also to who has left the page
            [goOn = Callback<bool>(owned([this](bool isDone) {
                isUnderWay_ = false;
                uiManager->hideWaitBlocker();
                if (isDone) uiManager->hideOverlay();
            }))](LoginState state, const Value&) {
                if (state == LOGIN_OK)
                    alert(_S("profile.alert_register_complete"), _S("profile.alert_register_complete_text"),
                        {_S("profile.alert_register_complete_ok")});
                goOn(state == LOGIN_OK);
            });
    }
};
const ViewModule<RegisterAccount> module{"src.view.profile.registerAccount"};
}  // namespace
