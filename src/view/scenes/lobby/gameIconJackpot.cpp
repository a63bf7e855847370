#include "src/view/scenes/lobby/gameIconJackpot.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/utils/format.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/silverToGold.h"

namespace {
constexpr double panelY = 56;  // the middle of a tower's panel
}

struct GameIconJackpot::Look {
    struct Picture {
        const char* name;
        double width, height, y;
    } picture;
    const char *back, *front = "";  // of the panel
    struct Line {
        double y, width;
    };
    std::vector<Line> amounts = {};
    Point lights;         // their distance from the middle, and how far down
    double playSize = 0;  // of the play button; 0: none
    Places places;
};

// In the order of the kinds.
const GameIconJackpot::Look GameIconJackpot::looks[] = {
    {.picture = {"thumbnail", 90, 90, -14},
        .back = "jackpot/jackpot_thumbnail",
        .amounts = {{41.5, 80}},
        .lights = {49.5, -3},
        .places = {.freeSpins = 55, .padlock = -17, .cornerForPublisher = true}},
    {.picture = {"jackpot_tower", 110, 205, -7},
        .back = "jackpot/triple_jackpot_bottom",
        .front = "jackpot/triple_jackpot_top",
        .amounts = {{28, 80}, {56, 80}, {84, 80}},
        .lights = {50, 56},
        .playSize = 1,
        .places = {.corner = {-49, -103}, .freeSpins = 10, .lock = -48.5, .lockHeight = 121}},
    {.picture = {"jackpot_tower", 110, 205, -7},
        .back = "jackpot/triple_jackpot_bottom",
        .front = "lobby/prizepot_display",
        .lights = {50, 56},
        .playSize = 0.8,
        .places =
            {.corner = {-49, -103}, .freeSpins = 10, .lock = -48.5, .lockHeight = 121, .cornerForPublisher = true}},
};

GameIconJackpot::GameIconJackpot(const Value& game, Kind kind) : GameIcon(game), look_(&looks[kind]) {
    if (kind != single) itemHeight = GamesListLayout::tallIcon;
}

GameIcon::Places GameIconJackpot::places() const { return look_->places; }
bool GameIconJackpot::isPrize() const { return look_->amounts.empty(); }

void GameIconJackpot::buildFace() {
    Value jackpots = game_["jackpots"];  // each line needs one
    while (jackpots.size() < look_->amounts.size()) jackpots.add(jackpots[0]);

    face_->insert(assetManager->getImageRect(look_->back));
    auto& picture = look_->picture;
    face_->add<GamePicture>(
        {.y = picture.y}, {.game = game_, .picture = picture.name, .width = picture.width, .height = picture.height});
    if (*look_->front) assetManager->getImageRectAdd(face_, look_->front, {.y = panelY});
    if (isPrize()) addPrize();
    bool isNarrow = look_ == &looks[single] && dataManager->getBundleName() == "quintrel";
    for (auto& line : look_->amounts)
        lines_.push_back(face_->add<Text>(
            {.y = line.y}, {.font = ledFont, .size = 14, .fit = isNarrow ? 55 : line.width, .fill = silverToGold}));
    addLights();
    if (!isPrize()) assetManager->getImageRectAdd(face_, "jackpot/jackpot_badge", {.y = -itemHeight / 2 + 5});
    if (look_->playSize) play_ = assetManager->getImageRectAdd(face_, "lobby/play_btn", {.y = 108});
}

void GameIconJackpot::addPrize() {
    face_->add<RemoteSourceImage>({.y = panelY - 7, .xScale = 0.6, .yScale = 0.6},
        {.art = "prizes/" + game_["jackpots"][0]["prize"].text() + "/prize_small", .width = 105, .height = 105});
    prizeName_ = face_->add<Text>({.y = panelY + 33.5}, {.font = ledFont, .size = 10, .fit = 80, .fill = silverToGold});
}

void GameIconJackpot::refresh() {
    GameIcon::refresh();
    prizeName_->text = game_["jackpots"][0]["prizeTitle"].text();
}

void GameIconJackpot::addLights() {
    for (int i = 0; i < 2; ++i) {
        lights_[i] = face_->add<Group>({.alpha = i ? 0. : 1.});
        for (int side : {-1, 1})
            assetManager->getImageRectAdd(lights_[i], i ? "jackpot/light_02" : "jackpot/light_01",
                {.x = side * look_->lights.x, .y = look_->lights.y, .xScale = -side});
        if (isPrize())
            assetManager->getImageRectAdd(
                lights_[i], i ? "lobby/prizepot_lights_01" : "lobby/prizepot_lights_02", {.y = panelY});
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
             effects_.to(play_, {.xScale = size, .yScale = size}, {.time = 1000ms, .onComplete = [this] { pulse(); }});
         }});
}

// The amounts creep upwards until the next news of them. The game's record keeps them for everybody.
void GameIconJackpot::showAmounts() {
    write([](const Value& jackpot) { return formatNumber(jackpot["amount"]); });
    effects_.after(5000ms, [this] {
        write([](const Value&) { return "MIN BET"; });
        Value jackpots = game_["jackpots"];
        for (size_t i = 0; i < lines_.size(); ++i) {
            Value jackpot = jackpots[i];
            double more = jackpot["minBetAmount"].number(0) * randomly->part();
            for (auto* count : {"amount", "ahead"}) jackpot.set(count, jackpot[count].number(0) + more);
        }
    });
    effects_.after(
        6000ms, [this] { write([](const Value& jackpot) { return formatNumber(jackpot["minBetAmount"]); }); });
    effects_.after(9000ms, [this] { showAmounts(); });
}

void GameIconJackpot::write(const std::function<std::string(const Value& jackpot)>& text) {
    for (size_t i = 0; i < lines_.size(); ++i) lines_[i]->text = text(game_["jackpots"][i]);
}
