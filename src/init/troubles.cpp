// What keeps requests from going on, as the player sees it.
#include "platform/alert.h"
#include "platform/device.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/init/news.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"

namespace {
// One for the whole app, however many requests wait.
class ConnectionNotice {
    Ref<Object> shown_;
    bool hasCancel_ = false;

public:
    void show(bool hasCancel, Callback<bool> askAgain) {
        if (shown_ && hasCancel == hasCancel_) return;
        hide();
        hasCancel_ = hasCancel;
        std::vector buttons{_S("connection.bt_try_again")};
        if (hasCancel) buttons.insert(buttons.begin(), _S("connection.con_cancel"));
        shown_ = openAlert(_S("connection.service_not_available"), _S("connection.check_connection"), buttons,
            [askAgain, retry = int(buttons.size())](int button) { askAgain(button == retry); });
    }
    void hide() { closeAlert(std::exchange(shown_, {})); }
};

// As well; however it ends, it says so once.
class MaintenanceNotice {
    std::weak_ptr<Layer> shown_;

    struct Leaving : Widget {
        using Widget::Widget, Scope::onEnd;
    };

public:
    void show(Callback<bool> askAgain) {
        if (!shown_.expired()) return;
        auto answer = [askAgain, isGiven = std::make_shared<bool>(false)](bool again) {
            if (!std::exchange(*isGiven, true)) askAgain(again);
        };
        uiManager->hideWaitBlocker();  // under which the button would not work
        shown_ = uiManager->showLayer("src.view.ui.messageLayer",
            MessageLayerVO{.type = "message",
                .title = _S("connection.con_maintenance"),
                .desc = _S("connection.con_maintenance_desc"),
                .button = _S("connection.bt_try_again"),
                .onButton = [answer] { answer(true); }});
        if (auto open = shown_.lock()) open->root()->add<Leaving>()->onEnd([answer] { answer(false); });
    }
};

// A lost session comes back only by a login. The one under way brings it; what asked on the way there is given up
// without a word, since its screen is gone.
void askAboutRefusal(const RefusedRequestVO& refused, Callback<bool> askAgain) {
    bool isLost = refused.sessionIsLost, isVital = refused.isVital;
    if (isLost && (isVital ? loginProcess->renewSession() : loginProcess->isBusy())) return askAgain(false);
    std::vector buttons{_S("connection.bt_try_again")};
    if (!isVital) buttons.insert(buttons.begin(), _S("connection.con_cancel"));
    alert(_S("connection.server_error"), _S(refused.text), buttons, [=, retry = int(buttons.size())](int button) {
        askAgain(button == retry && !isLost);
        if (button == retry && isLost && (isVital || !loginProcess->isBusy())) loginProcess->autoLogin();
    });
}

// ---- a newer version of the app

void openStorePage() {
    if (device->info.isIos())
        device->openAddress("https://apps.apple.com/app/id" + dataManager->config["apple_store_id"].text());
    else if (device->info.isAndroid())
        device->openAddress("https://play.google.com/store/apps/details?id=" + dataManager->getBundleId());
}

void demandUpdate() {
    uiManager->showWaitBlocker();
    openAlert(_S("general.important_update_title"), _S("general.important_update_desc"),
        {_S("general.important_update_download_btn")}, [](int) {
            openStorePage();
            demandUpdate();
        });
}

void offerUpdate(bool isNeeded, Callback<> goOn) {
    if (isNeeded) return demandUpdate();
    openAlert(_S("general.optional_update_title"), _S("general.optional_update_desc"),
        {_S("general.optional_update_remind_me_later"), _S("general.update_download_btn")}, [goOn](int button) {
            if (button == 2) openStorePage();
            goOn();
        });
}

// ---- the session

void askForVerification() {
    alert(_S("login.alert_reg_verify_title"), _S("login.alert_reg_verify_desc"), {_S("div.label_ok")});
    uiManager->showSplash();
    uiManager->removeCurrentScene();
    uiManager->showFallbackLogin();
}

void closeScreens() {
    initAppCasinoStartup->stop();
    closeAlerts(false);
    uiManager->reset();
    mainBar->deleteLoginSuperTeaser();
    uiManager->showSplash();  // the reset has closed it
}
}  // namespace

void renewLostSession() { askAboutRefusal({"connection.server_error_init", true, true}, {}); }

void showTroubles() {
    auto notice = std::make_shared<ConnectionNotice>();
    auto maintenance = std::make_shared<MaintenanceNotice>();
    connectionManager->troubles = {.badConnection = [] { uiManager->showBadConnectionLayer(); },
        .noConnection = [notice](bool hasCancel, auto askAgain) { notice->show(hasCancel, askAgain); },
        .connected = [notice] { notice->hide(); },
        .maintenance = [maintenance](auto askAgain) { maintenance->show(askAgain); },
        .refused = askAboutRefusal,
        .oldApp = offerUpdate,
        .unverified = askForVerification};
    connectionManager->onLogout = closeScreens;
}
