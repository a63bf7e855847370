#include <cmath>

#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/magiccards/field.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The player's scratch cards, one after the other: three equal symbols win. Whoever closes this before the chips are
// collected gets them all the same.
class MagicCards : public Overlay {
    ScratchCardVO now_;
    std::vector<Ref<ScratchField>> fields_;
    std::vector<bool> revealed_;
    bool isOpen_ = false;  // all fields are uncovered
    bool isDue_ = false;   // and nobody has asked for the chips yet
    std::optional<Point> finger_;
    long closeTimer_ = 0;

    Ref<Group> layer_, card_, grid_, back_, stack_;
    Ref<Darkener> darkness_;
    Ref<TouchGroupButton> close_, showAll_, paytable_;
    Ref<Image> info_, infoBack_;
    Ref<Text> paytableLabel_;
    Ref<AnimatedCoinStackLayer> win_;

    double left() const { return -layoutManager->getWidth() / 2; }
    double top() const { return layoutManager->getTop() - layoutManager->getCenterY(); }

    void init(const Params&) override {
        googleAnalyticsManager->trackScreen("Scratchcard");
        if (magicCardManager->getCardCount() == 0) return uiManager->hideOverlay();
        onEnd([this] {
            if (isDue_) magicCardManager->useCurrentCard({}, {});
        });
        layer_ = root()->add<Group>(layoutManager->getCenter());
        darkness_ = layer_->add<Darkener>();
        close_ = layer_->add<TouchGroupButton>({.x = -left() - 22, .y = top() + 22, .visible = false},
            {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
        nextCard();
    }

    // The player may leave after a while, but not while a card is being paid.
    void allowClosing(Millis delay) {
        forbidClosing();
        closeTimer_ = after(delay, [this] {
            close_->visible = true;
            close_->toFront();
        });
    }
    void forbidClosing() {
        cancel(closeTimer_);
        close_->visible = false;
    }

    // ---- a card

    void nextCard() {
        allowClosing(1000ms);
        auto spinner = layer_->add<Spinner>();
        magicCardManager->getNextCard(owned([=, this](const ScratchCardVO& card) {
            spinner->removeSelf();
            loadCard(card);
        }),
            owned(giveUp));
    }

    // One of another kind may have been won since this was opened.
    void loadCard(const ScratchCardVO& card) {
        assetFeatureLoadManager->awaitFeature(
            packageOf(card), awaited([=, this](bool ok, int) { ok ? showCard(card) : giveUp(); }));
    }

    // The same card comes first the next time.
    static void giveUp() {
        uiManager->tellRefusal();
        uiManager->hideOverlay();
    }

    static std::string packageOf(const ScratchCardVO& card) { return "magic" + card.cardSet + "pack"; }
    std::string art(const char* name) const { return packageOf(now_) + "/" + name; }

    void showCard(const ScratchCardVO& card) {
        now_ = card;
        isOpen_ = false;
        finger_.reset();
        revealed_.assign(9, false);
        fields_.clear();
        card_ = layer_->add<Group>({.x = layoutManager->getWidth(), .rotation = -30, .xScale = 1.6, .yScale = 1.6});
        assetManager->getImageRectAdd(card_, art("bg"));
        grid_ = card_->add<Group>({.y = 48});
        grid_->onTouch = [this](const Touch& touch) { rub(touch); };
        for (int i = 0; i < 9; ++i) {
            int symbol = card.fields[size_t(i)];
            fields_.push_back(grid_->add<ScratchField>({.x = (i % 3 - 1) * (ScratchField::width + 6),
                                                           .y = (std::floor(i / 3) - 1) * (ScratchField::height + 6)},
                {.cardSet = card.cardSet,
                    .symbol = symbol,
                    .winAmount = card.items[size_t(symbol - 1)],
                    .onUncovered = [this, i] { uncovered(size_t(i)); }}));
        }
        addShowAll();

        soundManager->playSFX("flipcard");
        to(card_, {.xScale = 1, .yScale = 1}, {.time = 800ms, .easing = inBack});
        to(card_, {.x = isTablet() || isiPhone4() ? 40. : 0., .rotation = 0},
            {.time = 1500ms, .delay = 100ms, .easing = outExpo});
        after(800ms, [this] {
            addPaytableButton();
            addStack();
        });
    }

    void addShowAll() {
        showAll_ = card_->add<TouchGroupButton>({.x = 122, .y = -128},
            {.picture = "magiccards/btn_showall",
                .label = {.text = _S("scratchcards.showall"), .font = boldFont, .size = 9, .fit = 40, .shadow = 0.8},
                .labelAt = {.y = -1},
                .onTap = [this] {
                    soundManager->playSFX("mark3");
                    revealAll(true);
                }});
    }

    // Between two places of a finger lies a way that it went.
    void rub(const Touch& touch) {
        Point to{touch.x, touch.y}, from = finger_.value_or(to);
        stage->setFocus(grid_, touch.id);
        finger_ = touch.phase == Touch::ended || touch.phase == Touch::cancelled ? std::nullopt : std::optional(to);
        if (touch.phase != Touch::moved) return;
        double steps = std::max(1., std::round(std::hypot(to.x - from.x, to.y - from.y) / 8));
        for (double i = 1; i <= steps; ++i)
            for (auto& field : fields_)
                field->scratch({from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps});
    }

    void uncovered(size_t field) {
        revealed_[field] = true;
        int equal = 0;
        for (size_t i = 0; i < 9; ++i) {
            if (!revealed_[i] || now_.fields[i] != now_.fields[field]) continue;
            fields_[i]->glow();
            ++equal;
        }
        if (equal == 3) revealAll(false);
    }

    void revealAll(bool glow) {
        if (std::exchange(isOpen_, true)) return;
        isDue_ = true;
        connectionManager->holdBars(*this);
        forbidClosing();
        showAll_->visible = false;
        for (auto& field : fields_) {
            glow ? field->glow() : field->showNumbers();
            after(glow ? 0ms : 400ms, [field] { field->clear(); });
        }
        after(600ms, [this] {
            for (size_t i = 0; i < 9; ++i)
                if (now_.fields[i] == now_.winItem) fields_[i]->highlight();
            soundManager->playSFX("unlock_game");
        });
        after(1400ms, [this] { throwAway(); });
    }

    void throwAway() {
        to(stack_, {.y = top() - 60}, {.easing = inBack});
        to(paytable_, {.x = left() - 60}, {.easing = inBack});
        to(card_, {.x = -500, .y = -500, .rotation = -40, .xScale = 0.01, .yScale = 0.01, .alpha = 0},
            {.time = 1000ms, .easing = inBack, .onComplete = [this] {
                 for (Ref<Group> gone : {card_, stack_, Ref<Group>(paytable_)}) gone->removeSelf();
                 showWin();
             }});
    }

    // ---- beside the card

    void addStack() {
        stack_ = layer_->add<Group>({.x = left() + 42, .y = top() - 40});
        assetManager->getImageRectAdd(stack_, "magiccards/bg_mycards");
        stack_->add<Text>({.y = -1},
            {.text = std::to_string(magicCardManager->getCardCount()),
                .font = boldFont,
                .size = 25,
                .fit = 44,
                .shadow = 0.8});
        addLabel(stack_, "scratchcards.mycards");
        to(stack_, {.y = top() + 38}, {.time = 400ms, .easing = outQuad});
    }

    Ref<Text> addLabel(const Ref<Group>& plate, const char* text) {
        return plate->add<Text>({.y = 18}, {.text = _S(text), .font = boldFont, .size = 8, .fit = 46, .shadow = 0.8});
    }

    void addPaytableButton() {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, "magiccards/bg_info");
        info_ = assetManager->getImageRectAdd(face, "magiccards/ico_info", {.y = -7});
        infoBack_ = assetManager->getImageRectAdd(face, "magiccards/ico_info_back", {.y = -7, .visible = false});
        paytableLabel_ = addLabel(face, "scratchcards.paytable");
        paytable_ =
            layer_->add<TouchGroupButton>({.x = left() - 40}, {.display = face, .onTap = [this] { turnCard(); }});
        to(paytable_, {.x = left() + 32}, {.time = 300ms, .easing = outQuad});
    }

    void turnCard() {
        if (!close_->visible || card_->xScale < 0.98) return;
        bool toBack = !back_;
        info_->visible = !toBack;
        infoBack_->visible = toBack;
        paytableLabel_->text = _S(toBack ? "scratchcards.play" : "scratchcards.paytable");
        to(card_, {.xScale = 0.01}, {.time = 200ms, .onComplete = [=, this] {
                                         toBack ? addBack() : back_->removeSelf();
                                         grid_->visible = !toBack;
                                         to(card_, {.xScale = 1}, {.time = 200ms});
                                     }});
    }

    void addBack() {
        back_ = card_->add<Group>();
        back_->swallowTouches();
        assetManager->getImageRectAdd(back_, art("back"));
        back_->add<Text>({.y = -87},
            {.text = _S("scratchcards.rulestext"),
                .font = boldFont,
                .size = 12,
                .width = 250,
                .align = Align::center,
                .shadow = 0.8});
        for (int symbol = 1; symbol <= 7; ++symbol)
            back_->add<Text>({.x = -26, .y = 154. - 25 * symbol, .anchorX = 0},
                {.text = formatNumber(now_.items[size_t(symbol - 1)]), .font = boldFont, .size = 13, .shadow = 0.8});
    }

    // ---- the win

    void showWin() {
        auto symbols = std::make_shared<Group>();
        win_ = layer_->add<AnimatedCoinStackLayer>({},
            {.header = Ref<Group>(symbols),
                .bonusChips = now_.bonusChips,
                .scoreDuration = 3s,
                .delay = 1200ms,
                .darkener = false,
                .onBeforeMoveStackToWallet = [this] { collect(); },
                .onChipStackIsMovingToWallet = [this] { lightUp(); },
                .onStackMovedToWallet = [this] { goOn(); }});
        after(3200ms, [] { soundManager->playSFX("magic_bonus_coll"); });
        addSymbol(symbols, -70, 0ms);
        addSymbol(symbols, 70, 100ms);
        addSymbol(symbols, 0, 200ms);
    }

    void addSymbol(const Ref<Group>& symbols, double x, Millis delay) {
        after(delay, [=, this] {
            bool isMiddle = x == 0;
            double size = isMiddle ? 1 : 0.8;
            auto symbol = symbols->add<Group>({.x = x, .y = isMiddle ? -8. : 0., .xScale = 4, .yScale = 4});
            assetManager->getImageRectAdd(symbol, "magiccards/circle_highlighter");
            assetManager->getImageRectAdd(symbol, art("sym") + std::to_string(now_.winItem) + "_single");
            to(symbol, {.xScale = size, .yScale = size}, {.easing = outBack});
            soundManager->playSFX("moep1");
            if (!isMiddle) return;
            soundManager->playSFX("normal_win");
            crown(symbol);
        });
    }

    void crown(const Ref<Group>& symbol) {
        auto crown = symbol->add<Group>({.y = -200, .alpha = 0});
        assetManager->getImageRectAdd(crown, "magiccards/crown");
        to(crown, {.y = -44, .alpha = 1}, {.time = 400ms, .delay = 100ms, .easing = inQuad});
        to(crown, {.x = -18, .rotation = -22}, {.time = 700ms, .delay = 100ms, .easing = outBack});
        after(800ms, [crown] { crown->add<Sparkle>({.x = 12, .y = -8})->startLoopBlink(); });
    }

    void collect() {
        isDue_ = false;
        allowClosing(5s);
        magicCardManager->useCurrentCard(owned([this] {
            forbidClosing();
            win_->moveStackToWallet();
        }),
            owned(giveUp));
    }

    void lightUp() {
        if (magicCardManager->getCardCount() == 0) to(darkness_, {.alpha = 0}, {.time = 300ms, .delay = 800ms});
    }

    void goOn() {
        if (magicCardManager->getCardCount() == 0) return uiManager->hideOverlay();
        win_->removeSelf();
        nextCard();
    }
};
const ViewModule<MagicCards> module{"src.view.magiccards.overlay"};
}  // namespace
