#include "src/manager/assetManager.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/view/eventsystem/big-winner/layerComponents/tableComponent.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The ladder of the big-winner event: how far the player is, and what the next steps pay.
class WinOverview : public Overlay {
    Ref<Group> layer_, panel_;
    Ref<Darkener> darkness_;
    Ref<TouchGroupButton> close_, button_;
    bool isLeft_ = false;

    void init(const Params&) override {
        auto& steps = bigWinnerManager->getServerData();
        if (!steps) return uiManager->hideOverlay();
        layer_ = root()->add<Group>(layoutManager->getCenter());
        darkness_ = layer_->add<Darkener>({.alpha = 0.8});
        darkness_->onTap = [this] { leave(); };
        panel_ = layer_->add<Group>();
        addHeadline();
        addTable(steps);
        addButtons();
        after(280ms, [] { soundManager->playSFX("bigwinner_info"); });
    }

    void addHeadline() {
        constexpr double y = -119, lineY = y + 24, drop = -80;
        auto headline = assetManager->getImageRectAdd(
            panel_, "bigwinner/headline_" + localizationManager->getLocaleShort(), {.y = y});
        from(headline, {.y = y + drop, .xScale = 0, .yScale = 0}, {.time = 300ms, .easing = outCirc});
        auto stroke = assetManager->getImageRectAdd(panel_, "bigwinner/headline_stroke", {.x = -5, .y = lineY});
        from(stroke, {.y = lineY + drop, .xScale = 0}, {.time = 350ms, .delay = 50ms, .easing = outCirc});
        // A spark runs along the line.
        for (auto& [art, x] : {std::pair{"bigwinner/headline_blob_trail", 118.}, {"bigwinner/headline_blob", 143.}}) {
            auto spark = assetManager->getImageRectAdd(panel_, art, {.x = -x, .y = lineY + drop, .alpha = 0});
            to(spark, {.y = lineY}, {.time = 350ms, .delay = 50ms, .easing = outCirc});
            to(spark, {.x = x, .alpha = 1}, {.delay = 100ms, .easing = outCirc});
        }
    }

    void addTable(const Value& steps) {
        auto table = panel_->add<WinnerTable>({}, {.steps = steps});
        unroll(table->tableLeft, -80, {.time = 400ms, .delay = 300ms, .easing = outCirc});
        unroll(table->tableRight, 80, {.time = 300ms, .delay = 400ms, .easing = outCirc});
        table->startIdle(700ms);
    }
    void unroll(const Ref<Group>& column, double from, const Motion& how) {
        Scope::from(column, {.x = column->x + from, .xScale = 0}, how);
    }

    void addButtons() {
        close_ = layer_->add<TouchGroupButton>(
            {.x = 200, .y = -115}, {.picture = "popup/btn_close", .onTap = [this] { leave(); }});
        button_ = layer_->add<TouchGroupButton>({.y = 105},
            {.picture = "bigwinner/button",
                .label = {.text = capitals(_S("bigwinner.winlayer_button")),
                    .font = boldFont,
                    .size = 13,
                    .fit = 90,
                    .outline = 1},
                .labelAt = {.y = -1.5},
                .onTap = [this] { leave(); }});
        for (auto& button : {close_, button_})
            from(button, {.xScale = 0, .yScale = 0}, {.time = 300ms, .delay = 250ms, .easing = outBack});
    }

    void leave() {
        if (std::exchange(isLeft_, true)) return;
        for (auto& button : {close_, button_})
            to(button, {.xScale = 0.01, .yScale = 0.01, .alpha = 0}, {.time = 250ms, .easing = outQuad});
        to(panel_, {.y = 20, .xScale = 0.01, .alpha = 0}, {.time = 250ms});
        to(darkness_, {.alpha = 0}, {.time = 250ms, .onComplete = [] { uiManager->hideOverlay(); }});
    }
};
const ViewModule<WinOverview> module{"src.view.eventsystem.big-winner.winOverview"};
}  // namespace
