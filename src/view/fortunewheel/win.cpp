#include "platform/alert.h"
#include "platform/textField.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/fortunewheel/chips_win.h"
#include "src/view/realprizewon/addressForm.h"
#include "src/view/realprizewon/prizeCard.h"
#include "src/view/ui/closeButton.h"
#include "src/view/ui/touchButtons.h"

namespace {
const Fill gold{white, {1, 0.82, 0.35}};
std::string text(const std::string& key) { return _S("fortunewheel." + key); }

// The wheel has given a real prize: the player says where to send it, or takes the chips that are offered in its place.
// What he leaves undecided is asked again after the next login.
class WheelWin : public Overlay, public OutlastsAbsence {
    Value prize_;
    Ref<Text> heading_;
    Ref<Group> panel_, card_;
    Ref<AddressForm> form_;
    bool isTaken_ = false;  // the chips

    void init(const Params& params) override {
        auto& about = params.as<RealPrizeLayerParamsVO>();
        onEnd(about.closeCallback);
        prize_ = about.prizepot;
        if (prize_["winningId"].number(0) <= 0) return uiManager->hideOverlay();
        layer_ = root()->add<Group>(layoutManager->getCenter());
        addGround();
        addHeading();
        card_ = layer_->add<PrizeCard>({.y = 92 - height() / 2}, {.prize = prize_});
        panel_ = layer_->add<Group>();
        hasChips() ? addChoice() : addPrizeButton(190);
        addCloseButton(layer_);
    }

    static double height() { return layoutManager->getHeight(); }
    bool hasChips() const { return prize_["altChips"].number(0) > 0; }

    void addGround() {
        assetManager->getImageRectAdd(layer_, "puzzle_wheel/pw_bg", {.xScale = 2, .yScale = 2});
        auto veil = layer_->add<Shape>({.alpha = 0.85},
            {.width = layoutManager->getActualSize().width,
                .height = layoutManager->getActualSize().height,
                .fill = {hex2rgb("1c0830"), hex2rgb("4a1466")}});
        veil->swallowTouches();
        veil->onTap = [] { keyboard->focus({}); };
    }

    void addHeading() {
        double y = 20 - height() / 2;
        assetManager->getImageRectAdd(layer_, "puzzle_wheel/pw_yelglow", {.y = y, .xScale = 2});
        heading_ = layer_->add<Text>({.y = y},
            {.text = capitals(text("your_win")),
                .font = boldFont,
                .size = 22,
                .fit = 360,
                .fill = gold,
                .shadow = 0.8});
    }

    // ---- the choice

    void addButton(double y, const char* icon, const char* label, Callback<> onTap) {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, "puzzle_wheel/pw_btn_blue");
        assetManager->getImageRectAdd(face, icon, {.x = -80, .y = -1});
        face->add<Text>({.x = 12, .y = -1}, {.text = text(label), .size = 12, .fit = 150, .shadow = 0.6});
        panel_->add<TouchGroupButton>({.y = y - height() / 2}, {.display = face, .onTap = std::move(onTap)});
    }

    void addPrizeButton(double y) {
        addButton(y, "puzzle_wheel/pw_gift_btn_icon", "win_layer_choose_prize", [this] { takePrize(); });
    }

    void addChoice() {
        double top = -height() / 2;
        addPrizeButton(170);
        assetManager->getImageRectAdd(panel_, "settings/bar_2_landscape", {.y = top + 194, .xScale = 0.8});
        panel_->add<Text>({.y = top + 205}, {.text = text("win_layer_choose"), .size = 10, .fit = 360, .shadow = 0.8});
        auto chips = panel_->add<Text>({.x = 14, .y = top + 228},
            {.text = formatNumber(prize_["altChips"]), .font = boldFont, .size = 32, .fill = gold, .shadow = 0.8});
        assetManager->getImageRectAdd(
            panel_, "puzzle_wheel/pw_coin_btn_icon", {.x = -chips->width() / 2 - 4, .y = chips->y});
        panel_->add<Text>({.y = top + 253}, {.text = text("win_layer_renounce"), .size = 9, .fit = 400, .shadow = 0.8});
        addButton(281, "puzzle_wheel/pw_coin_btn_icon", "win_layer_choose_chips", [this] { takeChips(); });
    }

    void moveOut(const Ref<Group>& part) {
        to(part, {.y = part->y - height()},
            {.time = 400ms, .easing = outSine, .onComplete = [part] { part->removeSelf(); }});
    }

    void congratulate() {
        heading_->text = capitals(text("win_layer_congrats"));
        moveOut(panel_);
    }

    // ---- the prize

    void takePrize() {
        if (isTaken_ || form_) return;  // tapped twice
        congratulate();
        form_ = layer_->add<AddressForm>({.x = -80, .y = 2 * height()},
            {.prize = {{"id", prize_["winningId"]}, {"winningId", prize_["winningId"]}}, .onSent = thanks()});
        to(form_, {.y = height() / 2 - 148}, {.time = 600ms, .easing = outSine});
    }

    Callback<> thanks() {
        Callback<> leave = owned([] { uiManager->hideOverlay(); });
        return [leave] {
            alert(text("successfully_sent"), text("successfully_sent_desc"), {_S("div.label_ok")});
            leave();
        };
    }

    // ---- the chips

    void takeChips() {
        if (std::exchange(isTaken_, true)) return;  // tapped twice
        double chips = prize_["altChips"].number(0);
        auto tell = awaited([=, this, bars = connectionManager->holdBars()](bool paid) {
            if (!paid) {
                uiManager->tellRefusal();
                return uiManager->hideOverlay();
            }
            congratulate();
            moveOut(card_);
            after(400ms, [=, this, bars = bars] { celebrate(chips); });
        });
        connectionManager->getAlternateChips(chips, tell, prize_["winningId"]);
    }

    virtual void celebrate(double chips) = 0;

protected:
    Ref<Group> layer_;
};

class ClassicWin : public WheelWin {
    void celebrate(double chips) override {
        layer_->add<GenieChips>({}, {.amount = chips, .onDone = [] { uiManager->hideOverlay(); }});
    }
};
const ViewModule<ClassicWin> classic{"src.view.fortunewheel.win"};

class PrizeGroupWin : public WheelWin {
    void celebrate(double chips) override {
        uiManager->showOverlay("src.view.fortunewheel3.altchipswin", chips, {.force = true});
    }
};
const ViewModule<PrizeGroupWin> prizeGroup{"src.view.fortunewheel3.win"};
}  // namespace
