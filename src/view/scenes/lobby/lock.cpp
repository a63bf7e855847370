#include "src/view/scenes/lobby/lock.h"

#include "platform/particles.h"
#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/particleManager.h"
#include "src/manager/soundManager.h"

namespace {
constexpr Point pivot{0.485, 0.64};  // of the padlock's pictures: about it they turn

Millis between(int from, int to) { return Millis(randomly->whole(from, to)); }
}  // namespace

Lock::Lock(const Options& o) : options_(o) {
    ground_ = insert(assetManager->getImageRect("games/lock_bg"));
    ground_->resize(ground_->width(), o.height);
    Place face{.x = -1, .y = o.padlock, .xScale = 0.8, .yScale = 0.8};
    back_ = add<Group>(face);
    rear_ = addPicture(back_, "games/lock_back2_icon");
    addPicture(back_, "games/lock_backlock_icon");
    plate_ = back_->add<Group>();
    addPicture(plate_, "games/lock_back1_icon");
    front_ = add<Group>(face);
    closed_ = addPicture(front_, "games/lock_icon");
    gloss_ = insert(assetManager->getImageRect("games/lock_overlay"));
    gloss_->resize(gloss_->width(), o.height);
    back_->visible = !o.unlockable;
    front_->visible = o.unlockable;
    o.unlockable ? addCheck() : addLevel();
    onEnd([this] { effects_.end(); });
}

Ref<Image> Lock::addPicture(const Ref<Group>& to, const std::string& name) {
    return assetManager->getImageRectAdd(to, name, {.anchorX = pivot.x, .anchorY = pivot.y});
}

void Lock::addCheck() {
    assetManager->getImageRectAdd(front_, "topbar4/generic_notification_green", {.x = 24, .y = 14});
    assetManager->getImageRectAdd(front_, "games/lock_check", {.x = 24, .y = 14, .xScale = 0.65, .yScale = 0.65});
}

void Lock::addLevel() {
    std::string font = boldFont;
    assetManager->getImageRectAdd(plate_, "topbar4/generic_notification");
    plate_->add<Text>({.y = -5}, {.text = _S("levelup.label_level"), .font = font, .size = 5, .fit = 14});
    plate_->add<Text>({.y = 2.5}, {.text = numberText(options_.level), .font = font, .size = 9});
    if (options_.premiumSkip) assetManager->getImageRectAdd(plate_, "common/avatar_premium_badge", {.x = 17});
    coin_ = plate_->add<Group>({.alpha = 0});
    assetManager->getImageRectAdd(coin_, "topbar4/generic_notification_green");
    assetManager->getImageRectAdd(coin_, "shop3/ico_2", {.xScale = 0.5, .yScale = 0.5});
}

void Lock::unPauseEffect() {
    if (isBroken_) return;
    effects_.begin();
    if (options_.unlockable)
        invite();
    else
        std::exchange(isSeen_, true) ? teaseLater(5000, 30000) : teaseLater(1500, 4000);
}

void Lock::pauseEffect() {
    if (isBroken_) return;
    effects_.end();
    xScale = yScale = 1;
    front_->rotation = back_->rotation = 0;
    rear_->y = plate_->y = 0;
    coin_->alpha = 0;
    closed_->filter = {};
}

// From time to time a locked one shows that it can be opened for chips.
void Lock::teaseLater(int from, int to) {
    if (dataManager->isFeatureEnabled("unlockGames")) effects_.after(between(from, to), [this] { tease(); });
}

void Lock::tease() {
    wobble(back_);
    effects_.after(500ms, [this] { offer(); });
    teaseLater(5000, 30000);
}

void Lock::offer() {
    for (Ref<Object> piece : {Ref<Object>(rear_), Ref<Object>(plate_)}) {
        effects_.to(piece, {.y = 5}, {.time = 500ms, .easing = outBounce});
        effects_.to(piece, {.y = 0}, {.time = 300ms, .delay = 2000ms});
    }
    effects_.to(coin_, {.alpha = 1}, {.time = 300ms});
    effects_.to(coin_, {.alpha = 0}, {.time = 300ms, .delay = 2000ms});
}

void Lock::invite() {
    closed_->filter = {.kind = Filter::brightness, .amount = 0.7};
    effects_.to(closed_, {.filter = 0}, {.time = 500ms, .delay = 50ms});
    wobble(front_);
    effects_.after(between(1000, 2000), [this] { invite(); });
}

void Lock::wobble(const Ref<Group>& face) {
    effects_.to(face, {.rotation = randomly->between(5, 10)}, {.time = 500ms, .easing = continuousLoop});
    effects_.to(face, {.rotation = -5}, {.time = 500ms, .delay = 500ms, .easing = continuousLoop});
    effects_.to(self(), {.xScale = 1.07, .yScale = 1.07}, {.time = 600ms, .easing = continuousLoop});
}

void Lock::breakLock() {
    pauseEffect();
    isBroken_ = true;
    soundManager->playSFX("unlock_game");
    for (auto& part : {ground_, closed_, gloss_}) {
        part->filter = {.kind = Filter::brightness};
        to(part, {.filter = 1.5}, {.time = 500ms, .onComplete = [part] { part->filter = {}; }});
    }
    throwChain();
    to(self(), {.alpha = 0}, {.time = 600ms, .delay = 600ms, .onComplete = [this] { visible = false; }});
}

void Lock::throwChain() {
    std::string name = "sparkle-unlock" + options_.slug;
    // The lock fades, its links fly on.
    parent()->insert(particles->newEmitter(name, {.x = x, .y = y}, {.removeWhenDone = true}));
    struct Link {
        const char *type, *picture;
        double size;
    };
    for (auto& link : {Link{"unlock2", "levelup/chainparticle", 19}, Link{"unlock3", "levelup/chainparticle2", 24}}) {
        std::string type = link.type + options_.slug;
        particles->newType(type,
            {.picture = assetManager->getImageRect(link.picture)->file,
                .width = link.size,
                .height = link.size,
                .speed = {150, 100},
                .speedChange = -2,
                .weight = 0.05,
                .directionSpread = 360,
                .alpha = {0},
                .rotation = {0, 360},
                .fadeIn = 2,
                .fadeOut = -2,
                .turn = 360,
                .fadeOutDelay = 500ms,
                .lifeTime = 1000ms,
                .shape = ParticleType::disc,
                .radius = 20});
        particles->attach(name, type, 6, 1000ms, 300ms);
    }
    particles->start(name);
    particleManager->registerParticleUpdate(name);
    auto rest = [name] {
        particleManager->unRegisterParticleUpdate(name);
        particles->removeEmitter(name);
        particles->clear(name);
    };
    after(2500ms, rest);
    onEnd(rest);
}
