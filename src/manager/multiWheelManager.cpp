#include "src/manager/multiWheelManager.h"

#include "platform/device.h"
#include "src/manager/adManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"

namespace {
constexpr auto overlay = "src.view.multiwheel.overlay", banner = "multiWheel";

constexpr Millis patience = 5s;

bool isOurs(const notificationDataVO& told) { return told.p_notificationType == banner; }
bool isOn() { return dataManager->isFeatureEnabled("multi-wheel"); }

size_t stageOf(const Value& wheel) {
    constexpr std::array stages{"NEW", "BOUGHT", "USED", "CLAIMED"};
    return size_t(std::ranges::find(stages, wheel["status"].text()) - stages.begin());
}
}  // namespace

MultiWheelManager::MultiWheelManager() {
    listen(dataManager->whenCleared, [this] {
        isOpening_ = false;
        removeCurrentWheelInfo();
        newest_ = {};
        cancel(reminder_);
    });
}

// ---------------------------------------------------------------- what the service says

void MultiWheelManager::getSpinsFromServerInfo() {
    if (isOn()) connectionManager->getSpinsFromServer(owned([this](const Value& answer) { take(answer); }));
}

void MultiWheelManager::take(const Value& answer) {
    updateWheelData(answer["wheels"] ? answer["wheels"][0] : answer["wheel"]);
}

bool MultiWheelManager::isShown() const {
    auto* told = ingameNotificationManager->getCurrentNotificationData();
    return uiManager->getCurrentOverlayName() == overlay ||
           (ingameNotificationManager->isNotificationVisible() && told && isOurs(*told));
}

// One that is paid for is never replaced by another, and none goes back: an answer may have been overtaken.
void MultiWheelManager::updateWheelData(const Value& wheel) {
    if (!isOn() || !wheel) return;
    if (newest_ && newest_["id"] == wheel["id"] && stageOf(wheel) < stageOf(newest_)) return;
    bool isSame = !wheel_ || wheel_["id"] == wheel["id"], isFree = haveToBuy() || isClaimed();
    bool isBoughtInstead = haveToBuy() && wheel["status"] == "BOUGHT";  // that one was used up on another device
    if (!isSame && !isBoughtInstead && (!isFree || isShown())) return;
    wheel_ = newest_ = wheel;
    placeMultipliers();
    if (!isSame && uiManager->getCurrentOverlayName() == overlay) return open(true);
    if (!isShown() && !isClaimed()) showMultiWheelOverlay();
    updates();
}

// Each field gets the next multiplier of its kind.
void MultiWheelManager::placeMultipliers() {
    auto left = wheel_["multipliers"].items();
    for (size_t i = 0; i < kinds.size(); ++i) {
        auto next = std::ranges::find_if(left, [&](auto& multiplier) { return multiplier["type"] == kinds[i]; });
        multipliers_[i] = next == left.end() ? 0 : (*next)["value"].number(0);
        if (next != left.end()) left.erase(next);
    }
}

// ---------------------------------------------------------------- showing it

void MultiWheelManager::showMultiWheelOverlay(std::optional<bool> withBanner) {
    if (std::exchange(isOpening_, true)) return;
    bool isAsked = withBanner.value_or(wheel_["showNotification"].isTrue());
    auto& player = dataManager->player;
    bool isWanted = withBanner == false;  // the player has just said so
    Callback<> ready = player.owned([=, this] { isAsked ? announce() : makeRoom(isWanted); });
    auto loaded = [=, this](bool ok, int) {
        if (!ok || !wheel_ || !isOn()) return void(isOpening_ = false);
        std::string product = getShopId();
        if (device->info.isSimulator() || product.empty()) return ready();
        storeManager->loadAdditionalProducts({product}, ready);
    };
    assetFeatureLoadManager->awaitFeature("multiwheel", player.owned(loaded));
}

void MultiWheelManager::announce() {
    isOpening_ = false;
    if (ingameNotificationManager->tells(isOurs)) return;  // or will, when chips have rained
    auto isSettled = [this] { return !wheel_ || isClaimed() || uiManager->getCurrentOverlayName() == overlay; };
    ingameNotificationManager->showDirectForcedInfoLayer(
        {.p_notificationType = banner, .p_custom = true, .p_isSettled = isSettled}, true);
}

// A running game is left first. What opens on the way, such as a reward for its last round, is not covered.
void MultiWheelManager::makeRoom(bool isWanted) {
    adManager->enableAdBlock();
    offerManager->offerBlockSeconds(60);
    if (!uiManager->isGameWebViewOnTop()) return open(isWanted);
    auto open = [=, this] { this->open(isWanted && !uiManager->isAnyOverlayShown()); };
    uiManager->hideOverlay(true, true);
    uiManager->historyBack(true);
    auto& player = dataManager->player;
    player.after(2500ms, [=, &player] { uiManager->isGameWebViewOnTop() ? void(player.after(1500ms, open)) : open(); });
}

// Whoever wants it has it in place of what is open; otherwise it waits for its turn.
void MultiWheelManager::open(bool isWanted) {
    isOpening_ = false;
    isWanted ? uiManager->showOverlay(overlay, {}, {.force = true}) : uiManager->showOverlayOrQueue(overlay);
}

// ---------------------------------------------------------------- what the player does

std::string MultiWheelManager::getShopId() const {
    std::string item = wheel_["shopItemSlug"].text();
    return item.empty() ? "" : storeManager->getMappedInventoryProductId(item, true);
}

std::string MultiWheelManager::getSpinBuyPrice() const { return storeManager->getProductPrice(getShopId()); }

// The service says itself when the spin is paid for. It is asked if that has been lost.
void MultiWheelManager::purchaseSpin(Callback<bool> done) {
    if (!haveToBuy()) return done(canSpin());
    auto paid = [=, this](bool bought) {
        auto ask = [this] {
            if (haveToBuy()) getSpinsFromServerInfo();
        };
        if (bought) dataManager->player.after(patience, ask);
        done(bought);
    };
    if (!device->info.isSimulator()) return storeManager->purchase({.product = getShopId(), .done = paid});
    auto tell = [paid](bool bought) { return [=](const Value&) { paid(bought); }; };
    connectionManager->fakeBuyMultiWheel(wheel_["id"], tell(true), tell(false));
}

void MultiWheelManager::spinWheel(Callback<> answered) {
    connectionManager->spinMultiWheel(wheel_["id"], owned([=, this](const Value& answer) {
        take(answer);
        answered();
    }));
}

void MultiWheelManager::claimSpinReward(Callback<> refused) {
    connectionManager->caimMultiWheelReward(wheel_["id"], owned([=, this](const Value& answer) {
        take(answer);
        isClaimed() ? connectionManager->_dispatchChangeEvent() : refused();
    }));
}

void MultiWheelManager::remindOfSpin(Millis free) {
    constexpr Millis step = 1s;
    cancel(reminder_);
    if (!canSpin() && !canCollectReward()) return;
    reminder_ = after(step, [=, this] {
        if (isShown()) return;
        bool isFree = uiManager->isInLobby() && uiManager->isFree();
        bool isTime = isFree && free + step >= patience && (canSpin() || canCollectReward());
        isTime ? showMultiWheelOverlay(true) : remindOfSpin(isFree ? free + step : 0ms);
    });
}
