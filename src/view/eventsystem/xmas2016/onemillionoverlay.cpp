#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/view/eventsystem/millionGift.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
const std::string name = "src.view.eventsystem.xmas2016.onemillionoverlay";

// A gift box shakes, opens and lets a million chips out.
class ChristmasGift : public MillionGift {
    Ref<AnimatedCoinStackLayer> stacks_;
    Ref<Group> box_, prize_;
    Ref<Image> inner_, bottom_, lid_;

    static std::string prizePicture(const char* prize) {
        return assetManager->getRemotePath(std::string("prizes/") + prize + "/prize_square");
    }
    std::vector<std::string> pictures() const override { return {headline("xmas2016"), prizePicture("chipsprize")}; }

    void show() override {
        Ref<Group> header = std::make_shared<Group>();
        static_cast<Place&>(*header) = {.y = 300, .xScale = 0.3, .yScale = 0.3};
        stacks_ = root()->add<AnimatedCoinStackLayer>({},
            {.header = header,
                .bonusChips = chips,
                .delay = 3700ms,
                .headerBelowScore = true,
                .look = CoinStackLayerOptionsVO::christmas,
                .prizeTitle = _S("xmas2016.onemillionforyou"),
                .prizeSlug = "chipsprize",
                .smallFont = true,
                .preDelay = 4s,
                .onStackMovedToWallet = [this] { leave(); }});
        buildBox(header);
        soundManager->playWhile(*this, "xmas2016_intro");
        to(header, {.y = 20, .xScale = 1, .yScale = 1}, {.time = 600ms, .delay = 400ms, .easing = outBack});
        shake();
        after(1700ms, [this] { openLid(); });
        after(2500ms, [this] { dropBox(); });
        after(3s, [this] { addHeadline(); });
    }

    void buildBox(const Ref<Group>& header) {
        picture(header, "itembg", {.y = 60});
        box_ = header->add<Group>();
        inner_ = picture(box_, "giftbox_inner", {.y = -12});
        prize_ = box_->add<Group>({.y = 10, .xScale = 0.8, .yScale = 0.8});
        prize_->add<RemoteSourceImage>(
            {}, {.url = prizePicture("chipsprize"), .cdn = true, .width = 100, .height = 100});
        picture(prize_, "itemframe", {});
        bottom_ = picture(box_, "giftbox_bottom", {.y = 30});
        lid_ = picture(box_, "giftbox_top", {.y = -33});
    }

    static Ref<Image> picture(const Ref<Group>& to, const char* part, const Place& where) {
        return assetManager->getImageRectAdd(to, std::string("xmas2016Teaser/winlayer/") + part, where);
    }

    // Something wants to get out.
    void shake() {
        to(box_, {.xScale = 1.2, .yScale = 1.2}, {.time = 300ms, .delay = 400ms, .easing = inBack});
        to(box_, {.xScale = 1, .yScale = 1}, {.time = 800ms, .delay = 900ms, .easing = outBack});
        to(lid_, {.y = -31, .rotation = -5}, {.time = 300ms, .delay = 500ms});
        to(lid_, {.rotation = 5}, {.time = 200ms, .delay = 800ms});
        to(lid_, {.rotation = -3}, {.time = 200ms, .delay = 1100ms});
        to(lid_, {.rotation = 2}, {.time = 300ms, .delay = 1400ms});
    }

    void openLid() {
        soundManager->playSFX("xmas2016_bells_short");
        lid_->filter = {.kind = Filter::brightness};
        to(lid_, {.filter = 1}, {.time = 500ms, .easing = outQuad});
        to(lid_, {.alpha = 0}, {.time = 500ms, .delay = 300ms, .easing = outQuad});
        to(lid_, {.y = -200}, {.time = 1s, .easing = inQuad});
        to(prize_, {.y = -80, .xScale = 0.9, .yScale = 0.9},
            {.time = 500ms, .delay = 500ms, .easing = outQuad, .onComplete = [this] { prize_->toFront(); }});
        to(prize_, {.y = 0}, {.time = 700ms, .delay = 900ms, .easing = inQuad});
    }

    void dropBox() {
        bottom_->filter = {.kind = Filter::brightness};
        to(bottom_, {.filter = 1}, {.time = 500ms});
        for (auto& part : {bottom_, inner_}) {
            to(part, {.y = 200}, {.time = 1s, .easing = inQuad});
            to(part, {.alpha = 0}, {.time = 500ms, .delay = 300ms});
        }
        to(prize_, {.xScale = 2, .yScale = 2}, {.time = 500ms, .delay = 300ms, .easing = outExpo});
        to(prize_, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 800ms, .easing = inBack});
    }

    // A tap on it plays all this again, and the bars go on waiting.
    void addHeadline() {
        soundManager->playWhile(*this, "xmas2016_win");
        Ref<Group> words = std::make_shared<Group>();
        words->add<RemoteSourceImage>({}, {.url = headline("xmas2016"), .cdn = true, .keepFirst = true});
        auto again = [] {
            auto bars = connectionManager->holdBars();  // until the next gift does
            uiManager->showOverlay(name, {}, {.force = true});
        };
        auto button = stacks_->getAmountGroup()->add<TouchGroupButton>(
            {.y = -70, .xScale = 0.01, .yScale = 0.01}, {.display = words, .onTap = again});
        to(button, {.xScale = 1, .yScale = 1}, {.time = 1s, .delay = 1s, .easing = outBack});
    }

    void leave() {
        stacks_->fadeOut([] { uiManager->hideOverlay(); });
    }
};
const ViewModule<ChristmasGift> module{name};
}  // namespace
