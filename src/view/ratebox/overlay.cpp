#include "platform/device.h"
#include "platform/native.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/genericMessage.h"

namespace {
void openRatingPage() {
    auto& info = device->info;
    if (info.isAndroid())
        device->openAddress("https://play.google.com/store/apps/details?id=" + dataManager->getBundleId());
    std::string id = dataManager->config["apple_store_id"].text();
    if (!info.isIos() || id.empty()) return;
    // These versions do not find the reviews.
    bool isSeven = false;
    for (size_t at = 0; at + 2 < info.platformVersion.size(); ++at)
        isSeven |= info.platformVersion[at] == '7' && info.platformVersion[at + 2] == '0';
    device->openAddress(isSeven ? "itms-apps://apps.apple.com/app/id" + id
                                : "https://apps.apple.com/WebObjects/MZStore.woa/wa/viewContentsUserReviews?id=" + id +
                                      "&pageNumber=0&sortOrdering=2&type=Purple+Software&mt=8");
}

// Asks how much the player likes the app. Who does is led to the store, who does not can say why.
class RateBox : public Overlay {
    Ref<Group> page_;
    Ref<TextField> field_;
    bool isAnswered_ = false;  // otherwise it asks again later

    void leave(bool isAnswered) {
        isAnswered_ = isAnswered;
        uiManager->hideOverlay();
    }

    void init(const Params&) override {
        makeRoomForKeyboard(*this);
        onEnd([this] {
            if (!offerManager) return;  // the app ends
            dataManager->updateNextAppStartCountForReview(isAnswered_);
            offerManager->magicWheelBonusCollected();
        });
        showSmilies();
    }

    void turnTo(const char* screen, const char* title, double size, MessageLayerVO frame) {
        googleAnalyticsManager->trackScreen(screen);
        page_->removeSelf();
        page_ = root()->add<Group>(layoutManager->getCenter());
        frame.type = "content";
        frame.autoClose = false;
        double y = page_->add<GenericMessage>({}, frame)->titleY();
        Fill fill{themeManager->getDesignById("default_gradient_title_color_top"),
            themeManager->getDesignById("default_gradient_title_color_below")};
        page_->add<Text>({.y = y}, {.text = _S(title, {{"appname", dataManager->getAppName()}}),
                                       .font = uiManager->getBoldFont(),
                                       .size = size,
                                       .fit = 260,
                                       .fill = fill,
                                       .shadow = 0.7});
    }

    void addDescription(const char* key, double y, double size) {
        page_->add<Text>({.y = y}, {.text = _S(key, {{"appname", dataManager->getAppName()}}),
                                       .font = uiManager->getRegularFont(),
                                       .size = size,
                                       .width = 400,
                                       .align = Align::center});
    }

    void showSmilies() {
        turnTo("Feedback Smilies", "feedback.smilieview_title", 17,
            {.onClose = [this] { leave(false); }, .contentHeight = 200});
        auto add = [&](const char* picture, double x, void (RateBox::*next)()) {
            page_->add<TouchGroupButton>(
                {.x = x, .y = 22}, {.picture = picture, .onTap = [=, this] { (this->*next)(); }});
        };
        add("feedback/smiley_01", -120, &RateBox::showFeedback);
        add("feedback/smiley_02", 0, &RateBox::showFeedback);
        add("feedback/smiley_03", 120, &RateBox::showRating);
    }

    void showFeedback() {
        turnTo("Feedback Userinput", "feedback.feedbackview_title", 20,
            {.button = _S("feedback.feedbackview_btn"),
                .onButton = [this] { sendFeedback(); },
                .onClose = [this] { leave(true); },
                .contentHeight = 200});
        addDescription("feedback.feedbackview_desc", -62, 12);
        auto ground = assetManager->getImageRectAdd(page_, "feedback/feedback_text", {.y = 6});
        field_ = page_->add<TextField>({.y = 6}, {.width = ground->width() - 16,
                                                     .height = ground->height() - 10,
                                                     .placeholder = _S("chat.c_enter_message"),
                                                     .size = 13,
                                                     .color = white,
                                                     .background = false,
                                                     .lines = true});
    }

    void sendFeedback() {
        if (!field_->text.empty()) connectionManager->sendFeedback(field_->text);
        leave(true);
    }

    void showRating() {
        turnTo("Feedback Rating", "feedback.rateview_title", 20,
            {.button = _S("feedback.rateview_btn"),
                .onButton =
                    [this] {
                        openRatingPage();
                        leave(true);
                    },
                .onClose = [this] { leave(false); },
                .contentHeight = 120});
        addDescription("feedback.rateview_desc", -10, 15);
    }
};
const ViewModule<RateBox> module{"src.view.ratebox.overlay"};
}  // namespace
