#include <algorithm>

#include "src/manager/appsflyerManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"
#include "src/view/shop/adLayer.h"
#include "src/view/shop/components/balance.h"
#include "src/view/shop/components/shopItem.h"
#include "src/view/shop/components/specialItem.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/genericMessage.h"
#include "src/view/ui/mainbar/gold.h"

namespace {
// What every purchase brings on top, on a price tag over which a light runs now and then.
class MultiplierTag : public Widget {
    Ref<Image> shine_;

public:
    struct Options {
        double multiplier = 1;
    };
    MultiplierTag() = default;
    explicit MultiplierTag(const Options& o) {
        auto tag = add<Group>();
        assetManager->getImageRectAdd(tag, "shop3/tag_silver");
        auto text = [&](const Place& where, const std::string& text, double size, double width) {
            tag->add<Text>(
                where, {.text = text, .font = boldFont, .size = size, .fit = width, .fill = white, .shadow = 0.7});
        };
        text({.x = 7, .y = -5, .rotation = 6}, "+" + percentText((o.multiplier - 1) * 100), 17, 48);
        text({.x = 6, .y = 8, .rotation = 6}, capitals(_S("shop.everypayment")), 6, 46);
        shine_ = assetManager->getImageRectAdd(tag, "topbar4/magic_shine", {.rotation = 6, .yScale = 5, .alpha = 0});
        assetManager->setMask(tag, "shop3/tag_mask");
        after(1500ms, [this] { shine(); });
    }

private:
    void shine() {
        constexpr double edge = 50;
        shine_->x = -edge;
        to(shine_, {.x = 0, .alpha = 0.75}, {.time = 400ms});
        to(shine_, {.x = edge, .alpha = 0}, {.time = 400ms, .delay = 400ms});
        after(10800ms, [this] { shine(); });
    }
};

// The scratch cards that come with a package.
class ScratchCardInfo : public Widget {
    Ref<Image> picture_;
    Ref<Text> count_;

public:
    struct Options {};
    explicit ScratchCardInfo(const Options& = {}) {
        picture_ = insert(assetManager->getImageRect("shop3/info_scratchcard"));
        count_ =
            add<Text>({.x = 8, .y = -3, .rotation = -6}, {.text = "-", .font = boldFont, .size = 14, .shadow = 0.8});
        add<Text>({.y = 25},
            {.text = _S("scratchcards.shopdisplaylabel"), .font = boldFont, .size = 8, .fit = 80, .shadow = 0.8});
        onTap = [] {
            uiManager->showMessageLayer(
                {.title = _S("scratchcards.shopdisplaytitle"), .desc = _S("scratchcards.shopdisplaydescription")});
        };
    }
    void show(double count) {
        count_->text = "+" + formatNumber(count);
        flare(picture_, 0.5, {.time = 500ms});
    }
};

// Chips for money. It stays open after a purchase.
class ShopLayer : public Overlay, public TakesBackKey {
    static constexpr double head = -138, cornerX = 158, cornerY = head + 42;

    double multiplier_ = 0;  // that the player sees
    Ref<Group> content_, offers_;
    Ref<Balance> balance_;
    Ref<MultiplierTag> tag_;
    Ref<ScratchCardInfo> cards_;
    std::vector<Ref<ShopItem>> rows_;
    double below_ = 0;  // the rows
    Ref<AdLayer> adverts_;

    void init(const Params& params) override {
        appsflyerManager->trackClickOnShop();
        googleAnalyticsManager->trackScreen("Shop");
        content_ = root()->add<Group>(layoutManager->getCenter());
        content_->add<GenericMessage>(
            {}, {.type = "shop", .onClose = [] { uiManager->hideOverlay(); }, .contentHeight = 185});
        addHeader();
        offers_ = content_->add<Group>();
        cards_ = content_->add<ScratchCardInfo>({.x = cornerX, .y = cornerY});
        buildOffers();
        auto freeChips = content_->add<SpecialItem>({.y = below_ + 14}, {.onStart = [this] { showAdverts(); }});
        auto buyButton = content_->add<GenericButton>({.y = below_ + 44},
            {.label = _S("shop.buy_now_button"),
                .width = 160,
                .height = 33,
                .onTap = [this] { buy(); },
                .color = themeManager->getDefaultBuyButtonColor(),
                .fontSize = 16});
        assetManager->getImageRectAdd(content_, "shop3/ico-ssl", {.x = 176, .y = below_ + 44});
        listen(storeManager->whenPriced, [this] {
            for (auto& row : rows_) row->showPrice();
        });
        listen(connectionManager->updates, "shopwallet", [this](const ChangeEventVO&) { updateView(); });
        listen(eventManager->updates, "shopLayer", [this] { updateView(); });
        updateView();
        enter(freeChips, buyButton);
        if (params.as<Value>()["showAdLayer"]) showAdverts();
    }

    void onBackKey() override { adverts_ ? adverts_->removeSelf() : uiManager->hideOverlay(); }

    void showAdverts() {
        if (!adverts_) adverts_ = content_->add<AdLayer>();
    }

    void addHeader() {
        auto title = content_->add<Group>({.y = head + 25});
        assetManager->getImageRectAdd(title, "shop3/shop_title");
        auto word = title->add<Text>({.x = 8, .y = -1},
            {.text = capitals(_S("leaderboard.chips")),
                .font = boldFont,
                .size = 17,
                .fill = walletGold,
                .shadow = 0.8});
        assetManager->getImageRectAdd(title, "shop3/ico_coin", {.x = word->x - word->width() / 2 - 10, .y = -1});
        balance_ = content_->add<Balance>({.x = -198, .y = head + 58});
    }

    // ---- what there is to buy

    void buildOffers() {
        std::string before = chosenProduct();  // the multiplier may change at any moment
        multiplier_ = dataManager->getPaymentMulti();
        offers_->clear();
        rows_.clear();
        tag_ = {};
        if (multiplier_ > 1) tag_ = offers_->add<MultiplierTag>({.x = cornerX, .y = cornerY}, {multiplier_});
        cards_->visible = !tag_ && dataManager->isFeatureEnabled("shopProductScratchcards");
        auto packs = dataManager->getShopProducts(storeManager->getStoreName());
        sortTableBy(packs, "amount", true);
        below_ = head + 76;
        for (auto& pack : packs) {
            auto row = offers_->add<ShopItem>({},
                {.pack = pack,
                    .row = int(rows_.size()) + 1,
                    .multiplier = multiplier_,
                    .onSelect = [this](ShopItem& row) { selected(row); }});
            row->y = below_ + row->rowHeight() / 2;
            below_ += row->rowHeight();
            rows_.push_back(row);
            bool isChosen = before.empty() ? row->isMostPopular() : row->getProductId() == before;
            if (!isChosen) continue;
            row->selectItem(true);
            selected(*row);
        }
        std::vector<std::string> products;
        for (auto& row : rows_) {
            products.push_back(row->getProductId());
            if (row->hasBadge()) row->toFront();  // it reaches over its neighbours
        }
        storeManager->loadAdditionalProducts(products, {});
    }

    std::string chosenProduct() const {
        auto row = std::ranges::find_if(rows_, [](auto& row) { return row->isSelected(); });
        return row == rows_.end() ? "" : (*row)->getProductId();
    }

    void selected(ShopItem& chosen) {
        for (auto& row : rows_)
            if (row->getProductId() != chosen.getProductId()) row->selectItem(false);
        updateScratchCardBonus(chosen);
    }

    // The corner has room for one thing.
    void updateScratchCardBonus(const ShopItem& chosen) {
        double cards = chosen.pack()["scratchcards"].number(0);
        cards_->visible = cards >= 1 && dataManager->isFeatureEnabled("shopProductScratchcards");
        tag_->visible = !cards_->visible;
        if (cards_->visible) cards_->show(cards);
    }

    void updateView() {
        balance_->update();
        if (dataManager->getPaymentMulti() != multiplier_) buildOffers();
    }

    void buy() {
        std::string product = chosenProduct();
        if (product.empty()) return;
        googleAnalyticsManager->trackProductClick(product, storeManager->getProductPriceRaw(product).text());
        storeManager->purchase({.product = product, .done = awaited([this](bool) { updateView(); })});
    }

    // ---- one after the other

    void enter(const Ref<Group>& freeChips, const Ref<Group>& buyButton) {
        Millis delay = 0ms;
        for (size_t i = 0; i < rows_.size(); ++i, delay += 80ms) drop(rows_[i], delay, i % 2 ? "" : "click_quiet");
        delay = 100ms * rows_.size();
        drop(freeChips, delay, "click_quiet");
        drop(buyButton, delay + 100ms, "pop1");
        from(buyButton, {.xScale = 0, .yScale = 0}, {.time = 500ms, .delay = delay + 100ms, .easing = outBack});
    }

    void drop(const Ref<Group>& part, Millis delay, const std::string& sound) {
        from(part, {.y = part->y - 25, .alpha = 0}, {.time = 500ms, .delay = delay, .easing = outBack});
        if (!sound.empty()) soundManager->playDelayedSound(sound, delay);
    }
};
const ViewModule<ShopLayer> module{"src.view.shop.layer"};
}  // namespace
