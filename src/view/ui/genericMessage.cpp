#include "src/view/ui/genericMessage.h"

#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/remoteSourceImage.h"

// The middle reaches under the head and under the bottom.
struct GenericMessage::Frame {
    std::string head, bottom;
    double height, underHead, underBottom;
};

GenericMessage::GenericMessage(const MessageLayerVO& message) : vo_(message) {
    if (vo_.darkener) add<Darkener>();
    box_ = add<Group>();
    if (vo_.type == "message") buildMessage();
    if (vo_.type == "coinpurchase" || vo_.type == "coinbonus") buildCoins();
    if (vo_.type == "spins1500") buildPicture();
    double content = vo_.contentHeight;
    if (vo_.type == "content")
        buildFrame({"layerhead_default", vo_.onButton ? "layerbottom" : "layerbottom_blank", 1.2 * content,
            0.2 * content, 0.1 * content});
    if (vo_.type == "shop")
        buildFrame({"layerhead_tabs", "layerbottom_blank", 1.2 * content, 0.2 * content, 0.1 * content});
    if (content && vo_.onButton) addButton(vo_.button);
    if (vo_.onClose || vo_.type == "spins1500") addCloseButton();  // a picture may never come
}

void GenericMessage::buildFrame(const Frame& frame) {
    auto piece = [&](const std::string& name) {
        auto image = assetManager->getImageRectAdd(box_, "defaultlayer/" + name);
        image->anchorY = 0;
        return image;
    };
    auto middle = piece("layercenter"), head = piece(frame.head), bottom = piece(frame.bottom);
    headHeight_ = head->height();
    middle->y = headHeight_ - frame.underHead;
    bottomTop_ = bottom->y = middle->y + frame.height - frame.underBottom;
    middle->resize(middle->width(),
        bottomTop_ + 5 - middle->y);  // further down it would stick out at the round corners
    box_->y = top_ = -(bottomTop_ + bottom->height()) / 2;
}

void GenericMessage::buildMessage() {
    bool usual = vo_.titleType.empty();
    double height = (vo_.height ? vo_.height : usual ? 200 : 180) + 10;
    buildFrame(
        {"layerhead_" + (usual ? "default" : vo_.titleType), "layerbottom", height, 0.17 * height, 0.1 * height});
    bool premium = vo_.titleType == "premium";
    double y = usual ? 35 : premium ? 70 : 60;  // the lock hangs over the sign
    if (vo_.title) addTitle(*vo_.title, usual ? 30 : 20, y + vo_.titleYOffset, premium ? 185 : 260);
    addDescription(vo_.desc, headHeight_ + 70 + vo_.descYOffset);
    addButton(vo_.button.empty() ? _S("button.ok") : vo_.button);
}

void GenericMessage::buildCoins() {
    bool bought = vo_.type == "coinpurchase";
    buildFrame({"layerhead_chips", "layerbottom", 175, 20, 20});
    constexpr double titleY = 52, titleWidth = 205;
    if (bought)
        addTitle(_S("shop.successtitle"), 25, titleY, titleWidth);
    else
        addTitle(vo_.title.value_or(_S("messages.coinbonus_title")), 32, titleY, titleWidth);
    addDescription(bought             ? _S("shop.successamounttext_no_amount")
                   : vo_.desc.empty() ? _S("messages.your_coinbonus")
                                      : vo_.desc,
        headHeight_ + 20);
    auto amount = box_->add<Text>({.y = headHeight_ + 85},
        {.text = formatNumber(vo_.animate ? 0 : vo_.amount),
            .font = boldFont,
            .size = 56,
            .fill = walletGold,
            .shadow = 0.8});
    if (vo_.animate) showScore(amount, vo_.amount, 1s);
    addButton(bought ? _S("button.collect") : vo_.button.empty() ? _S("button.ok") : vo_.button);
}

// A picture that tells everything by itself; a tap on it is enough.
void GenericMessage::buildPicture() {
    auto place = box_->add<Group>();
    auto show = [=, this](RemoteSourceImage&) {
        from(place, {.alpha = 0}, {.time = 300ms});
        from(place, {.y = 0.3 * layoutManager->getHeight()}, {.time = 400ms});
    };
    auto picture = place->add<RemoteSourceImage>({},
        {.art = "popup/spins1500/popup_" + localizationManager->getLocaleShort(),
            .width = 463,
            .height = 319,
            .spinner = true,
            .onLoaded = show});
    top_ = -picture->height() / 2;
    picture->onTap = [this] { removeSelf(); };
}

void GenericMessage::addTitle(const std::string& text, double size, double y, double width) {
    auto shadow = assetManager->getImageRectAdd(box_, "defaultlayer/layerhead_shadow", {.y = y});
    auto title = box_->add<Text>(
        {.y = y}, {.text = text, .font = boldFont, .size = size, .fit = width, .fill = walletGold, .shadow = 0.7});
    shadow->resize(title->width(), shadow->height());
}

void GenericMessage::addDescription(const std::string& text, double y) {
    box_->add<Text>({.y = y},
        {.text = text,
            .font = regularFont,
            .size = 19,
            .fill = themeManager->getDesignById("generic_message_desc_text_color"),
            .width = 0.9 * box_->width(),
            .align = Align::center});
}

void GenericMessage::addButton(const std::string& label) {
    bool gives = vo_.type == "coinpurchase" || vo_.type == "coinbonus";
    box_->add<GenericButton>({.y = bottomTop_ + 32},
        {.label = label,
            .width = 230,
            .onTap = [this] { answer(); },
            .color = gives ? themeManager->getDefaultBuyButtonColor() : themeManager->getDefaultButtonColor()});
}

void GenericMessage::answer() {
    vo_.onButton();
    if (vo_.autoClose) removeSelf();
}

void GenericMessage::goBack() { closeButton_ ? closeButton_->callback() : answer(); }

void GenericMessage::addCloseButton() {
    auto tapped = [this] {
        removeSelf();
        vo_.onClose();
    };
    closeButton_ = add<TouchGroupButton>(
        {.x = box_->width() / 2 - 20, .y = top_ + 20}, {.picture = "popup/btn_close", .onTap = tapped});
}
