#include "src/view/scenes/lobby/gameIconJackpot.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/remoteSourceImage.h"

struct GameIconJackpot::Look {
    struct Picture {
        const char* name;
        double width, height, y;
    } picture;
    const char *back, *front;  // of the panel
    double panelY;             // of its front
    struct Line {
        double y, width;
    };
    std::vector<Line> amounts;
    Point lights;     // their distance from the middle, and how far down
    double playSize;  // of the play button; 0: none
    Places places;
};

// In the order of the kinds.
const GameIconJackpot::Look GameIconJackpot::looks[] = {
    {{"thumbnail", 90, 90, -14},
     "jackpot/jackpot_thumbnail",
     "",
     0,
     {{41.5, 88}},
     {49.5, -3},
     0,
     {{-46, -46}, 55, 0, true}},
    {{"jackpot_tower", 110, 205, -7},
     "jackpot/triple_jackpot_bottom",
     "jackpot/triple_jackpot_top",
     56,
     {{-28, 88}, {0, 85}, {28, 84}},
     {50, 56},
     1,
     {{-49, -103}, 10, -52, false}},
    {{"jackpot_tower", 110, 205, -7},
     "jackpot/triple_jackpot_bottom",
     "lobby/prizepot_display",
     56,
     {},
     {50, 56},
     0.8,
     {{-49, -103}, 10, -52, true}},
};

GameIconJackpot::GameIconJackpot(const Value& game, Kind kind) : GameIcon(game), look_(&looks[kind]) {
    if (kind != single) itemHeight = GamesListLayout::tallIcon;
}

GameIcon::Places GameIconJackpot::places() const { return look_->places; }

void GameIconJackpot::buildFace() {
    face_->insert(assetManager->getImageRect(look_->back));
    auto& picture = look_->picture;
    face_->add<GamePicture>({.y = picture.y},
                            {.game = game_, .picture = picture.name, .width = picture.width, .height = picture.height});
    auto panel = face_->add<Group>({.y = look_->panelY});
    bool isPrize = look_->amounts.empty();
    if (*look_->front) panel->insert(assetManager->getImageRect(look_->front));
    if (isPrize) addPrize(panel);
    for (auto& line : look_->amounts)
        lines_.push_back(panel->add<Text>(
            {.y = line.y}, {.font = uiManager->getLEDFont(), .fill = {hex2rgb("e6e6e6"), hex2rgb("ffcd48")}}));
    addLights();
    if (!isPrize) assetManager->getImageRectAdd(face_, "jackpot/jackpot_badge", {.y = -itemHeight / 2 + 5});
    if (look_->playSize) play_ = assetManager->getImageRectAdd(face_, "lobby/play_btn", {.y = 108});
}

void GameIconJackpot::addPrize(const Ref<Group>& panel) {
    Value jackpot = game_["jackpots"][0];
    panel->add<RemoteSourceImage>(
        {.y = -7, .xScale = 0.6, .yScale = 0.6},
        {.url = "prizes/" + jackpot["prize"].text() + "/prize_small" + assetManager->getImageSuffix() + ".png",
         .cdn = true,
         .width = 105,
         .height = 105});
    panel->add<Text>({.y = 33.5}, {.text = jackpot["prizeTitle"].text(),
                                   .font = uiManager->getLEDFont(),
                                   .size = 10,
                                   .fill = {hex2rgb("e6e6e6"), hex2rgb("ffcd48")}});
}

void GameIconJackpot::addLights() {
    for (int i = 0; i < 2; ++i) {
        lights_[i] = face_->add<Group>({.alpha = i ? 0. : 1.});
        for (int side : {-1, 1})
            assetManager->getImageRectAdd(lights_[i], i ? "jackpot/light_02" : "jackpot/light_01",
                                          {.x = side * look_->lights.x, .y = look_->lights.y, .xScale = -side});
    }
}

void GameIconJackpot::startEffects() {
    flash(0);
    if (!lines_.empty()) showAmounts();
    if (play_) pulse();
}

void GameIconJackpot::flash(int lights) {
    lights_[lights]->alpha = 1;
    effects_.to(lights_[lights], {.alpha = 0},
                {.time = 150ms, .delay = 500ms, .onComplete = [this, lights] { flash(1 - lights); }});
}

void GameIconJackpot::pulse() {
    double size = look_->playSize;
    effects_.to(play_, {.xScale = size + 0.1, .yScale = size + 0.1},
                {.time = 500ms, .onComplete = [this, size] {
                     effects_.to(play_, {.xScale = size, .yScale = size},
                                 {.time = 1000ms, .onComplete = [this] { pulse(); }});
                 }});
}

// The amounts creep upwards until the next news of them. The game's record keeps them for everybody.
void GameIconJackpot::showAmounts() {
    write([](const Value& jackpot) { return formatNumber(jackpot["amount"]); });
    Value jackpots = game_["jackpots"];
    for (size_t i = 0; i < lines_.size(); ++i) {
        Value jackpot = jackpots[i];
        jackpot.set("amount", jackpot["amount"].number(0) + jackpot["minBetAmount"].number(0) * randomly->part());
    }
    effects_.after(5000ms, [this] { write([](const Value&) { return "MIN BET"; }); });
    effects_.after(6000ms,
                   [this] { write([](const Value& jackpot) { return formatNumber(jackpot["minBetAmount"]); }); });
    effects_.after(9000ms, [this] { showAmounts(); });
}

void GameIconJackpot::write(const std::function<std::string(const Value& jackpot)>& text) {
    for (size_t i = 0; i < lines_.size(); ++i) {
        lines_[i]->text = text(game_["jackpots"][i]);
        lines_[i]->size = 14;
        scaleText(lines_[i], look_->amounts[i].width, true);
    }
}
