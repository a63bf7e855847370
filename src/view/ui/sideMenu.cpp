#include "src/view/ui/sideMenu.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

namespace {
void openFaq() {
    googleAnalyticsManager->trackScreen("FAQ");
    googleAnalyticsManager->trackEvent("Userflow", "open FAQ", "", 0);
    uiManager->showHelp(dataManager->getConfigValueSave("faqContent::faqURL").text());
}

struct Row {
    std::string name, label, overlay;
    void (*action)() = nullptr;
};
const std::vector<Row> rows{{"messaging", "settings.label_chat", "src.view.chat.chat"},
    {"leaderboard", "sidemenu.leaderboard", "src.view.leaderboard.leaderboard"},
    {"playerprofile", "sidemenu.playerprofile", "src.view.profile.profile"}, {"faq", "sidemenu.faq", "", openFaq},
    {"settings", "sidemenu.settings", "src.view.settings.settings"},
    {"changeUser", "profile.label_switch_account", "src.view.switchuser.overlay"},
    {"help", "sidemenu.help", "", [] { gameManager->openHelpSupport(); }}};

class SideMenu : public Widget {
    Ref<Group> panel_;

    void close() {
        panel_->removeSelf();
        after(200ms, [this] { removeSelf(); });  // until then it catches what was meant for the panel
    }

    void addRow(const Row& row, double y) {
        constexpr double labelWidth = 88;
        auto line = panel_->add<Group>({.y = y});
        assetManager->getImageRectAdd(line, "bottombar/submenu_btn");
        assetManager->getImageRectAdd(line, "bottombar/ico_" + row.name, {.x = -49, .y = -0.5});
        line->add<Text>({.x = -32, .y = -0.5, .anchorX = 0},
            {.text = _S(row.label), .font = boldFont, .size = 10, .fit = labelWidth});
        line->onTap = clicking([this, row] {
            removeSelf();
            row.action ? row.action() : uiManager->showOverlay(row.overlay);
        });
    }

public:
    struct Options {};
    explicit SideMenu(const Options&) {
        constexpr double width = 135, height = 208, rowHeight = 29;
        auto screen = layoutManager->getActualSize();
        auto catcher = add<Shape>({.x = layoutManager->getCenterX(), .y = layoutManager->getCenterY(), .alpha = 0},
            {.width = screen.width, .height = screen.height});
        catcher->hitTestable = true;
        catcher->swallowTouches();
        catcher->onTap = [this] { close(); };

        panel_ = add<Group>(
            {.x = layoutManager->getRight() - width / 2 - 7, .y = layoutManager->getBottom() - height / 2 - 35});
        panel_
            ->add<Shape>({},
                {.width = width,
                    .height = height,
                    .radius = 5,
                    .fill = black.withAlpha(0.8),
                    .stroke = hex2rgb("d7a82a"),
                    .strokeWidth = 0.8})
            ->swallowTouches();
        double y = -rowHeight * (double(rows.size()) - 1) / 2;
        for (auto& row : rows) addRow(row, std::exchange(y, y + rowHeight));
    }
};
}  // namespace

Ref<Group> showSideMenu() { return stage->root()->add<SideMenu>(); }
