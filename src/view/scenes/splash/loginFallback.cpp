#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/scenes/splash/components/loginEmail.h"

namespace {
// A login has failed, and only the player can help: with e-mail and password, as a guest or by a social account.
class LoginFallback : public Overlay, public TakesBackKey {
    Ref<LoginEmail> panel_;
    Ref<Text> error_;
    Ref<Group> headings_;
    Ref<Image> mailIsSent_;

    void init(const Params& params) override {
        auto [width, height] = layoutManager->getActualSize();
        root()->add<Shape>({}, {.width = width, .height = height, .fill = black.withAlpha(0.1)});
        assetManager->getImageRectAdd(root(), "login/background_error");
        headings_ = root()->add<Group>();
        addHeading("login.error_title_top", 18, -105.5);
        addHeading("login.error_title_bottom", 15, -86.5);
        mailIsSent_ = assetManager->getImageRectAdd(root(), "login/ico_success", {.y = -95});
        addPanel(params.as<LoginFallbackVO>());
        error_ = addText("", -55, hex2rgb("E01C69"), 300);
        error_->shadow = 0.8;
        addText(_S("login.error_alternative"), 57, white, 400);
        addAlternative(-58, "login/ico_guest", "login.login_guest", [this] { loginProcess->playAsGuest(askAgain()); });
        addAlternative(
            62, "login/ico_fb", "login.login_facebook", [this] { loginProcess->connectFacebook(askAgain()); });
    }

    void onBackKey() override { panel_->stepBack(); }

    void addHeading(const char* text, double size, double y) {
        Text::Options look{.text = _S(text), .font = boldFont, .size = size, .fill = hex2rgb("E01C69")};
        auto heading = headings_->insert(createBorderText(look, black, 0.6));
        heading->y = y;
        heading->xScale = heading->yScale = std::min(1.0, 310 / heading->width());
    }

    Ref<Text> addText(const std::string& text, double y, Color color, double width) {
        return root()->add<Text>({.y = y},
            {.text = text, .font = boldFont, .size = 12, .fill = color, .width = width, .align = Align::center});
    }

    void addPanel(const LoginFallbackVO& known) {
        panel_ = root()->add<LoginEmail>({.y = -120},
            {.email = known.email,
                .userPw = known.userPw,
                .onLogin = [this](
                               auto& email, auto& password) { loginProcess->emailLogin(email, password, askAgain()); },
                .onError = [this](auto& text) { error_->text = text; },
                .onViewChange =
                    [this](LoginEmail::View view) {
                        error_->text = "";
                        mailIsSent_->visible = view == LoginEmail::VIEW_FORGET_SUCCESS;
                        headings_->visible = !mailIsSent_->visible;
                        panel_->y = mailIsSent_->visible ? -135 : -120;
                    },
                .onAction = [this] { error_->text = ""; }});
    }

    void addAlternative(double x, const char* icon, const char* label, Callback<> onTap) {
        Color rose = hex2rgb("e8cfe0");
        Ref<Group> face = std::make_shared<Group>();
        face->add<Shape>({},
            {.width = 100, .height = 35, .radius = 5, .fill = black.withAlpha(0.01), .stroke = rose, .strokeWidth = 1});
        assetManager->getImageRectAdd(face, icon, {.x = -35});
        face->add<Text>({.x = 13}, {.text = _S(label), .font = boldFont, .size = 10, .fill = rose, .width = 70});
        root()->add<TouchGroupButton>({.x = x, .y = 88}, {.display = face, .onTap = std::move(onTap)});
    }

    // Every login closes this panel. When it fails the player is asked again, with the e-mail as it was typed.
    LoginProcess::Failed askAgain() {
        return [panel = panel_, email = panel_->getEmailInput()](LoginState, const Value&) {
            if (panel) return;  // the social network has only asked
            bool isOwn = email.empty() || utf8Lower(email) == utf8Lower(dataManager->getUserEmail());
            isOwn ? uiManager->showFallbackLogin() : uiManager->showFallbackLogin(LoginFallbackVO{email, ""});
        };
    }
};
const ViewModule<LoginFallback> module{"src.view.scenes.splash.loginFallback"};
}  // namespace
