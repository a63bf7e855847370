#include "src/view/scenes/lobby/gameIcon.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/scenes/lobby/gameIconJackpot.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/touchButtons.h"

void GameIcon::build() {
    effects_.end();  // until it is in view
    onEnd([this] { effects_.end(); });
    buildFace();
    refresh();
    add<TouchGroupButton>({}, {.display = face_, .onTap = [this] {
                                   Callback<> breakLock;
                                   if (lock_) breakLock = owned([this] { lock_->breakLock(); });
                                   gameManager->preStartGame(slug, breakLock);
                               }});
}

void GameIcon::buildFace() { face_->add<GamePicture>({}, {.game = game_}); }

void GameIcon::refresh() {
    freeSpinBadge_->removeSelf();
    cornerBadge_->removeSelf();
    addBadges();
    refreshLock();
    if (!effects_.ended()) wakeBadges();
}

void GameIcon::addBadges() {
    auto spins = dataManager->getFreeSpinsForGame(slug);
    if (spins.game > 0 || spins.publisher > 0)
        freeSpinBadge_ = face_->add<FreespinBadge>({.y = places().freeSpins}, spins);

    auto isNew = [&] {
        for (auto& entry : dataManager->config["new_games"].items())
            if (entry.text() == slug) return true;
        return false;
    };
    std::string locale = localizationManager->getLocaleShort();
    std::string badge =
        game_["mobile"]["isPremium"].isTrue()                                ? "lobby/premium_badge"
        : spins.game > 0 || (places().cornerForPublisher && spins.publisher) ? "lobby/badge_freespin"
        : isNew() ? "games/new_badge" + (locale == "en" ? "" : "_" + locale)
                  : "";
    if (badge.empty()) return;
    cornerBadge_ = assetManager->getImageRectAdd(face_, badge, {.x = places().corner.x, .y = places().corner.y});
}

void GameIcon::onIntoView() {
    effects_.begin();
    wakeBadges();
    if (lock_) lock_->unPauseEffect();
    startEffects();
}

void GameIcon::wakeBadges() {
    effects_.cancel(rocking_);
    effects_.cancel(showing_);
    if (cornerBadge_) rock(8);
    if (freeSpinBadge_) showing_ = effects_.every(1000ms, [this] { freeSpinBadge_->showNext(); });
}

void GameIcon::onOutOfView() {
    effects_.end();
    if (lock_) lock_->pauseEffect();
}

void GameIcon::rock(double angle) {
    rocking_ = effects_.to(cornerBadge_, {.rotation = angle},
        {.time = 2000ms, .delay = Millis(randomly->whole(100, 1000)), .onComplete = [this, angle] {
             rock(8 - angle);
         }});
}

void GameIcon::refreshLock() {
    lock_->removeSelf();
    Value settings = game_["mobile"], level = settings["unlockLevel"];
    bool skips = settings["premiumSkip"].number(0) == 1, isLocked = gameManager->isLocked(slug);
    if (!level || (skips && dataManager->isPremium()) || (!isLocked && gameManager->isUserUnlocked(slug))) return;
    lock_ = face_->add<Lock>({.y = places().lock},
        {.slug = slug,
            .level = level.number(0),
            .unlockable = !isLocked,
            .premiumSkip = skips,
            .height = places().lockHeight,
            .padlock = places().padlock});
    if (cornerBadge_) cornerBadge_->toFront();
    if (!effects_.ended()) lock_->unPauseEffect();
}

Ref<GameIcon> makeGameIcon(const Value& game) {
    Value jackpots = game["jackpots"], first = jackpots[0];
    if (jackpots.empty()) return std::make_shared<GameIcon>(game);
    bool isPrize = first["prize"] && first["currency"] == "prize";
    auto kind = jackpots.size() > 1 ? GameIconJackpot::triple
                : isPrize           ? GameIconJackpot::prizePot
                                    : GameIconJackpot::single;
    return Ref<GameIconJackpot>(std::make_shared<GameIconJackpot>(game, kind));
}
