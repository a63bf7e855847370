// How requests travel, and what happens when they do not arrive.
#include <algorithm>

#include "platform/random.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/utils/log.h"

namespace {
constexpr Millis timeout = 20s, longestSilence = 8s;  // after which the player hears that the line is bad
constexpr Millis awake = 4s;  // a phone that wakes up, or leaves one network for another, has no line for a moment
}  // namespace

// An answer can be lost after the service has done what was asked. Whatever is sent again keeps its key, and the
// service answers as it did the first time: for ten minutes, and for a day where something was paid or said to others.
// After that, or when it was started anew, it is a new request. What the player asks for anew has a new key as well.
std::string newRequestKey() {
    std::string bytes;
    for (int i = 0; i < 16; ++i) bytes += char(secureNumber(256));
    return hexText(bytes);
}

// What asks in a player's session ends with it; the rest goes on as long as the app.
Scope& ConnectionManager::ownerOf(const Request& request) {
    return request.withSession ? dataManager->player : static_cast<Scope&>(*this);
}

void ConnectionManager::sendServiceRequest(Request request) {
    if (request.key.empty()) request.key = newRequestKey();
    request.unasked = request.unasked || isUnasked_;
    post(request, request.patient ? 0ms : timeout);
}

void ConnectionManager::unasked(const Callback<>& ask) {
    bool before = std::exchange(isUnasked_, true);
    ask();
    isUnasked_ = before;
}

void ConnectionManager::post(Request request, Millis atMost) {
    auto& data = *dataManager;
    if (request.withSession) {                   // which may have been renewed since the first attempt
        request.fields = request.fields.copy();  // the caller's own record stays as it is
        request.fields.set("deviceId", data.getDeviceId()).set("sessionId", data.getSessionID());
    }
    __i("Calling Web Service: " + request.path);
    apteligentManager->logBreadcrump("Calling Web Service:" + request.path);
    long silence = request.unasked ? 0 : ownerOf(request).after(longestSilence, [this] { troubles.badConnection(); });
    auto take = [this, request, silence, isAnswered = false](const HttpReply& reply) mutable {
        cancel(silence);
        if (std::exchange(isAnswered, true)) return;
        isUnasked_ = request.unasked;
        takeReply(request, reply);
        isUnasked_ = false;
    };
    network->send(
        {.method = "POST",
            .url = appConfig->serviceUrl + request.path,
            .headers = {{"Content-Type", "application/json; charset=UTF-8"}, {"Idempotency-Key", request.key}},
            .body = request.fields.json(),
            .timeout = atMost},
        ownerOf(request).owned(take));
}

// What becomes of it when somebody has said whether to ask again.
Callback<bool> ConnectionManager::decision(const Request& request, const Value& answer) {
    return ownerOf(request).owned([this, request, answer](bool askAgain) {
        if (askAgain) return post(request, timeout);
        refusalKnownUntil_ = loop->now() + 1s;
        request.failed(answer);
    });
}

// The service says in the answer itself how it went, not by the status of HTTP.
void ConnectionManager::takeReply(const Request& request, const HttpReply& reply) {
    if (reply.failed || reply.status == 504) return sendAgain(request);
    if (reply.status == 500) googleAnalyticsManager->trackError("Request", "Request Error 500", 0);
    auto answer = Value::parse(reply.body);
    // An answer that broke off is no refusal: it may have been paid. With the same key the service repeats it. Or it is
    // another's, such as the page of a hotel that wants a login first.
    bool isUnreadable = reply.status == 200 && !answer;
    if (isUnreadable && request.withSession && request.path != "heartbeat") return sendAgain(request);
    if (!isUnreadable) goOn();
    dataManager->hear(answer);
    isSessionGone_ = request.withSession && isSessionLost(answer);
    if (answer["status"] == 406) {
        googleAnalyticsManager->trackErrorWithData("Init Maintenance");
        wait(inMaintenance_, request);
        return troubles.maintenance(owned([this](bool askAgain) { decide(inMaintenance_, askAgain); }));
    }
    if (answer["status"] == 200) return request.done(answer);
    googleAnalyticsManager->trackErrorWithData("Request Error");
    __d("<" + request.path + "> RESPONSE back > ");
    refuse(request, answer);
}

// All requests count together: the first failure is mentioned, from the third on the player decides when to go on. What
// the app asks by itself opens no question before its own third: several of them fail together when a phone wakes up.
void ConnectionManager::sendAgain(Request request) {
    __log("<" + request.path + "> Network error!", LOG_ERROR);
    if (request.unasked && isGivenUp_) return wait(unheard_, request);
    int failures = ++request.failures;
    if (++failures_ < 3 || (request.unasked && failures < 3)) {
        if (failures_ == 1) {
            googleAnalyticsManager->trackError("Request", "Bad Connection", 0);
            troubles.badConnection();
        }
        if (failures == 1 || !request.unasked) return post(request, timeout);
        return void(ownerOf(request).after(awake, [=, this] { post(request, timeout); }));
    }
    googleAnalyticsManager->trackError("Request", "Retrycount >3", 0);
    wait(unheard_, request);
    askAboutConnection();
}

// ---- requests that wait

void ConnectionManager::wait(std::vector<Waiting>& among, const Request& request) {
    among.push_back({request.onError.kind == OnError::insist, request.withSession, decision(request)});
}

void ConnectionManager::decide(std::vector<Waiting>& all, bool askAgain) {
    for (auto& request : std::exchange(all, {})) request.decide(askAgain || request.isVital);
}

void ConnectionManager::askAboutConnection() {
    if (unheard_.empty()) return troubles.connected();
    bool isVital = std::ranges::any_of(unheard_, &Waiting::isVital);
    troubles.noConnection(!isVital, owned([this](bool askAgain) { goOn(askAgain); }));
}

void ConnectionManager::goOn(bool askAgain) {
    failures_ = 0;
    isGivenUp_ = !askAgain;
    if (unheard_.empty()) return;
    troubles.connected();
    decide(unheard_, askAgain);
}

void ConnectionManager::refuse(const Request& request, const Value& answer) {
    auto& how = request.onError;
    if (!how.name.empty()) googleAnalyticsManager->trackErrorWithData(how.name);
    if (how.kind == OnError::report) return request.failed(answer);
    bool isLost = request.withSession && isSessionLost(answer);  // others are asked again: no login would send them
    RefusedRequestVO refused{how.message, how.kind == OnError::insist, isLost};
    troubles.refused(refused, decision(request, answer));
}

void ConnectionManager::ask(const std::string& path, const Value& fields, const OnError& onError, Answered done) {
    sendServiceRequest({.path = path, .fields = fields, .onError = onError, .done = done, .failed = nothing(done)});
}

// Several views ask for the same list in quick succession.
void ConnectionManager::doCachedRequest(int seconds, const std::string& path, const OnError& onError, Answered done) {
    auto held = lastCachedRequests_[path];
    if (held.data && held.timestamp + seconds >= dataManager->getServerTime()) return done(held.data);
    ask(path, {}, onError, [=, this](const Value& answer) {
        if (!answer) forgetHeld(path);
        auto asked = lastCachedRequests_.find(path);  // none: it has changed since
        if (asked != lastCachedRequests_.end()) asked->second = {dataManager->getServerTime(), answer};
        done(answer);
    });
}

bool ConnectionManager::takeWallet(const Value& answer) {
    return dataManager->takeBalance(answer["user"]["wallet"]["chips"]);
}

ConnectionManager::Answered ConnectionManager::withBalance(const char* part, Answered done) {
    return [=](const Value& answer) {
        dataManager->takeBalance(answer[part]["balance"]);
        done(answer);
    };
}

void ConnectionManager::call(const std::string& path, const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = path, .fields = body, .done = done, .failed = failed});
}
