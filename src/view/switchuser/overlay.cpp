#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/darkener.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/offerManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/scenes/splash/components/loginEmail.h"
#include "src/view/switchuser/loginButton.h"

namespace {
// For who wants to play as somebody else. A login that succeeds closes this and loads the casino anew.
class SwitchUser : public Overlay, public TakesBackKey, public OutlastsAbsence {
    Ref<Group> layer_;
    Ref<LoginEmail> panel_;
    Ref<Object> headings_[3];  // one for each view of the panel; an error takes their place
    Ref<Text> error_;

    void init(const Params&) override {
        layer_ = root()->add<Group>(layoutManager->getCenter());
        to(layer_->add<Darkener>({.alpha = 0}), {.alpha = 1}, {.time = 400ms});
        assetManager->getImageRectAdd(layer_, "login/background_signup");
        assetManager->getImageRectAdd(layer_, themeManager->getLogoTheme(deviceConfig->getDeviceLocale()),
            {.y = -110, .xScale = 0.6, .yScale = 0.6});
        headings_[LoginEmail::VIEW_LOGIN] = addHeading("login.welcome_title", 11, -65);
        headings_[LoginEmail::VIEW_FORGET] = addHeading("login.retrieve_password", 12, -55);
        headings_[LoginEmail::VIEW_FORGET_SUCCESS] =
            assetManager->getImageRectAdd(layer_, "login/ico_success", {.y = -50});
        error_ = layer_->add<Text>({},
            {.font = boldFont,
                .size = 12,
                .fill = hex2rgb("E01C69"),
                .width = 300,
                .align = Align::center,
                .shadow = 0.8});
        addPanel();
        layer_->add<LoginButton>({.y = 85},
            {.picture = "login/btn_fb", .label = _S("login.label_login_facebook"), .onTap = [this] {
                 loginProcess->connectFacebook(tellFailure());
             }});
        layer_->add<TouchGroupButton>(
            {.x = 158, .y = -110}, {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
        webLayer->blockLayer();
        onEnd([] {
            if (!loginProcess->isBusy()) webLayer->unBlockLayer();
        });
        offerManager->offerBlockSeconds(120);
    }

    void onBackKey() override {
        if (!uiManager->isWaiting() && !panel_->stepBack()) uiManager->hideOverlay();
    }

    // A forgotten password is renewed in another app.
    bool isNeeded() const override { return !panel_->getEmailInput().empty(); }

    Ref<Object> addHeading(const char* text, double size, double y) {
        Text::Options look{
            .text = capitals(_S(text)), .font = boldFont, .size = size, .fill = {white, hex2rgb("fadeae")}};
        auto heading = layer_->insert(createGlowText(look, black, 0.3, 10));
        heading->y = y;
        return heading;
    }

    void addPanel() {
        panel_ = layer_->add<LoginEmail>({.y = -110},
            {.onLogin =
                    [this](auto& email, auto& password) {
                        showWaitBlocker();
                        loginProcess->emailLogin(email, password,
                            [panel = panel_, tell = tellFailure()](LoginState state, const Value& answer) {
                                panel->clearPassword();
                                tell(state, answer);
                            });
                    },
                .onError = [this](auto& text) { showError(text); },
                .onViewChange = [this](LoginEmail::View view) { showHeading(view); },
                .onAction = [this] { showHeading(panel_->getCurrentViewState()); }});
    }

    void showHeading(LoginEmail::View view) {
        for (int i = 0; i < 3; ++i) headings_[i]->visible = i == view;
        error_->text = "";
    }

    void showError(const std::string& text) {
        for (auto& heading : headings_) heading->visible = false;
        error_->text = text;
        error_->y = panel_->getCurrentViewState() == LoginEmail::VIEW_LOGIN ? -65 : -55;
    }

    LoginProcess::Failed tellFailure() {
        showHeading(panel_->getCurrentViewState());
        return owned([this](LoginState, const Value&) { showError(_S("login.alert_login_failed")); });
    }
};
const ViewModule<SwitchUser> module{"src.view.switchuser.overlay"};
}  // namespace
