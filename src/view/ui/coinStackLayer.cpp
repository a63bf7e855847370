#include "src/view/ui/coinStackLayer.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/format.h"
#include "src/utils/log.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/shareBubble.h"
#include "src/view/ui/silverToGold.h"
#include "src/view/ui/spinner.h"

namespace {
const Pulse glow{.up = 1s, .down = 600ms, .easing = linear};

// What differs between the usual layer, that of the daily challenges and the Christmas gift.
struct Style {
    double darkness, rayScale, rayStart, rayGlow;
    Motion rays;
    std::string art;
    double highlighterY, letterSize, letterY, fitWidth;
};
const Style styles[] = {
    {0.8, 1, 1.4, 0.6, {1s, 300ms, outQuad}, "magiccards/amount_", 0, 34, 0, 0},
    {0.9, 0.8, 1, 0.4, {700ms, 400ms, outBack}, "dailychallenge/amount_", -7, 24, 19, 150},
    {0.9, 0.8, 1, 0.4, {700ms, 400ms, outBack}, "xmas2016Teaser/winlayer/amount_", 0, 24, 14, 150},
};
}  // namespace

AnimatedCoinStackLayer::AnimatedCoinStackLayer(const Options& o) : options_(o) {
    if (!o.header) {
        __ERROR(std::string(o.look == Options::usual ? "[AnimatedCoinStackLayer]" : "[dailyCoinStackLayer]") +
                "->init no header param");
        return;
    }
    connectionManager->holdBars(*this);
    if (o.darkener) darkener_ = add<Darkener>({}, {.alpha = styles[o.look].darkness});
    wallet_ = add<Group>();
    buildRays();
    auto heap = add<Group>({.y = -50});
    auto build = [=, this] { heap_ = heap->add<CoinHeap>(); };
    if (o.preDelay > 0ms)
        after(o.preDelay, build);
    else
        build();
    win_ = add<Group>();
    if (o.headerBelowScore) win_->insert(o.header);
    buildAmount();
    if (!o.headerBelowScore) win_->insert(o.header);
    after(o.delay, [this] { showAmount(); });
}

void AnimatedCoinStackLayer::buildRays() {
    auto& style = styles[options_.look];
    rays_ = insert(assetManager->getImageRect("levelup/rays"));
    rays_->y = 300;
    rays_->anchorY = 0.6;
    rays_->xScale = rays_->yScale = 0;
    rays_->filter = {.kind = Filter::brightness, .amount = style.rayStart};
    to(rays_, {.y = 0, .xScale = style.rayScale, .yScale = style.rayScale}, style.rays);
    pulse(rays_, {.filter = style.rayGlow}, {.filter = 0.01}, glow);
}

void AnimatedCoinStackLayer::buildAmount() {
    auto& style = styles[options_.look];
    amountGroup_ = win_->add<Group>({.y = 600});
    if (options_.buttomDimOut)
        dim_ = amountGroup_->add<Shape>({.anchorY = 0, .alpha = 0},
            {.width = layoutManager->getActualSize().width,
                .height = 0.4 * layoutManager->getHeight(),
                .fill = {black.withAlpha(0), black.withAlpha(0.8)}});
    assetManager->getImageRectAdd(amountGroup_, style.art + "display");
    highlighter_ = assetManager->getImageRectAdd(amountGroup_, style.art + "highlighter", {.y = style.highlighterY});
    highlighter_->filter = {.kind = Filter::brightness, .amount = 0.5};
    if (options_.look != Options::usual) addPrizeTitle();
    amount_ = amountGroup_->add<Text>(
        {.y = style.letterY}, {.font = ledFont, .size = style.letterSize, .fill = silverToGold});
    amount_->visible = options_.bonusChips || options_.prizeTitle.empty();
}

void AnimatedCoinStackLayer::addPrizeTitle() {
    if (options_.bonusChips)
        assetManager->getImageRectAdd(
            amountGroup_, styles[options_.look].art + "display_small", {.y = styles[options_.look].letterY + 1});
    amountGroup_->add<Text>({.y = -18},
        {.text = options_.prizeTitle,
            .font = boldFont,
            .size = options_.smallFont ? 16.0 : 20,
            .fit = 230,
            .shadow = 0.8});
}

void AnimatedCoinStackLayer::showAmount() {
    to(win_, {.y = -50 + options_.phase2YShift}, {.time = 500ms, .easing = inBack});
    to(amountGroup_, {.y = options_.phase1EndY}, {.time = 600ms, .delay = 250ms, .easing = outBack});
    pulse(highlighter_, {.filter = 0.5}, {.filter = 0.01}, glow);
    after(800ms, [this] { countUp(); });
}

void AnimatedCoinStackLayer::countUp() {
    amount_->xScale = amount_->yScale = 3;
    to(amount_, {.xScale = 1, .yScale = 1}, {.time = 500ms, .easing = outQuad});
    CountUp how{.start = 0, .fitWidth = styles[options_.look].fitWidth};
    if (options_.look != Options::usual && options_.prizeSlug != "chipsprize")
        how.prefix = "+", how.suffix = " " + _S("topbar.label_chips");
    showScore2(amount_, options_.bonusChips, options_.scoreDuration, how);
    soundManager->playSFX("magic_bonus_coll");
    after(options_.scoreDuration + 100ms, [this] {
        soundManager->playSFX("jingle2");
        to(dim_, {.alpha = 0.9}, {.time = 500ms, .easing = outBack});
        to(win_, {.y = -60 + options_.phase2YShift}, {.time = 500ms, .easing = inBack});
        to(amountGroup_, {.y = 122 - options_.phase2YShift},
            {.time = 500ms, .easing = inBack, .onComplete = [this] { showCollectButton(); }});
    });
}

void AnimatedCoinStackLayer::showCollectButton() {
    auto button = amountGroup_->add<GenericButton>({.y = 60, .xScale = 0, .yScale = 0},
        {.label = _S("scratchcards.collectrewardbutton"),
            .width = 200,
            .height = 48,
            .onTap = [this] { collect(); },
            .color = themeManager->getDefaultBuyButtonColor(),
            .fontSize = 13});
    to(button, {.xScale = 1, .yScale = 1}, {.time = 500ms, .easing = outBack});
    soundManager->playSFX("pop1");
    if (options_.onFacebookShare)
        share_ = amountGroup_->add<ShareBubble>({.x = 155, .y = -30}, {.onTap = options_.onFacebookShare});
}

void AnimatedCoinStackLayer::collect() {
    if (std::exchange(collected_, true)) return;
    heap_->stop();
    share_->removeSelf();
    to(dim_, {.alpha = 0}, {.time = 200ms, .easing = inBack});
    to(amountGroup_, {.y = 408, .alpha = 0}, {.time = 500ms, .easing = inBack});
    to(win_, {.y = -470}, {.time = 500ms, .delay = 400ms, .easing = inBack});
    after(800ms, [this] {
        if (!options_.onBeforeMoveStackToWallet) return moveStackToWallet();
        wait_ = add<Group>({.alpha = 0});
        wait_->add<Darkener>();
        wait_->add<Spinner>();
        to(wait_, {.alpha = 1}, {.time = 200ms, .delay = 500ms});  // it mostly takes less
        options_.onBeforeMoveStackToWallet();
    });
}

// The wallet is lent for a moment, so that it counts up above the darkness.
void AnimatedCoinStackLayer::moveStackToWallet() {
    if (!wallet_) return;
    wait_->removeSelf();
    auto wallet = mainBar->lendWallet(wallet_, -150, 20 - layoutManager->getCenterY());
    from(wallet, {.alpha = 0}, {.time = 200ms});
    to(rays_, {.xScale = 0.01, .yScale = 0.01, .alpha = 0}, {.time = 500ms, .easing = inBack});
    for (auto& stack : heap_->stacks()) flyToWallet(stack);
    soundManager->playSFX("jingle1");
    connectionManager->_dispatchChangeEvent();  // held until they arrive, or this layer is closed
    after(500ms, [] { connectionManager->chipsArrive(); });
    after(500ms, options_.onChipStackIsMovingToWallet);
    after(1500ms, [this] { wallet_->removeSelf(); });
    after(1600ms, [this] {
        if (options_.onStackMovedToWallet)
            options_.onStackMovedToWallet();
        else
            fadeOut();
    });
}

void AnimatedCoinStackLayer::flyToWallet(const Ref<CoinStack>& stack) {
    Millis wait(randomly->whole(200, 500));
    to(stack, {.x = -90.0 + randomly->whole(-10, 10), .y = -90, .xScale = 0.2, .yScale = 0.2},
        {.time = 500ms, .delay = wait, .easing = inQuad});
    to(stack, {.alpha = 0}, {.time = 500ms, .delay = wait + 300ms});
    after(wait + 300ms + Millis(randomly->whole(100, 200)),
        [] { soundManager->playSFXTimed("coin" + std::to_string(randomly->whole(1, 4))); });
}

void AnimatedCoinStackLayer::fadeOut(Callback<> onComplete, Millis time) {
    if (!darkener_) return onComplete();
    to(darkener_, {.alpha = 0}, {.time = time, .onComplete = std::move(onComplete)});
}
