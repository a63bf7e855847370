#include "src/view/levelup/cards.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/multiplierSign.h"

namespace {
struct Look {
    const char *picture, *title, *title2;  // one line: in capitals
    const char *tint, *ink;                // of the title's feet; of the value
    double width = 76;                     // for the title
};
constexpr Look chipBonus{"bonus", "chipbonus1", "chipbonus2", "f2cf85", "453519"},
    socialBonus{"fb", "fbbonus1", nullptr, "9fd0ff", "1c3560", 70},
    lockedBonus{"fb_lock", "fbbonus1_lock", nullptr, "8d8799", "45404f", 70},
    magicBonus{"magic", "magicbonus1", "magicbonus2", "dcb0ff", "4a2070"},
    maxBet{"maxbet", "maxbet1", "maxbet2", "ffb4a4", "6a1a1a"},
    chat{"chat", "chat_title", nullptr, "b8f0a0", "1e4a10", 60},
    journey{"journey", "journey_title", nullptr, "ffd9a0", "", 65},
    newGame{"newgame", "newgame1", "newgame2", "a0f0e0", "", 54};

Ref<RewardCard> makeCard(const Look& look, const std::string& value = "") {
    Ref<RewardCard> card = std::make_shared<RewardCard>(RewardCard::Options{
        .picture = std::string("levelup/card_") + look.picture, .value = value, .valueColor = hex2rgb(look.ink)});
    auto line = [&](const char* key, double y) {
        std::string text = _S(std::string("levelup.card_") + key);
        card->addTitle(
            {.text = look.title2 ? text : capitals(text), .y = y, .width = look.width, .tint = hex2rgb(look.tint)});
    };
    line(look.title, look.title2 ? 104 : 97);
    if (look.title2) line(look.title2, 91);
    return card;
}

// None when this app does not offer the game.
Ref<RewardCard> makeGameCard(const std::string& slug) {
    Value game = dataManager->getGameBySlug(slug);
    if (!game) return {};
    auto card = makeCard(newGame);
    card->addGame(game, 46);
    return card;
}

// Premium opens some games before their level, and others are for premium players only.
bool opensByLevel(const std::string& slug) {
    bool isForPremium = dataManager->getGameBySlug(slug)["mobile"]["isPremium"].isTrue();
    return !gameManager->isOpenedByPremium(slug) && (dataManager->isPremium() || !isForPremium);
}

bool opensJourney(double level) {
    auto access = dataManager->getConfigValueSave("journey_access_level").number();
    return access && *access == level && dataManager->isJourneyEnabled();
}
}  // namespace

LevelUpCards::LevelUpCards(const Options& o) : levelUp_(o.levelUp) {
    addRewards(o.levelUp["rewards"], o.levelUp["changes"]["current"]);
    for (auto& slug : o.levelUp["rewards"]["games"].items())
        if (auto card = makeGameCard(slug.text())) hand_.push_back({card});
    for (auto& [card, home, isJourney] : hand_) insert(card)->visible = false;
    double narrower = 8 * std::max(0., double(hand_.size()) - 5);
    for (size_t i = 0; hand_.size() > 2 && i + 1 < hand_.size(); ++i) hand_[i].card->makeRoom(narrower);
}

void LevelUpCards::addRewards(const Value& rewards, const Value& changes) {
    constexpr double wallet = -110;
    double level = levelUp_["newLevel"].number(0);
    bool isLinked = dataManager->isFacebookUser(), times = isMultiplied(levelUp_);
    if (Value chips = times ? Value(rewards["eventCoins"].number(0)) : rewards["coins"]) {
        hand_.push_back({makeCard(chipBonus, formatNumber(chips)), wallet});
        auto sign = times ? hand_.back().card->insert(buildMultiplier(levelUp_["event"]["multiplier"].number(0)))
                          : Ref<Group>();
        sign->x = -36, sign->y = -125;
        sign->xScale = sign->yScale = 0.37;
    }
    if (Value chips = rewards["facebookBonus"])
        hand_.push_back({makeCard(isLinked ? socialBonus : lockedBonus, formatNumber(chips)),
            isLinked ? std::optional(wallet) : std::nullopt});
    if (Value chips = changes["wheelBonus"])
        hand_.push_back({makeCard(magicBonus, formatNumber(chips)),
            dataManager->magicBonusBottomBarEnabled() ? std::nullopt
                                                      : std::optional(0.465 * layoutManager->getWidth())});
    if (double percent = changes["maxBet"].number(0)) hand_.push_back({makeCard(maxBet, "+" + percentText(percent))});
    if (level == 5)
        hand_.push_back({makeCard(chat, _S("levelup.card_chat_value"))});
    else if (opensJourney(level))
        hand_.push_back({makeCard(journey), 100, true});
}

void LevelUpCards::deal(Callback<> done) { dealFrom(0, std::move(done)); }

void LevelUpCards::dealFrom(size_t i, Callback<> done) {
    int count = int(hand_.size());
    bool isLast = int(i) + 1 >= count;
    after(paced(!isLast && hand_[i].isJourney ? 800ms : 500ms), [=, this] { isLast ? done() : dealFrom(i + 1, done); });
    if (!count) return;
    double step =
        int(i) + 2 - (count < 3 ? count + 1 : count);  // the last one of three or more lies right of the middle
    hand_[i].card->deal(
        {.radius = count == 2 ? 500. : 450. - 30 * count, .angle = -90 + 9 * step, .rotation = 2.5 * step});
}

// ---- the next level

void LevelUpCards::showNextLevel() {
    double edge = layoutManager->getWidth() / 2, level = levelUp_["newLevel"].number(0) + 1;
    next_ = insert(makeCard(magicBonus, formatNumber(levelUp_["changes"]["next"]["wheelBonus"])));
    next_->x = edge + 100;
    next_->xScale = next_->yScale = 1.4;
    to(next_, {.x = edge - 100, .y = -44, .rotation = 15, .xScale = 1, .yScale = 1},
        {.time = 500ms, .easing = outExpo});
    after(paced(300ms), [=, this] {
        for (auto& slug : dataManager->getGamesByUnlockLevel(level))
            if (opensByLevel(slug)) preview(makeGameCard(slug));
        if (opensJourney(level)) preview(makeCard(journey));
    });
    after(paced(1000ms), [this] {
        auto badge = next_->add<Group>({.x = -45, .y = -120, .xScale = 1.4, .yScale = 1.4});
        auto ribbon = assetManager->getImageRectAdd(badge, "levelup/badge");
        badge->add<Text>({.y = -1},
            {.text = _S("levelup.next_level_badge"),
                .font = boldFont,
                .size = 7,
                .width = 42,
                .align = Align::center,
                .shadow = 0.8});
        to(badge, {.rotation = -17, .xScale = 1, .yScale = 1}, {.time = 400ms, .easing = outExpo});
        flare(ribbon, 1.3, {.time = 100ms});
    });
}

// Slides over the next level's card, a little further than the one before.
void LevelUpCards::preview(const Ref<RewardCard>& card) {
    if (!card) return;
    int place = ++previewed_;
    next_->insert(card);
    card->x = 300, card->y = 10;
    to(card, {.x = 5. * place, .y = -5, .rotation = 5 + 2. * place},
        {.time = 500ms, .delay = paced(300ms * place), .easing = outExpo});
}

// ---- the end

void LevelUpCards::flyToBars() {
    next_->removeSelf();
    double bars = -y - (0.5 - 0.095) * layoutManager->getHeight();
    for (auto& [card, home, isJourney] : hand_) {
        card->visible = bool(home);
        if (!home) continue;
        double small = 0.35;
        to(card, {.x = *home, .y = bars + small * card->height() / 2, .rotation = 0, .xScale = small, .yScale = small},
            {.time = 500ms, .easing = inBack});
        to(card, {.y = bars, .xScale = 0, .yScale = 0, .alpha = 0}, {.time = 500ms, .delay = 500ms, .easing = inBack});
    }
}
