#include "src/view/webview/loadingScreen.h"

#include "platform/random.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/spinner.h"

LoadingScreen::LoadingScreen(const Options& o) {
    if (o.isPlain) {
        add<Spinner>();
        return;
    }
    auto picture = add<GamePicture>({}, {.game = o.game, .width = 91, .height = 91});
    pulse(picture, {.xScale = 1.1, .yScale = 1.1}, {.xScale = 1, .yScale = 1}, {.up = 1500ms, .easing = linear});
    status_ = add<Text>({.y = 60}, {.text = _S("webview.connecting_to_gameserver"), .size = 12, .shadow = 0.8});
    addTeaser();
}

void LoadingScreen::showConnected() { status_->text = _S("webview.connected"); }

void LoadingScreen::addTeaser() {
    Value teasers = dataManager->config["game_loading_teaser"];
    if (!teasers || randomly->whole(1, 100) < teasers["percentage"].number(0)) return;
    addedDelay_ = Millis(teasers["added_delay"].whole());
    auto texts = teasers["teaser"].items();
    std::erase_if(texts,  // the list may be newer than the texts
        [](auto& text) { return !localizationManager->hasText("loadingteaser." + text.text()); });
    if (texts.empty()) return;
    auto& chosen = texts[size_t(randomly->whole(0, int(texts.size()) - 1))];
    add<Text>({.y = 90, .anchorY = 0},
        {.text = _S("loadingteaser." + chosen.text()),
            .size = 10,
            .width = layoutManager->getWidth() - 50,
            .align = Align::center,
            .shadow = 0.8});
}
