#include <cmath>

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/silverToGold.h"

namespace {
// Tells what can be won before a jackpot game starts. The game starts when the player has closed it.
class JackpotInfo : public Overlay, public TakesBackKey {
    std::string game_;

    void onBackKey() override { play(); }
    void play() {
        std::string game = game_;
        uiManager->hideOverlay();
        gameManager->_startGame(game);
    }

protected:
    Ref<Group> layer_;

    void begin(const std::string& frame, const Place& where) {
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>({}, {.alpha = 0.7});
        assetManager->getImageRectAdd(layer_, frame, where);
    }

    void addPicture(const Value& about, const Place& where) {
        game_ = about["game"].text();
        Value game = dataManager->getGameBySlug(game_);
        layer_->add<GamePicture>(where, {.game = game ? game : Value{{"slug", game_}}});
    }

    void addLights(double x, double y) {
        std::array<Ref<Group>, 2> lights;
        for (int i = 0; i < 2; ++i) {
            lights[i] = layer_->add<Group>({.y = y, .visible = i == 0});
            for (int side : {-1, 1})
                assetManager->getImageRectAdd(lights[i], "jackpot/prizepot-layer-lights-" + std::to_string(i + 1),
                    {.x = side * x, .xScale = -side});
        }
        every(1000ms, [lights] {
            for (auto& half : lights) half->visible = !half->visible;
        });
    }

    void addPlayButton(double y) {
        layer_->add<GenericButton>({.y = y},
            {.label = _S("jackpot.button_playnow"),
                .width = 130,
                .height = 43,
                .onTap = [this] { play(); },
                .fontSize = 12});
    }

    Ref<Text> addAmount(double y, double size, const std::string& text) {
        return layer_->add<Text>(
            {.y = y}, {.text = text, .font = ledFont, .size = size, .fit = 220, .fill = silverToGold});
    }

    void addLine(double y, double size, const std::string& text) {
        layer_->add<Text>({.y = y},
            {.text = text, .font = boldFont, .size = size, .width = 190, .align = Align::center, .shadow = 0.8});
    }

    void addHeadline(double y, const std::string& text) {
        Text::Options look{.text = text,
            .font = boldFont,
            .size = 20,
            .fill = {white, hex2rgb("ffd98a")},
            .width = 220,
            .align = Align::center};
        layer_->insert(createGlowText(look, Fill{hex2rgb("7a0a2a")}))->y = y;
    }
};

// One jackpot, or a real prize.
class SingleInfo : public JackpotInfo {
    double amount_ = 0;
    Ref<Text> ticker_;

    void init(const Params& params) override {
        auto& about = params.as<Value>();
        begin("jackpot/prizepot-layer", {});
        addLights(137, -60);
        about["prize"] ? addPrize(about) : addJackpot(about);
        if (about["style"] == "prizepot") {
            addLine(34, 10, _S("jackpot.higherbethigherwin"));  // of two lines
            addHeadline(72, _S("jackpot.prizepot_everyspinwin"));
        } else {
            addLine(30, 10, _S("jackpot.betminimuminfo"));
            addHeadline(52, formatNumber(about["minbet"]) + " " + capitals(_S("topbar.label_chips")));
            addLine(80, 10, _S("jackpot.higherbethigherwin"));
        }
        addPlayButton(125);
    }

    void addPrize(const Value& about) {
        addPicture(about, {.y = -120, .xScale = 0.62, .yScale = 0.62});
        layer_->add<RemoteSourceImage>({.y = -54, .xScale = 0.85, .yScale = 0.85},
            {.art = "prizes/" + about["prize"].text() + "/prize_small", .width = 85, .height = 85});
        addAmount(-6.5, 18, about["title"].text());
    }

    void addJackpot(const Value& about) {
        addPicture(about, {.y = -80});
        amount_ = about["amount"].number(0);
        ticker_ = addAmount(-6.5, 23, "");
        tick();
    }

    void tick() {
        amount_ = std::round(amount_ + randomly->between(10, 1000));
        ticker_->text = formatNumber(amount_);
        after(Millis(randomly->whole(1200, 3200)), [this] { tick(); });
    }
};
const ViewModule<SingleInfo> single{"src.view.jackpot.info"};

class TripleInfo : public JackpotInfo {
    struct Tier {
        double size, y, betSize, betY;
        double part, most;  // it grows by one to this many such parts of it
        double amount = 0;
        Ref<Text> ticker = {};
    };
    Tier tiers_[3] = {{23, -35, 10, -16, 1e6, 2}, {18, 24, 9, 39, 1e6, 2}, {16, 79, 8, 94, 1e5, 4}};

    void init(const Params& params) override {
        auto& about = params.as<Value>();
        begin("jackpot/jackpot-tower-start", {.x = -10, .y = -10});
        for (int i = 0; i < 3; ++i) {
            Tier& tier = tiers_[i];
            std::string number = std::to_string(i + 1);
            tier.amount = about["amount" + number].number(0);
            tier.ticker = addAmount(tier.y, tier.size, formatNumber(tier.amount));
            addLine(
                tier.betY, tier.betSize, _S("jackpot.betminimuminfo") + " " + formatNumber(about["minbet" + number]));
        }
        addLights(139, -92);
        addPicture(about, {.y = -109, .xScale = 84. / 110, .yScale = 84. / 110});
        addPlayButton(135);
        tickLater();
    }

    void tickLater() {
        after(Millis(randomly->whole(1400, 3200)), [this] {
            for (auto& tier : tiers_) {
                double step = tier.amount / tier.part;
                tier.amount = std::round(tier.amount + randomly->whole(int(step), int(tier.most * step)));
                tier.ticker->text = formatNumber(tier.amount);
            }
            tickLater();
        });
    }
};
const ViewModule<TripleInfo> triple{"src.view.jackpot.info_triple"};
}  // namespace
