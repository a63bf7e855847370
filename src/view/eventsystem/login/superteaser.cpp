#include "src/view/eventsystem/superTeaser.h"

#include "platform/device.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/switchuser/loginButton.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr double handle = 30;  // the strip that shows while the drawer is closed

// Where a guest finds the ways to keep the account, or to play with another one.
class AccountDrawer : public SuperTeaser {
    double width_ = 0;  // known when its picture is there
    bool open_ = false, wanted_ = false;
    long moving_ = 0;

    void init(const SuperTeaserVO&) override {
        root()->visible = false;
        std::string edition = dataManager->getBundleName() == "quintrel" ? "-sorel" : "";
        root()->add<Group>()->add<RemoteSourceImage>({},
            {.art = "events2/login" + edition + "/super_bg_" + localizationManager->getLocaleShort(),
                .onLoaded = [this](RemoteSourceImage& picture) { pictureLoaded(picture.getImage()); }});
    }

    void pictureLoaded(const Ref<Image>& picture) {
        width_ = picture->width();
        addTouchAreas();
        assetManager->getImageRectAdd(
            root(), themeManager->getSmallLogoTheme(deviceConfig->getDeviceLocale()), {.x = 14, .y = -127});
        addEntries();
        root()->x = layoutManager->getWidth() / 2 + width_ / 2;
        root()->y = layoutManager->getActualSize().height / 2;
        root()->visible = true;
        wanted_ ? showTeaser() : slide(false);
    }

    void addTouchAreas() {
        auto area = [this](double x, double width, double height, Callback<> onTap) {
            Ref<Shape> plate =
                std::make_shared<Shape>(Shape::Options{.width = width, .height = height, .fill = black.withAlpha(0)});
            root()->add<TouchGroupButton>({.x = x}, {.display = plate, .onTap = std::move(onTap)});
        };
        area(25, width_ - 25, layoutManager->getActualSize().height, [this] { hide(); });
        area(25 - width_ / 2, handle, 110, [this] {
            if (!moving_) open_ ? hide() : showTeaser();
        });
    }

    void addEntries() {
        double y = -30;
        auto add = [&](const char* picture, const char* label, Callback<> action) {
            root()->add<LoginButton>({.x = 15, .y = std::exchange(y, y + 36)},
                {.picture = picture, .label = _S(label), .onTap = leaveFor(std::move(action))});
        };
        if (!dataManager->userIsFacebookConnected())
            add("login/btn_fb", "login.with_facebook", [] { loginProcess->connectFacebook(); });
        if (device->info.isSimulator()) add("login/btn_vk", "login.with_vk", {});
        if (!dataManager->isUserEmailSet())
            add("login/btn_mail", "login.with_email", [] {
                uiManager->showOverlay("src.view.profile.profile", Value{{"open", "registerAccount"}});
            });

        double top = y - 12;
        for (auto line : {"login.bullet1", "login.bullet2", "login.bullet3"}) top += addBullet(line, top);
        root()->add<LoginButton>({.x = 15, .y = top + 18},
            {.picture = "login/btn_switch",
                .label = _S("login.switch_user"),
                .onTap = leaveFor([] { uiManager->showOverlay("src.view.switchuser.overlay"); }),
                .small = true});
    }

    Callback<> leaveFor(Callback<> action) {
        return [this, action = std::move(action)] {
            action();
            hide();
        };
    }

    double addBullet(const char* key, double top) {
        auto line = root()->add<Text>({.x = 27, .y = top, .anchorY = 0},
            {.text = _S(key), .font = boldFont, .size = 8, .fill = hex2rgb("e7d39e"), .width = 140, .shadow = 0.6});
        auto dot = assetManager->getImageRectAdd(root(), "login/ico_bullet", {.x = 27 - 70 - 6});
        dot->y = top + dot->height() - 1;
        return line->height();
    }

    void showTeaser() override {
        wanted_ = true;
        if (open_ || !width_) return;
        wanted_ = false;
        soundManager->playSFX("alert");
        slide(true);
    }

    void hide() override {
        wanted_ = false;
        if (open_) slide(false);
    }

    bool isOpen() const override { return open_; }

    void slide(bool open) {
        open_ = open;
        cancel(moving_);
        root()->toFront();
        double x = layoutManager->getWidth() / 2 + (open ? 1 - width_ / 2 : width_ / 2 - handle);
        moving_ = to(root(), {.x = x}, {.time = 500ms, .easing = open ? outQuad : inQuad, .onComplete = [this, open] {
                                            moving_ = 0;
                                            if (!open) mainBar->checkLoginSuperTeaser();  // not needed any more
                                        }});
    }
};
const ViewModule<AccountDrawer> module{"src.view.eventsystem.login.superteaser"};
}  // namespace
