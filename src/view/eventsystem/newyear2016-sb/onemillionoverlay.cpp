#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/eventsystem/millionGift.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/rockets.h"

namespace {
// A million chips for the new year, under a sky full of rockets.
class NewYearGift : public MillionGift {
    Ref<AnimatedCoinStackLayer> stacks_;

    std::vector<std::string> pictures() const override { return {headline("newyear2016")}; }

    void show() override {
        root()->add<Darkener>();
        root()->add<Rockets>({.y = 40}, {.highest = 230, .lowest = 270});
        Ref<Group> header = std::make_shared<Group>();
        static_cast<Place&>(*header) = {.y = 30, .xScale = 4, .yScale = 4, .alpha = 0};
        stacks_ = root()->add<AnimatedCoinStackLayer>({},
            {.header = header,
                .bonusChips = chips,
                .delay = 2s,
                .phase2YShift = 22,
                .phase1EndY = 90,
                .headerBelowScore = true,
                .darkener = false,
                .onStackMovedToWallet = [this] { leave(); }});
        buildHeader(header);
        soundManager->playWhile(*this, "newyear_firework_win");
        after(2s, [=, this] { addCaption(header); });
    }

    void buildHeader(const Ref<Group>& header) {
        to(header, {.y = 0, .xScale = 1, .yScale = 1, .alpha = 1}, {.time = 500ms, .easing = outBack});
        auto glow = picture(header, "top2", {.xScale = 1.5, .yScale = 1.5});
        to(glow, {.xScale = 1, .yScale = 1}, {.time = 1s, .delay = 300ms, .easing = outBack});
        flare(glow, 1, {.time = 1s, .delay = 300ms});
        picture(header, "blob_halfsize", {});
        picture(header, "top1", {.y = 20});
        auto words = header->add<Group>({.y = -17, .xScale = 0.7, .yScale = 0.7});
        words->add<RemoteSourceImage>({}, {.url = headline("newyear2016"), .cdn = true, .keepFirst = true});
        to(words, {.xScale = 1, .yScale = 1}, {.time = 1s, .delay = 500ms, .easing = outBack});
    }

    void addCaption(const Ref<Group>& header) {
        auto caption = stacks_->getAmountGroup()->add<Group>({.y = -40});
        picture(caption, "blob_halfsize", {.xScale = 2, .yScale = 0.5});
        caption->add<Text>({},
            {.text = _S("newyear2016-sb.onemillionforyou"),
                .font = boldFont,
                .size = 15,
                .fit = 230,
                .fill = {hex2rgb("fefe9c"), hex2rgb("f3c152")},
                .outline = 1.5,
                .outlineColor = hex2rgb("3a1206")});
        for (double side : {-1, 1}) {
            auto deco = picture(header, "deco_left", {.x = 182 * side, .xScale = 0.01, .yScale = 0.01});
            deco->toBack();  // the headline is long in some languages
            to(deco, {.xScale = -side, .yScale = 1}, {.time = 500ms, .delay = 400ms, .easing = outBack});
        }
    }

    static Ref<Image> picture(const Ref<Group>& to, const char* name, const Place& where) {
        return assetManager->getImageRectAdd(to, std::string("newyear2016Teaser/congrats/") + name, where);
    }

    void leave() {
        to(root(), {.alpha = 0}, {.time = 500ms, .onComplete = [] { uiManager->hideOverlay(); }});
    }
};
const ViewModule<NewYearGift> module{"src.view.eventsystem.newyear2016-sb.onemillionoverlay"};
}  // namespace
