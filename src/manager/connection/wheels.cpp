// Fortune wheel, real prizes and multiplier wheel.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"

void ConnectionManager::loadFortuneWheelData(Answered done) { loadFortuneWheelData(OnError::insist, done); }

void ConnectionManager::loadFortuneWheelData(OnError::Kind kind, Answered done) {
    sendServiceRequest({.path = "fortune/all",
        .onError = {"Fortune Wheel", kind, "connection.server_error_fortune"},
        .done = refreshed(done),
        .failed = nothing(done)});
}

ConnectionManager::Answered ConnectionManager::refreshed(Answered done) {
    return [this, done](const Value& answer) {
        lastFortuneWheelDataRefresh_ = dataManager->getServerTime();
        done(answer);
    };
}

bool ConnectionManager::isFortuneWheelOld() const {
    return lastFortuneWheelDataRefresh_ + 300 < dataManager->getServerTime();
}

void ConnectionManager::updateFortuneWheelData(Callback<bool> done) {
    if (!isFortuneWheelOld()) return done(true);
    loadFortuneWheelData(isUnasked_ ? OnError::report : OnError::ask, [done](const Value& answer) {
        if (Value fortune = answer["fortune"]) dataManager->setFortuneWheel(fortune);
        done(bool(answer));
    });
}

void ConnectionManager::getFortuneWheelLayoutForPrize(const Value& prizeId, Answered done) {
    sendServiceRequest({.path = "fortune/get",
        .fields = {{"prizeId", prizeId}},
        .onError = {"Fortune Wheel Layout for Price", OnError::ask, "connection.server_error_fortune_get"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::spinFortuneWheel(
    const Value& prizeId, const Value& slotId, const std::string& slug, Answered done) {
    drawFortune({{"prizeId", prizeId}, {"slotId", slotId}, {"slug", slug}}, "Fortune Wheel", done);
}

void ConnectionManager::spinFortuneWheelWithout(Answered done) {
    drawFortune(Value::record(), "Fortune Wheel Whithout", done);
}

void ConnectionManager::drawFortune(const Value& prize, const std::string& name, Answered done) {
    sendServiceRequest({.path = "fortune/draw",
        .fields = prize,
        .onError = {name, OnError::ask, "connection.server_error_fortune_draw"},
        .done = discharged(done),
        .failed = nothing(done)});
}

// A prize that was won rests for a while, and the service may have drawn although no answer comes: the next look at the
// prizes asks anew.
ConnectionManager::Answered ConnectionManager::discharged(Answered done) {
    lastFortuneWheelDataRefresh_ = 0;
    return [this, done](const Value& answer) {
        if (answer["fortune"]["r"] != Value(false)) dataManager->setFortuneWheelCharge(0);
        dataManager->takeBalance(answer["fortune"]["balance"]);
        _dispatchChangeEvent();
        done(answer);
    };
}

void ConnectionManager::sendDetails(const Value& fields, Callback<bool> done) {
    sendServiceRequest(
        {.path = "fortune/details", .fields = fields, .done = tell(true, done), .failed = tell(false, done)});
}

// ---- the edition with prize groups

void ConnectionManager::loadFortuneWheel3(Answered done) {
    sendServiceRequest({.path = "fortune3/all",
        .onError = {"Fortune Wheel 3", OnError::ask, "connection.server_error_fortune"},
        .done = refreshed(done),
        .failed = nothing(done)});
}

void ConnectionManager::getWheelDataBySlug(const std::string& slug, Answered done) {
    sendServiceRequest({.path = "fortune3/get",
        .fields = {{"slug", slug}},
        .onError = {"Fortune Wheel 3", OnError::ask, "connection.server_error_fortune"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::spinWheel(const std::string& slug, Answered done) {
    sendServiceRequest({.path = "fortune3/draw",
        .fields = {{"slug", slug}},
        .onError = {"Fortune Wheel 3", OnError::ask, "connection.server_error_fortune"},
        .done = discharged(done),
        .failed = nothing(done)});
}

// ---- real prizes

void ConnectionManager::findPrizes(Answered done) {
    sendServiceRequest({.path = "prizetool/open", .done = done, .failed = nothing(done), .patient = true});
}

void ConnectionManager::sendDetailsNew(const Value& form, Callback<bool> done) {
    sendServiceRequest(
        {.path = "prizetool/update", .fields = form, .done = tell(true, done), .failed = tell(false, done)});
}

// The service books the chips later; until then its balance lacks them.
void ConnectionManager::getAlternateChips(double amount, Callback<bool> done, const Value& id) {
    sendServiceRequest({.path = "prizetool/chips",
        .fields = {{"id", id}},
        .done =
            [this, amount, done](const Value& answer) {
                if (auto before = answer.at("user::wallet::chips").number()) dataManager->takeBalance(*before + amount);
                _dispatchChangeEvent();
                done(true);
            },
        .failed =
            [done](const Value&) {
                googleAnalyticsManager->trackError("Alternative Chips", "Error", 0);
                done(false);
            }});
}

// ---- multiplier wheel

void ConnectionManager::getSpinsFromServer(Answered done) {
    sendServiceRequest({.path = "multiplierWheel/get", .done = withWallet(done), .failed = nothing(done)});
}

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
    sendServiceRequest({.path = path,
        .fields = {{"id", id}},
        .onError = {"Multi Wheel", OnError::ask, "login.alert_reg_again"},
        .done = withWallet(done),
        .failed = nothing(done)});
}
