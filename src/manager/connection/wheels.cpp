// Fortune wheel, real prizes and multiplier wheel.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"

namespace {
constexpr auto noWheel = "connection.server_error_fortune";
}

void ConnectionManager::loadFortuneWheelData(Answered done) { loadFortuneWheelData(OnError::insist, done); }

void ConnectionManager::loadFortuneWheelData(OnError::Kind kind, Answered done) {
    ask("fortune/all", {}, {"Fortune Wheel", kind, noWheel}, refreshed(done));
}

// On a bad line the wheel may have been spun before the answer comes: then the next look at it asks anew.
ConnectionManager::Answered ConnectionManager::refreshed(Answered done) {
    return [this, done](const Value& answer) {
        if (answer && !dataManager->isChargeNewer()) lastFortuneWheelDataRefresh_ = dataManager->getServerTime();
        done(answer);
    };
}

bool ConnectionManager::isFortuneWheelOld() const {
    return lastFortuneWheelDataRefresh_ + 300 < dataManager->getServerTime();
}

void ConnectionManager::updateFortuneWheelData(Callback<bool> done) {
    if (!isFortuneWheelOld()) return done(true);
    loadFortuneWheelData(isUnasked_ ? OnError::report : OnError::ask, [done](const Value& answer) {
        Value fortune = answer["fortune"];
        if (fortune && !dataManager->isChargeNewer()) dataManager->setFortuneWheel(fortune);
        done(bool(answer));
    });
}

void ConnectionManager::getFortuneWheelLayoutForPrize(const Value& prizeId, Answered done) {
    ask("fortune/get", {{"prizeId", prizeId}},
        {"Fortune Wheel Layout for Price", OnError::ask, "connection.server_error_fortune_get"}, done);
}

void ConnectionManager::spinFortuneWheel(
    const Value& prizeId, const Value& slotId, const std::string& slug, Answered done) {
    draw("fortune/draw", {{"prizeId", prizeId}, {"slotId", slotId}, {"slug", slug}},
        {"Fortune Wheel", OnError::ask, "connection.server_error_fortune_draw"}, done);
}

void ConnectionManager::spinFortuneWheelWithout(Answered done) {
    draw("fortune/draw", {}, {"Fortune Wheel Whithout", OnError::ask, "connection.server_error_fortune_draw"}, done);
}

// It uses up the wheel's charge. A prize that was won rests for a while, and the service may have drawn although no
// answer comes: the next look at the prizes asks anew.
void ConnectionManager::draw(const std::string& path, const Value& fields, const OnError& onError, Answered done) {
    lastFortuneWheelDataRefresh_ = 0;
    ask(path, fields, onError, [this, done](const Value& answer) {
        if (!answer) return done({});
        if (answer["fortune"]["r"] != Value(false)) dataManager->setFortuneWheelCharge(0);
        dataManager->takeBalance(answer["fortune"]["balance"]);
        _dispatchChangeEvent();
        done(answer);
    });
}

void ConnectionManager::sendDetails(const Value& fields, Callback<bool> done) {
    ask("fortune/details", fields, {}, whether(done));
}

// ---- the edition with prize groups

void ConnectionManager::loadFortuneWheel3(Answered done) {
    ask("fortune3/all", {}, {"Fortune Wheel 3", OnError::ask, noWheel}, refreshed(done));
}

void ConnectionManager::getWheelDataBySlug(const std::string& slug, Answered done) {
    ask("fortune3/get", {{"slug", slug}}, {"Fortune Wheel 3", OnError::ask, noWheel}, done);
}

void ConnectionManager::spinWheel(const std::string& slug, Answered done) {
    draw("fortune3/draw", {{"slug", slug}}, {"Fortune Wheel 3", OnError::ask, noWheel}, done);
}

// ---- real prizes

void ConnectionManager::findPrizes(Answered done) {
    sendServiceRequest({.path = "prizetool/open", .done = done, .failed = nothing(done), .patient = true});
}

void ConnectionManager::sendDetailsNew(const Value& form, Callback<bool> done) {
    ask("prizetool/update", form, {}, whether(done));
}

// The service books the chips later; until then its balance lacks them.
void ConnectionManager::getAlternateChips(double amount, Callback<bool> done, const Value& id) {
    ask("prizetool/chips", {{"id", id}}, {}, [this, amount, done](const Value& answer) {
        if (!answer) {
            googleAnalyticsManager->trackError("Alternative Chips", "Error", 0);
            return done(false);
        }
        if (auto before = answer.at("user::wallet::chips").number()) dataManager->takeBalance(*before + amount);
        _dispatchChangeEvent();
        done(true);
    });
}

// ---- multiplier wheel

void ConnectionManager::getSpinsFromServer(Answered done) { ask("multiplierWheel/get", {}, {}, withWallet(done)); }

void ConnectionManager::fakeBuyMultiWheel(const Value& id, Answered done, Answered failed) {
    sendServiceRequest({.path = "multiplierWheel/bought", .fields = {{"id", id}}, .done = done, .failed = failed});
}

void ConnectionManager::spinMultiWheel(const Value& id, Answered done) {
    useMultiWheel("multiplierWheel/activate", id, done);
}

void ConnectionManager::caimMultiWheelReward(const Value& id, Answered done) {
    useMultiWheel("multiplierWheel/claim", id, done);
}

void ConnectionManager::useMultiWheel(const std::string& path, const Value& id, Answered done) {
    ask(path, {{"id", id}}, {"Multi Wheel", OnError::ask, "login.alert_reg_again"}, withWallet(done));
}
