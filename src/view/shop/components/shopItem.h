#pragma once
#include "platform/display.h"
#include "platform/value.h"

// One chip package: what it brings, with its bonus or the player's own one, and its price. A tap selects it.
class ShopItem : public Widget {
public:
    struct Options {
        Value pack;             // {id, amount, bonus, popular, scratchcards}
        int row = 1;            // 1 at the top
        double multiplier = 0;  // of every purchase of this player
        Callback<ShopItem&> onSelect = {};
    };
    ShopItem() = default;
    explicit ShopItem(const Options& o);

    const Value& pack() const { return pack_; }
    std::string getProductId() const { return pack_["id"].text(); }
    bool hasBadge() const;
    bool isMostPopular() const { return pack_["popular"] == 1; }
    bool isSelected() const { return isSelected_; }
    void selectItem(bool on);
    void showPrice();  // again, when the store has told it
    double rowHeight() const { return selectedGround_->height(); }

private:
    void addAmounts(const Options& o);
    void addPrice();
    void addBadge();
    void showColors();

    Value pack_;
    bool isSelected_ = false;
    Ref<Image> selectedGround_, ground_;
    Ref<Text> before_, plus_, after_, price_;
    Ref<Group> cards_;
};
