#include "src/view/ratebox/pages.h"

#include "platform/device.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"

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
}  // namespace

void RatePages::init(const Params&) {
    onEnd([this] {
        dataManager->updateNextAppStartCountForReview(isAnswered_);
        offerManager->magicWheelBonusCollected();
    });
}

std::string RatePages::say(const char* text) { return _S(text, {{"appname", dataManager->getAppName()}}); }

void RatePages::leave(bool isAnswered) {
    isAnswered_ = isAnswered;
    uiManager->hideOverlay();
}

void RatePages::turnTo(const std::string& screen, const std::string& title, double size, MessageLayerVO frame) {
    googleAnalyticsManager->trackScreen(screen);
    page_->removeSelf();
    page_ = root()->add<Group>(layoutManager->getCenter());
    frame.type = "content";
    frame.autoClose = false;
    if (!frame.onClose) frame.onClose = [this] { leave(false); };
    frame_ = page_->add<GenericMessage>({}, frame);
    Fill fill{themeManager->getDesignById("default_gradient_title_color_top"),
        themeManager->getDesignById("default_gradient_title_color_below")};
    page_->add<Text>({.y = frame_->titleY()},
        {.text = title, .font = boldFont, .size = size, .fit = 260, .fill = fill, .shadow = 0.7});
}

Ref<Text> RatePages::addDescription(const std::string& text, double y, double size, double width) {
    return page_->add<Text>(
        {.y = y}, {.text = text, .font = regularFont, .size = size, .width = width, .align = Align::center});
}

void RatePages::showRating(const std::string& screen, MessageLayerVO frame) {
    frame.button = _S("feedback.rateview_btn");
    frame.onButton = [this] {
        openRatingPage();
        leave(true);
    };
    turnTo(screen, say("feedback.rateview_title"), 20, frame);
    addDescription(say("feedback.rateview_desc"), -10, 15);
}
