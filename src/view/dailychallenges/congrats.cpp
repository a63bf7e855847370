#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/dailychallenges/rewardIcon.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// A prize of the daily challenges in a golden frame: {name, slug, bonusAmount}. Its chips fly into the wallet.
class Congratulation : public Overlay {
    Ref<AnimatedCoinStackLayer> stacks_;

    void init(const Params& params) override {
        auto& prize = params.as<Value>();
        auto header = std::make_shared<Group>();
        stacks_ = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = Ref<Group>(header),
                .bonusChips = prize["bonusAmount"].number(0),
                .headerBelowScore = true,
                .look = CoinStackLayerOptionsVO::dailyChallenge,
                .prizeTitle = prize["name"].text(),
                .prizeSlug = prize["slug"].text(),
                .onStackMovedToWallet = [this] { leave(); }});
        show(header, prize["slug"].text());
        onEnd([] {
            if (connectionManager->isUserLoggedIn()) findPrize();
        });
    }

    void show(const Ref<Group>& header, const std::string& kind) {
        header->y = 300;
        header->xScale = header->yScale = 0.3;
        to(header, {.y = 8, .xScale = 1, .yScale = 1}, {.time = 600ms, .easing = outBack});

        auto swelling = header->add<Group>();
        to(swelling, {.xScale = 1.2, .yScale = 1.2}, {.time = 300ms, .delay = 400ms, .easing = inBack});
        to(swelling, {.xScale = 1, .yScale = 1}, {.time = 800ms, .delay = 900ms, .easing = outBack});

        auto framed = swelling->add<Group>({.y = -40});
        framed->add<Shape>({.y = 10}, {.width = 68, .height = 68, .fill = {hex2rgb("3f7bff"), hex2rgb("101c5a")}});
        assetManager->getImageRectAdd(framed, "dailychallenge/itemframe", {.y = 10, .xScale = 0.8, .yScale = 0.8});
        framed->insert(buildRewardIcon(kind, {.y = 10, .rotation = 4}));
        to(framed, {.y = 0}, {.time = 700ms, .easing = inQuad});
        to(framed, {.xScale = 1.5, .yScale = 1.5}, {.time = 500ms, .easing = outExpo});
        to(framed, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 500ms, .easing = inBack});
    }

    void leave() {
        stacks_->fadeOut([] { uiManager->hideOverlay(); });
    }

    // There may be one to claim that is no chips. Here it has other names than on the wheel.
    static void findPrize() {
        connectionManager->findPrizes([](const Value& answer) {
            if (!answer["open"]) return;
            Value prize = answer["open"].copy();
            for (auto* name : {"slug", "prize"}) prize.set(name, prize["prizeSlug"]);
            uiManager->checkAndOpenRealPrizeLayer({.prizepot = prize.set("winningId", prize["id"])});
        });
    }
};
const ViewModule<Congratulation> module{"src.view.dailychallenges.congrats"};
}  // namespace
