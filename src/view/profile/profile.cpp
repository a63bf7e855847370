#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/popup.h"

namespace {
// The player's own place: who he is, his account, his friends and his gifts. {open} names the page that shows first.
class Profile : public Overlay, public TakesBackKey, public OutlastsAbsence {
    Ref<PopupFrame> frame_;
    std::shared_ptr<ProfileTab> page_;

    void init(const Params& params) override {
        appsflyerManager->trackClickOnProfile();
        googleAnalyticsManager->trackScreen("Profile");
        std::string first = params.as<Value>()["open"].text("player");
        frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
        addMenu(first);
        onEnd([this] { leavePage(); });
        showPage(first);
    }

    void addMenu(const std::string& first) {
        std::vector<PopupMenuEntryVO> entries;
        auto add = [&](const char* page, const char* icon, const char* label, int (*count)() = nullptr) {
            if (count)
                listen(connectionManager->updates,
                    [=, this, entry = int(entries.size())](const ChangeEventVO&) { frame_->setBadge(entry, count()); });
            entries.push_back({.icon = icon,
                .label = _S(label),
                .onSelect = [this, page] { showPage(page); },
                .active = first == page,
                .badge = count ? count() : 0});
        };
        auto& data = *dataManager;
        add("player", "playerprofile", "profile.label_menu_profile");
        if (!data.isUserEmailSet() || !data.userIsFacebookConnected()) {
            add("registerAccount", "account", "profile.label_menu_account");
            entries.back().active = false;  // who is sent there comes for that page alone
        }
        add("friendslist", "friends", "profile.label_menu_friends",
            [] { return dataManager->getFriendInvitationCount(); });
        if (data.isFeatureEnabled("gifting"))
            add("gifting", "gift", "profile.label_menu_gifting",
                [] { return dataManager->getGiftNotificationCount(); });
        frame_->addMenu(entries);
    }

    void showPage(const std::string& name) {
        leavePage();
        page_ = makeView<ProfileTab>("src.view.profile." + name);
        if (!page_) return;
        apteligentManager->logBreadcrump("Profile Show Page:" + name);
        constexpr double bar = 31;
        page_->width = frame_->getInnerWidth();
        page_->height = layoutManager->getBottom() - bar;
        auto place = page_->root();
        place->x = layoutManager->getCenterX() + frame_->getMenuWidth() / 2;
        place->y = bar;
        root()->insert(place);
        page_->init();
    }

    void onBackKey() override {
        if (!page_ || !page_->stepBack()) uiManager->hideOverlay();
    }

    bool isNeeded() const override { return page_ && page_->isNeeded(); }

    void leavePage() {
        if (auto page = std::exchange(page_, nullptr)) page->close(page);
    }
};
const ViewModule<Profile> module{"src.view.profile.profile"};
}  // namespace
