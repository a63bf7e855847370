#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/intercomManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/popup.h"

namespace {
constexpr const char* name = "src.view.settings.settings";

// The texts of the new language may come when the player has long gone elsewhere.
void takeNewTexts() {
    localizationManager->dispatchLanguageChangeEvent();
    if (auto* lobby = uiManager->scene<HoldsGamesList>()) lobby->takeNewTexts();
    if (uiManager->getCurrentOverlayName() != name) {  // teasers and bars were drawn anew before, in the old words
        eventManager->reInitEventData();
        return connectionManager->_dispatchChangeEvent();
    }
    uiManager->hideOverlay();
    uiManager->showOverlay(name);
}

// Language, sound and help.
class Settings : public Overlay {
    Ref<PopupFrame> frame_;
    std::map<std::string, Ref<TouchToggleButton>> languages_;
    std::string language_, languageAtOpening_;

    void init(const Params&) override {
        googleAnalyticsManager->trackScreen("Settings");
        frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
        addLanguages();
        addSoundAndSupport();
        showVersion();
        language_ = languageAtOpening_ = localizationManager->getLocaleShort();
        languages_[language_]->on();
        onEnd([this] {
            if (language_ == languageAtOpening_) return;
            connectionManager->reconnectChat();
            eventManager->reInitEventData();
        });
    }

    // A panel with a bar for captions along its top.
    void addPanel(const std::string& bar, double y) {
        frame_->add<Shape>({.y = y + 37},
            {.width = 474,
                .height = 98,
                .radius = 10,
                .fill = black.withAlpha(0.3),
                .stroke = hex2rgb("d7a82a"),
                .strokeWidth = 0.8});
        frame_->insert(assetManager->getImageRect(bar))->y = y;
    }

    void addCaption(const std::string& key, double x, double y) {
        frame_->add<Text>({.x = x, .y = y}, {.text = _S(key), .font = boldFont, .size = 8});
    }

    void addLanguages() {
        double y = 60 - frame_->getInnerHeight() / 2;
        addPanel("settings/bar_1_landscape", y);
        addCaption("settings.label_language", 0, y);

        constexpr double row = 420, usual = 60;
        auto codes = dataManager->config["languages"].items();
        std::erase_if(codes,  // the list may be newer than the app, and so may its texts
            [](auto& code) { return !assetManager->isImageValid("settings/" + code.text()); });
        double distance = std::min(usual, row / std::max(1.0, double(codes.size()) - 1));
        double x = -distance * (double(codes.size()) - 1) / 2;
        for (auto& entry : codes) {
            std::string code = entry.text(), label = _S("settings.label_" + code);
            languages_[code] = addToggle(std::exchange(x, x + distance), y + 39.5,
                {.displayOn = _createToogle("settings/" + code + "_selected", label),
                    .displayOff = _createToogle("settings/" + code, label),
                    .onChange = [=, this](bool) { _onLanguageToggle(code); },
                    .autoToggleOff = true});
        }
    }

    void addSoundAndSupport() {
        constexpr double y = 20;
        addPanel("settings/bar_2_landscape", y);
        addCaption("settings.label_sound", -195, y);
        addCaption("settings.label_support", 200, y);

        auto sound = addToggle(-200, 63,
            {.displayOn = _createToogle("settings/sound_on", _S("settings.label_on")),
                .displayOff = _createToogle("settings/sound_off", _S("settings.label_off")),
                .onChange = [](bool on) {
                    soundManager->setEnabled(on);
                    click();  // the tap's own came before
                }});
        if (soundManager->isEnabled()) sound->on();
        assetManager->getImageRectAdd(frame_, themeManager->getSmallLogoTheme(localizationManager->getLocaleShort()),
            {.y = 62, .xScale = 1.3, .yScale = 1.3});
        frame_->add<TouchGroupButton>(
            {.x = 198, .y = 63}, {.picture = "settings/support", .onTap = [] { gameManager->openHelpSupport(); }});
    }

    Ref<TouchToggleButton> addToggle(double x, double y, const TouchToggleButton::Options& how) {
        return frame_->add<TouchToggleButton>({.x = x, .y = y}, how);
    }

    Ref<Group> _createToogle(const std::string& picture, const std::string& label) const {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, picture);
        face->insert(createBorderText({.text = label,
                                          .font = boldFont,
                                          .size = 10,
                                          .fill = themeManager->getDesignById("settings_option_text_color")},
                         themeManager->getDesignById("settings_option_text_border_color")))
            ->y = 30;
        return face;
    }

    void showVersion() {
        frame_->add<Text>({.x = layoutManager->getWidth() / 2 - 5,
                              .y = layoutManager->getActualSize().height / 2 - 3,
                              .anchorX = 1,
                              .anchorY = 1},
            {.text = "Version: " + dataManager->getVersion(),
                .font = regularFont,
                .size = 8,
                .fill = themeManager->getDesignById("settings_option_text_color")});
    }

    void _onLanguageToggle(const std::string& code) {
        languages_[language_]->off();
        languages_[code]->on();
        language_ = code;
        dataManager->setLocale(code);
        connectionManager->setLocale(localizationManager->getLocaleLong());
        intercomManager->registerUser();
        localizationManager->reload(takeNewTexts);
    }
};
const ViewModule<Settings> module{name};
}  // namespace
