#pragma once
#include <optional>
#include <string>

#include "platform/scope.h"
#include "platform/value.h"

// Adverts that pay chips: the quiz and the game of two outside networks. The game service says when the next one may
// be paid, and none is offered before.
class AdManager : Scope {
public:
    AdManager();

    bool isKwizzAdReady();
    bool isWagawinReady();
    std::optional<double> getKwizzAdTotalRewardAmount() const { return kwizzAdTotalRewardAmount_; }
    // The one to offer in the lobby: "kwizzad" or "wagawin", drawn anew after each advert; "" = none.
    std::string getPreferredConstantAdNetwork();

    void startQuizAd(bool silent = false, const std::string& placement = "");
    void startWagawinAd(bool silent = false);
    void startRandomAd(const std::string& placement);  // without any the shop tells what else brings chips

private:
    struct Reward {
        double amount;
        std::string title, label, action;
    };
    void checkBookable();
    bool isAdFreePayUser() const;
    bool mayStart();
    void refuse(const std::string& network, bool silent) const;
    void claimed(const Value& answer, const Reward& reward);

    bool videoBookable_ = false, forceBookableCheck_ = true;
    double nextBookableCheck_ = 0;  // server time
    Millis throttledUntil_{0};
    std::optional<double> kwizzAdTotalRewardAmount_;
    std::string preferredNetwork_;
};
inline Service<AdManager> adManager;
