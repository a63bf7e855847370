#pragma once
#include <array>
#include <optional>
#include <string>

#include "platform/scope.h"
#include "platform/value.h"
#include "src/utils/tables.h"

// The multiplier wheel. The game service offers one with an amount of chips, the player buys its spin, and the service
// draws how many times the amount it pays.
class MultiWheelManager : Scope {
    static constexpr std::array kinds{"high", "small", "jackpot", "small", "med", "small", "high", "small", "jackpot",
        "small", "med", "small"};  // clockwise from the top

public:
    MultiWheelManager();
    void getSpinsFromServerInfo();
    void updateWheelData(const Value& wheel);  // what the service says of it, asked or not
    // The wheel, or a banner that asks whether to open it; none: as the service wishes.
    void showMultiWheelOverlay(std::optional<bool> withBanner = {});
    void removeCurrentWheelInfo() { wheel_ = {}; }
    Listeners<> updates;

    bool hasMultiWheelData() const { return bool(wheel_); }
    bool haveToBuy() const { return is("NEW"); }
    bool canSpin() const { return is("BOUGHT"); }
    bool canCollectReward() const { return is("USED"); }
    bool isClaimed() const { return is("CLAIMED"); }

    static const auto& getMultiWheelValues() { return kinds; }
    using Multipliers = std::array<double, kinds.size()>;
    const Multipliers& getMultiplierValues() const { return multipliers_; }  // of these fields
    double getMinMultiplierValue() const { return *getTableMinValue(multipliers_); }
    double getMaxMultiplierValue() const { return *getTableMaxValue(multipliers_); }
    double getChipAmount() const { return wheel_["amount"].number(0); }
    double getMaxWinChance() const { return getMaxMultiplierValue() * getChipAmount(); }
    double getSpinWinMulti() const { return wheel_["multiplier"].number(0); }
    double getWinAmount() const { return getSpinWinMulti() * getChipAmount(); }
    std::string getSpinBuyPrice() const;

    void purchaseSpin(Callback<bool /*bought*/> done);
    void spinWheel(Callback<> answered);       // whatever the service has said
    void claimSpinReward(Callback<> refused);  // nothing was paid
    // The banner for a spin that is paid for but not collected, as soon as the lobby has stood free for a while.
    void remindOfSpin(Millis free = {});

private:
    bool is(const char* status) const { return wheel_["status"] == status; }
    bool isShown() const;  // the wheel or its banner
    std::string getShopId() const;
    void placeMultipliers();
    void take(const Value& answer);
    void announce();
    void makeRoom(bool isWanted);
    void open(bool isWanted);

    Value wheel_;   // {id, status, amount, multipliers, multiplier, shopItemSlug, showNotification}
    Value newest_;  // what is known of the last one, also when the player has put it away
    long reminder_ = 0;
    Multipliers multipliers_{};
    bool isOpening_ = false;
};
inline Service<MultiWheelManager> multiWheelManager;
