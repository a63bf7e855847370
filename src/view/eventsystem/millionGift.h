#pragma once
#include "src/manager/view.h"
#include "src/view/ui/coinStackLayer.h"

// A gift of a million chips, which are in the wallet already. What the bars show waits until they have been collected,
// or until the player closes the show.
class MillionGift : public Overlay {
protected:
    static constexpr double chips = 1'000'000;
    virtual std::vector<std::string> pictures() const = 0;  // on the content network; the show waits for them
    virtual void show() = 0;                                // in the middle of the screen
    static std::string headline(const std::string& season);

private:
    void init(const Params&) final;
};
