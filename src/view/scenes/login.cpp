#include <utility>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/textField.h"
#include "src/manager/appConfig.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/log.h"
#include "src/view/ui/touchButtons.h"

namespace {
enum Input { name, email, password, confirmation, inputs };

// All ways to log in on one screen. The app logs in by itself and comes here only when somebody calls showLogin.
class Login : public Scene {
    Ref<Group> logoGround_, logo_, form_;
    Ref<TextField> fields_[inputs];

    void create() override {
        Place middle = layoutManager->getCenter();
        logoGround_ = root()->add<Group>({.x = middle.x, .y = middle.y - 82});  // for a season
        logo_ = root()->add<Group>(middle);
        assetManager->getImageRectAdd(logo_, themeManager->getLogoTheme(deviceConfig->getDeviceLocale()));
        double bottom = layoutManager->getBottom();
        addButton(
            root(), {.x = middle.x, .y = bottom - 76}, "login/log_facebook", "login.label_login_facebook",
            [this] { logInWithFacebook(); }, 30);
        addButton(root(), {.x = middle.x - 70, .y = bottom - 30}, "login/log_email", "login.label_login_email",
            [this] { openLogin(); });
        addButton(root(), {.x = middle.x + 70, .y = bottom - 30}, "login/log_directplay", "login.label_login_direct",
            [this] { playAsGuest(); });
        auto help = root()->add<TouchGroupButton>(
            {}, {.picture = "splashscreen/help_btn2", .onTap = [] { gameManager->openHelpSupport(); }});
        help->x = layoutManager->getRight() - help->width() / 2 - 3;
        help->y = bottom - help->height() / 2 - 3;
        addBuildRows();
    }

    void show(const Params&) override {
        showSeason();
        listen(seasonEventManager->changeListener, "background_theme_change_login", [this] { showSeason(); });
        makeRoomForKeyboard(*this);
        activateAndroidResizeHandler();
        onEnd([this] {
            deactivateAndroidResizeHandler();
            closeForm();
        });
    }

    void showSeason() {
        auto replace = [](const Ref<Group>& place, const Ref<Image>& picture) {
            if (!picture) return;
            place->clear();
            place->insert(picture);
        };
        replace(logoGround_, seasonEventManager->getLogoBg());
        replace(logo_, seasonEventManager->getLogo());
    }

    static void addButton(const Ref<Group>& group, const Place& where, const char* picture, const char* label,
        Callback<> onTap, double iconWidth = 0) {
        Ref<Group> face = std::make_shared<Group>();
        auto plate = assetManager->getImageRectAdd(face, picture);
        face->add<Text>({.x = iconWidth / 2},
            {.text = _S(label),
                .font = boldFont,
                .size = 12,
                .fit = plate->width() - 26 - iconWidth,
                .fill = themeManager->getDesignById("login_button_text_color")});
        plopIn(group->add<TouchGroupButton>(where, {.display = face, .onTap = std::move(onTap)}));
    }

    // For developers: which service the app talks to. A tap chooses another one.
    void addBuildRows() {
        if (appConfig->forceHideServerConfig || (appConfig->isReleaseBuild && !device->info.isSimulator())) return;
        auto list = root()->add<Group>({.x = layoutManager->getLeft(), .y = layoutManager->getTop()});
        int build = 0;
        for (auto& row : AppConfig::buildRows()) {
            ++build;
            std::string address = row.serviceUrl.substr(row.serviceUrl.find("//") + 2);
            auto line = list->add<Group>({.y = 12.0 * build - 6});
            line->add<Shape>({.anchorX = 0}, {.width = 230, .height = 12, .fill = black});
            line->add<Text>({.x = 4, .anchorX = 0},
                {.text = address + "   paymentSB:" + (row.paymentSandbox ? "1" : "0"),
                    .size = 7,
                    .fill = build == appConfig->build ? hex2rgb("90ee90") : white});
            line->onTap = [this, list, build] {
                appConfig->initAppSettings(build);
                list->removeSelf();
                addBuildRows();
            };
        }
    }

    // ---------------------------------------------------------------- forms, one at a time

    struct Button {
        const char* label;
        Callback<> onTap;
    };
    void openForm(const char* title, const std::vector<Input>& rows, const std::vector<Button>& buttons) {
        closeForm();
        logo_->visible = logoGround_->visible = false;
        constexpr double width = 300, rowHeight = 36;
        double height = 56 + rowHeight * double(rows.size() + buttons.size());
        auto color = [](const char* part) { return themeManager->getDesignById("login_bg_" + std::string(part)); };
        form_ =
            root()->add<Group>({.x = layoutManager->getCenterX(), .y = layoutManager->getBottom() - height / 2 - 8});
        form_->swallowTouches();
        form_->add<Shape>({},
            {.width = width,
                .height = height,
                .radius = 10,
                .fill = {color("register_email_gradien_color_top"), color("register_email_gradien_color_bottom")},
                .stroke = color("shadow_register_email_gradien_color_top"),
                .strokeWidth = 2});
        double y = -height / 2 + 20;
        form_->add<Text>({.y = y},
            {.text = _S(title),
                .font = boldFont,
                .size = 12,
                .fill = themeManager->getDesignById("login_email_title_text"),
                .width = width - 20,
                .align = Align::center});
        for (auto row : rows) addField(row, y += rowHeight);
        const char* look = "login/register_btn";  // the first one leads
        for (auto& [label, onTap] : buttons)
            addButton(form_, {.y = y += rowHeight}, std::exchange(look, "login/log_email"), label, onTap);
        form_->add<TouchGroupButton>({.x = width / 2 - 4, .y = 4 - height / 2},
            {.picture = "popup/btn_close", .onTap = [this] { closeForm(); }});
    }

    void addField(Input input, double y) {
        struct Look {
            const char *icon, *placeholder;
            bool secure;
        };
        static constexpr Look looks[] = {{"common/ico_user", "login.placeholder_username", false},
            {"common/ico_mail", "login.placeholder_email", false},
            {"common/ico_lock", "login.placeholder_password", true},
            {"common/ico_lock", "login.placeholder_password_confirm", true}};
        auto& [icon, placeholder, secure] = looks[input];
        assetManager->getImageRectAdd(form_, "common/big_button_ico", {.y = y});
        assetManager->getImageRectAdd(form_, icon, {.x = -104, .y = y});
        fields_[input] = form_->add<TextField>({.x = 16, .y = y},
            {.width = 200,
                .height = 22,
                .placeholder = _S(placeholder),
                .background = false,
                .secure = secure,
                .keyboard = input == email ? "email" : "default",
                .returnKey = "done",
                .onInput = [this](const InputEvent&) { after(300ms, androidMoveStageAboveKeyboard); }});
    }

    std::string typed(Input input) const { return fields_[input] ? fields_[input]->text : ""; }
    void closeForm() {
        form_->removeSelf();
        logo_->visible = logoGround_->visible = true;
    }

    void openLogin() {
        openForm("login.label_please_login_email_pass", {email, password},
            {{"login.label_login", [this] { logIn(); }}, {"login.label_new_account", [this] { openRegistration(); }},
                {"login.forgot_password_link", [this] { openForgottenPassword(); }}});
    }
    void openRegistration() {
        openForm("login.label_fill_out_form", {name, email, password, confirmation},
            {{"login.label_register", [this] { signUp(); }}});
    }
    void openForgottenPassword() {
        openForm(
            "login.label_please_forgotPassword_email", {email}, {{"login.label_confirm", [this] { sendPassword(); }}});
    }

    // ---------------------------------------------------------------- what they do

    static void trackStart(const char* kind) {
        googleAnalyticsManager->trackEvent("Userflow", "start registration", kind, 0);
    }

    LoginProcess::Failed whenFailed() {
        return owned([](LoginState, const Value& answer) {
            constexpr int isSaidByService = 100;
            Value error = answer["errors"][0];
            std::string code = " [" + error["code"].text() + "]";
            std::string why = error["code"] == isSaidByService
                                  ? error["message"].text()
                                  : _S("login.alert_login_try_again_later_error") + (error ? code : "");
            __i(why);
            alert(_S("login.alert_login_failed"), why, {_S("div.label_ok")});
        });
    }

    void logInWithFacebook() {
        appsflyerManager->trackClickOnFacebookRegistration();
        trackStart("facebook");
        loginProcess->connectFacebook(whenFailed());
    }

    void playAsGuest() {
        appsflyerManager->trackClickOnQuickPlay();
        trackStart("quickplay");
        showWaitBlocker();
        loginProcess->playAsGuest(whenFailed());
    }

    void logIn() {
        showWaitBlocker();
        loginProcess->emailLogin(
            typed(email), typed(password), [tell = whenFailed()](LoginState state, const Value& answer) {
                appsflyerManager->trackLoginError();
                tell(state, answer);
            });
    }

    void signUp() {
        appsflyerManager->trackClickOnEmailRegistration();
        trackStart("email");
        bool isSame = !typed(password).empty() && typed(password) == typed(confirmation);
        const char* missing =
            !isSame                ? "login.alert_reg_password_mis"
            : typed(email).empty() ? "login.alert_reg_email_mis"
            : typed(name).empty()  ? "login.alert_reg_username_mis"
                                   : nullptr;
        if (missing) return alert(_S("login.alert_reg_complete_form"), _S(missing), {_S("div.label_close")});
        loginProcess->registerQuickPlayWithEmail(
            typed(email), typed(name), typed(password), awaited([this](LoginState state, const Value&) {
                if (state == LOGIN_ERROR) return;  // the player knows why
                closeForm();
                loginProcess->autoLogin();
            }));
    }

    void sendPassword() {
        if (typed(email).empty()) return fields_[email]->focus();
        auto tell = [](const char* text) { alert(_S("login.alert_forgot_form"), _S(text), {_S("div.label_ok")}); };
        connectionManager->sendPasswordEmail(typed(email), awaited([=, this](const Value&) {
            openLogin();
            tell("login.alert_forgot_email_send");
        }),
            awaited([=](const Value& answer) {
                auto code = answer["errors"][0]["code"];
                if (code == 223) tell("login.alert_forgot_email_not_known");
                if (code == 222) tell("login.alert_forgot_email_not_valid");
            }));
    }
};
const ViewModule<Login> module{sceneNames::login};
}  // namespace
