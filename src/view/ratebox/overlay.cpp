#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ratebox/pages.h"
#include "src/view/ui/messageField.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Asks how much the player likes the app. Who does is led to the store, who does not can say why.
class RateBox : public RatePages, public OutlastsAbsence {
    Ref<TextField> field_;

    void init(const Params& params) override {
        // It may have waited behind another screen. Who plays by now is asked after another bonus.
        if (uiManager->isGameWebViewOnTop()) return uiManager->hideOverlay();
        RatePages::init(params);
        makeRoomForKeyboard(*this);
        showSmilies();
    }

    bool isNeeded() const override { return !field_->text.empty(); }

    void showSmilies() {
        turnTo("Feedback Smilies", say("feedback.smilieview_title"), 17, {.contentHeight = 200});
        auto add = [&](const char* picture, double x, Callback<> next) {
            page_->add<TouchGroupButton>({.x = x, .y = 22}, {.picture = picture, .onTap = next});
        };
        add("feedback/smiley_01", -120, [this] { showFeedback(); });
        add("feedback/smiley_02", 0, [this] { showFeedback(); });
        add("feedback/smiley_03", 120, [this] { showRating("Feedback Rating", {.contentHeight = 120}); });
    }

    void showFeedback() {
        turnTo("Feedback Userinput", say("feedback.feedbackview_title"), 20,
            {.button = _S("feedback.feedbackview_btn"),
                .onButton = [this] { sendFeedback(); },
                .onClose = [this] { leave(true); },
                .contentHeight = 200,
                .darkener = false});
        auto backdrop = page_->add<Darkener>();
        backdrop->toBack();
        backdrop->onTap = [] { keyboard->focus({}); };
        addDescription(say("feedback.feedbackview_desc"), -62, 12);
        field_ = addMessageField(page_, 6);
    }

    void sendFeedback() {
        if (!field_->text.empty())
            connectionManager->sendFeedback(field_->text, [](const Value& answer) {
                if (!answer) uiManager->tellRefusal();
            });
        leave(true);
    }
};
const ViewModule<RateBox> module{"src.view.ratebox.overlay"};
}  // namespace
