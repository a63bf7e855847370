#include "src/view/scenes/lobby/freespinBadge.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"

FreespinBadge::FreespinBadge(const Options& spins) : spins_(spins) {
    insert(assetManager->getImageRect("lobby/display_freespin"));
    text_ = add<Text>({}, {.font = boldFont, .size = 7.5, .fit = 84});
    show(spins.game == 0);
}

void FreespinBadge::showNext() {
    // A single spin has been told of once.
    double other = showsPublisher_ ? spins_.game : spins_.publisher;
    if (other > 1) show(!showsPublisher_);
}

void FreespinBadge::show(bool publisher) {
    showsPublisher_ = publisher;
    text_->text = publisher ? "+" + numberText(spins_.publisher) + " " + capitals(spins_.byPublisher)
                            : numberText(spins_.game) + "x " + _S("freespins.freespin");
    text_->fill = {hex2rgb("d8d8d8"), hex2rgb(publisher ? "af3982" : "aac528")};
}
