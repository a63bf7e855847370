// How requests travel, and what happens when they do not arrive.
#include "platform/native.h"
#include "src/manager/appConfig.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
constexpr Millis timeout = 20s;
}

void ConnectionManager::send(Request request) {
    request.player = dataManager->userId;
    post(request, request.patient ? 0ms : timeout);
}

void ConnectionManager::post(Request request, Millis atMost) {
    auto& data = *dataManager;
    if (request.withSession) {  // which may be a new one since the first attempt
        bool isForAnother = request.player != data.userId, canBeTold = request.onError.kind == OnError::report;
        if (isForAnother) return canBeTold ? request.failed({}) : void();
        request.fields = request.fields.copy();  // the caller's own record stays as it is
        request.fields.set("deviceId", data.deviceId).set("sessionId", data.sessionId);
    }
    __i("Calling Web Service: " + request.path);
    apteligentManager->logBreadcrump("Calling Web Service:" + request.path);
    network->send({.method = "POST",
                      .url = appConfig->serviceUrl + request.path,
                      .headers = {{"Content-Type", "application/json; charset=UTF-8"}},
                      .body = request.fields.json(),
                      .timeout = atMost},
        owned([this, request](const HttpReply& reply) { takeReply(request, reply); }));
}

// The service says in the answer itself how it went, not by the status of HTTP.
void ConnectionManager::takeReply(const Request& request, const HttpReply& reply) {
    if (reply.failed || reply.status == 504) return sendAgain(request);
    if (reply.status == 500) googleAnalyticsManager->trackError("Request", "Request Error 500", 0);
    failures_ = 0;
    auto answer = Value::parse(reply.body);
    if (answer["status"] == 406) return showMaintenance(request);
    if (answer["status"] == 200) return request.done(answer);
    googleAnalyticsManager->trackErrorWithData("Request Error");
    __d("<" + request.path + "> RESPONSE back > ");
    refuse(request, answer);
}

// All requests count together: the first failure is mentioned, from the third on the player decides when to go on.
void ConnectionManager::sendAgain(const Request& request) {
    __log("<" + request.path + "> Network error!", LOG_ERROR);
    if (++failures_ < 3) {
        if (failures_ == 1) {
            googleAnalyticsManager->trackError("Request", "Bad Connection", 0);
            uiManager->showBadConnectionLayer();
        }
        return post(request, timeout);
    }
    googleAnalyticsManager->trackError("Request", "Retrycount >3", 0);
    alert(_S("connection.service_not_available"), _S("connection.check_connection"), {_S("connection.bt_try_again")},
        owned([this, request](int) {
            failures_ = 0;
            post(request, timeout);
        }));
}

void ConnectionManager::showMaintenance(const Request& request) {
    googleAnalyticsManager->trackErrorWithData("Init Maintenance");
    uiManager->showMessageLayer({.type = "message",
        .title = _S("connection.con_maintenance"),
        .desc = _S("connection.con_maintenance_desc"),
        .button = _S("connection.bt_try_again"),
        .onButton = owned([this, request] { post(request, timeout); })});
}

void ConnectionManager::refuse(const Request& request, const Value& answer) {
    auto& how = request.onError;
    if (!how.name.empty()) googleAnalyticsManager->trackErrorWithData(how.name);
    if (how.kind == OnError::report) return request.failed(answer);
    // The login under way brings a new session. An alert would only hide what it asks the player.
    if ((isSessionExpired(answer) || isSessionUnknown(answer)) &&
        uiManager->getCurrentOverlayName() == sceneNames::splash) {
        after(2s, [this, request] { post(request, timeout); });
        return;
    }
    std::vector buttons{_S("connection.bt_try_again")};
    if (how.kind == OnError::cancelOrRetry) buttons.insert(buttons.begin(), _S("connection.con_cancel"));
    alert(_S("connection.server_error"), _S(how.message), buttons,
        owned([this, request, answer, retry = int(buttons.size())](
                  int button) { button == retry ? post(request, timeout) : request.failed(answer); }));
}

// Several views ask for the same list in quick succession.
void ConnectionManager::sendCached(int seconds, Request request) {
    auto& data = *dataManager;
    auto held = lastCachedRequests_[request.path];
    if (held.data && held.sessionId == data.sessionId && held.timestamp + seconds >= data.getServerTime())
        return request.done(held.data);
    auto refreshed = request;
    refreshed.done = [this, request, sessionId = data.sessionId](const Value& answer) {
        lastCachedRequests_[request.path] = {dataManager->getServerTime(), sessionId, answer};
        request.done(answer);
    };
    refreshed.failed = [this, request](const Value& answer) {
        lastCachedRequests_.erase(request.path);
        request.failed(answer);
    };
    send(refreshed);
}

bool ConnectionManager::takeBalance(const Value& chips) {
    auto balance = chips.number();
    if (balance) dataManager->wallet = balance;
    return bool(balance);
}

void ConnectionManager::call(const std::string& path, const Value& body, Answered done, Answered failed) {
    send({.path = path, .fields = body, .done = done, .failed = failed});
}
