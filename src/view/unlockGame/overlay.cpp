#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/scenes/lobby/lock.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr const char* item = "unlock-game";
constexpr int neededPictures = 3;  // of four

// Offers to open a game that the player's level keeps locked: with an item, or with one bought now.
class UnlockGame : public Overlay {
    std::string slug_;
    Value game_;
    int settled_ = 0;
    bool isRevealed_ = false, offersItem_ = false;
    long revealing_ = 0;
    Ref<Group> layer_, inside_, ground_, title_, offer_, preview_, lock_, thumbnail_, coins_;
    Ref<Object> spinner_;
    Ref<Image> plus_;
    Ref<GenericButton> button_;

    void init(const Params& params) override {
        slug_ = params.as<Value>()["gameSlug"].text();
        game_ = dataManager->getGameBySlug(slug_);
        layer_ = root()->add<Group>(layoutManager->getCenter());
        from(layer_->add<Darkener>(), {.alpha = 0}, {.time = 400ms});
        inside_ = layer_->add<Group>();
        assetManager->setMask(inside_, "unlockGame/bgmask");
        inside_->add<Shape>({}, {.width = 440, .height = 290, .fill = black});
        ground_ = inside_->add<Group>({.xScale = 0.8, .yScale = 0.8});
        addRemote(ground_, "bg", 570, 360);
        buildFrame();
        buildTitle();
        buildOffer();
        preview_ = layer_->add<Group>({.x = -115, .y = 50, .rotation = -6});
        addRemote(preview_, "preview", 170, 106);
        lock_ = layer_->add<Group>({.x = -120, .y = -60});
        auto locked = lock_->add<Group>({.xScale = 1.32, .yScale = 1.32});
        locked->add<GamePicture>({}, {.game = game_, .onSettled = [this] { pictureSettled(); }});
        locked->add<Lock>({}, {.slug = slug_, .level = unlockLevel()});
        spinner_ = layer_->add<Spinner>();
        ground_->visible = false;
        showContent(false);
        listen(connectionManager->updates, [this, offered = unlockLevel()](const ChangeEventVO&) {
            if (unlockLevel() < offered) return leave(slug_);            // unlocked on another device
            if (button_ && offersItem_ != hasItem()) addUnlockButton();  // it was for another game
        });
    }

    // The player may have gone on to another screen, or opened this one again.
    static void leave(const std::string& slug) {
        if (auto* open = uiManager->overlay<UnlockGame>(); open && open->slug_ == slug) uiManager->hideOverlay();
    }

    double unlockLevel() const { return game_["mobile"]["unlockLevel"].number(0); }

    // ---- what it is made of

    void addRemote(const Ref<Group>& to, const std::string& name, double width, double height) {
        bool speaks = name != "bg" && game_["mobile"]["multilingual"].number(0) == 1;
        std::string locale = speaks ? "_" + localizationManager->getLocaleShort() : "";
        to->add<RemoteSourceImage>({},
            {.art = "games-live/" + slug_ + "/" + name + locale, .width = width, .height = height, .onSettled = [this] {
                 pictureSettled();
             }});
    }

    void buildFrame() {
        for (int right : {0, 1})
            for (int low : {0, 1})
                assetManager->getImageRectAdd(layer_, "unlockGame/frame",
                    {.anchorX = 1, .anchorY = 1, .xScale = right ? -1. : 1., .yScale = low ? -1. : 1.});
        layer_->add<TouchGroupButton>(
            {.x = 195, .y = -115}, {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
    }

    Ref<Group> addPanel(double y, double height) {
        auto panel = inside_->add<Group>({.x = 80, .y = y});
        panel->add<Shape>(
            {}, {.width = 220, .height = height, .radius = 10, .fill = hex2rgb("340125").withAlpha(0.75)});
        return panel;
    }

    Ref<LayeredText> addText(const Ref<Group>& to, const Place& where, const std::string& text, double size,
        const char* color, const char* glow, double width = 0) {
        auto label = to->insert(createGlowText(
            {.text = text,
                .font = boldFont,
                .size = size,
                .fill = hex2rgb(color),
                .width = width,
                .align = Align::center},
            Fill{hex2rgb(glow)}));
        label->x = where.x, label->y = where.y, label->rotation = where.rotation;
        return label;
    }

    void buildTitle() {
        title_ = addPanel(-65, 70);
        title_->add<Text>({.y = -15},
            {.text = capitals(_S("games.locked_title")),
                .font = boldFont,
                .size = 18,
                .fill = {white, hex2rgb("DDD6AD")},
                .shadow = 0.8});
        addText(title_, {.y = 13}, _S("games.locked_desc", {{"level", unlockLevel()}}), 10, "E7DFB7", "000000", 180);
    }

    void buildOffer() {
        offer_ = addPanel(40, 125);
        thumbnail_ = offer_->add<Group>({.x = -60, .y = -28});
        thumbnail_->add<GamePicture>(
            {.y = -4, .xScale = 0.5, .yScale = 0.5}, {.game = game_, .onSettled = [this] { pictureSettled(); }});
        addText(
            thumbnail_, {.y = 26, .rotation = -5}, capitals(_S("games.unlock_tease1")), 10, "FFFFFF", "DE4BB7", 100);
        plus_ = assetManager->getImageRectAdd(offer_, "unlockGame/plus", {.y = -30});
        coins_ = offer_->add<Group>({.x = 60, .y = -28});
        assetManager->getImageRectAdd(coins_, "unlockGame/coins", {.y = -8});
        addText(coins_, {.y = 11, .rotation = 5}, formatNumber(bonusChips()), 16, "FFFFFF", "CF6C02");
        addText(coins_, {.y = 26, .rotation = 5}, capitals(_S("games.unlock_tease2")), 9, "F1E085", "CF6C02");
        for (auto& picture : {thumbnail_, coins_})  // they beckon; the button that they lead to tells the price
            picture->onTap = clicking([this] {
                if (button_) plopIn(button_);
            });
        if (hasItem()) return addUnlockButton();
        std::string product = itemConfig()["shopId"].text();
        storeManager->loadAdditionalProducts({product}, owned([this, product] {
            addUnlockButton();
            if (!storeManager->isPriced(product)) listen(storeManager->whenPriced, [this] { addUnlockButton(); });
        }));
    }

    void addUnlockButton() {
        offersItem_ = hasItem();
        button_->removeSelf();
        button_ = offer_->add<GenericButton>({.y = 32},
            {.width = 125,
                .height = 45,
                .onTap = [this] { unlock(); },
                .color = themeManager->getDefaultBuyButtonColor(),
                .content = buttonLabel()});
    }

    bool hasItem() const { return inventoryManager->hasAvailableItem(item); }
    Value itemConfig() const { return inventoryManager->getInvConfig(item); }
    Value bonusChips() const {
        return (hasItem() ? inventoryManager->getNextAvailableItem(item) : itemConfig())["bonusChips"];
    }

    Ref<Group> buttonLabel() {
        Ref<Group> label = std::make_shared<Group>();
        if (hasItem()) {
            addText(label, {.y = -2}, capitals(_S("games.unlock_tease1")), 12, "FFFFFF", "224201", 100);
            return label;
        }
        std::string product = itemConfig()["shopId"].text();
        bool isPriced = storeManager->isPriced(product);
        addText(label, {.y = isPriced ? -9. : -2.}, capitals(_S("offer.claim_btn")), 14, "FFFFFF", "224201");
        if (isPriced) addText(label, {.y = 7}, storeManager->getProductPrice(product), 12, "FFFFFF", "224201");
        return label;
    }

    // ---- loading, then everything flies in

    void showContent(bool visible) {
        for (auto& part : {title_, offer_, preview_, lock_}) part->visible = visible;
        spinner_->visible = !visible;
    }

    void pictureSettled() {
        if (++settled_ < neededPictures || isRevealed_) return;
        cancel(revealing_);
        revealing_ = after(75ms, [this] { reveal(); });
    }

    void reveal() {
        isRevealed_ = ground_->visible = true;
        showContent(true);
        from(ground_, {.alpha = 0}, {.time = 500ms, .easing = outQuad});
        soundManager->playSFX("jingle_note1");
        growIn(lock_, 200ms, "pop3");
        growIn(preview_, 400ms, "pop4");
        slideIn(title_, 200ms);
        slideIn(offer_, 600ms);
        after(2000ms, [this] {
            callAttention();
            every(5000ms, [this] { callAttention(); });
        });
    }

    void growIn(const Ref<Group>& part, Millis delay, const std::string& sound) {
        part->xScale = part->yScale = part->alpha = 0;
        to(part, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 750ms, .delay = delay, .easing = inOutBack});
        soundManager->playDelayedSound(sound, delay + 200ms);
    }

    void slideIn(const Ref<Group>& panel, Millis delay) {
        panel->x = 240;
        panel->alpha = 0;
        to(panel, {.x = 80, .alpha = 1}, {.time = 750ms, .delay = delay, .easing = outQuad});
    }

    void callAttention() {
        Millis delay = 0ms;
        for (Ref<Object> part : {Ref<Object>(thumbnail_), Ref<Object>(plus_), Ref<Object>(coins_)}) {
            to(part, {.xScale = 1.15, .yScale = 1.15}, {.time = 750ms, .delay = delay, .easing = continuousLoop});
            delay += 200ms;
        }
    }

    // ---- unlocking

    void unlock() {
        button_->block();  // the refusal of a second tap would bring the offer back
        showContent(false);
        Callback<> refused = owned([this] {
            uiManager->tellRefusal();
            offerAgain();
        });
        // A purchase can take long. The item then opens the game it was bought for, whatever is on the screen by then,
        // and the game is no longer offered.
        auto use = [slug = slug_, refused] {
            if (!inventoryManager->unlockGame(
                    slug, [slug](auto&) { leave(slug); }, refused))
                refused();
        };
        if (hasItem()) return use();
        Callback<> notBought = owned([this] { offerAgain(); });
        storeManager->purchase({.product = inventoryManager->getInventoryShopId(item),
            .done = [use, notBought](bool bought) { bought ? void(loop->after(500ms, use)) : notBought(); },
            .game = slug_});
    }

    // A bought item is there by now, and costs nothing more.
    void offerAgain() {
        addUnlockButton();
        showContent(true);
    }
};
const ViewModule<UnlockGame> module{"src.view.unlockGame.overlay"};
}  // namespace
