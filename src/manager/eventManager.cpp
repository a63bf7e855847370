#include "src/manager/eventManager.h"

#include <cmath>

#include "src/manager/appSwitchManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"

namespace {
// Only "false" and no value at all switch something off.
bool isOn(const Value& value) { return value && value != false; }

Value clockAt(double x, double y) { return {{"countdown", {{"x", x}, {"y", y}, {"color", "#FFFFFF"}}}}; }

// A teaser in the main bar for something that the player has, until it ends.
Value barEvent(const std::string& slug, double order, double end, const char* action) {
    Value teaser{{"slug", slug}, {"action", action}, {"config", clockAt(0, 9.5)}};
    return {{"slug", slug}, {"order", order}, {"end", end}, {"mobileTeasers", {{"topteaser", teaser}}}};
}

bool isOffer(const Value& action) {
    return action["action"] == "offer" ||
           (action["action"] == "overlay" && action["param"] == "src.view.em-event.overlay");
}

bool isBlocked(const Value& event) {
    if (!isOn(dataManager->config["blockerOfferAndEM"])) return false;
    auto teasers = event["mobileTeasers"];
    return isOffer(event["bigteaser"][0]) || isOffer(teasers["smallsuperteaser"]) || isOffer(teasers["topteaser"]);
}

// A limit that is no version is none.
bool isForThisVersion(const Value& event) {
    auto limits = event["outputData"];
    int version = versionNumber(dataManager->getVersion()), most = versionNumber(limits["maxVersion"].text());
    return version >= versionNumber(limits["minVersion"].text()) && (!most || version <= most);
}

bool canBePlayed(const Value& action) {
    return action["action"] != "game" || dataManager->getGameBySlug(action["param"].text());
}

// A page has one thing to touch or two.
bool isPage(const Value& actions) {
    auto all = actions.items();
    return (all.size() == 1 || all.size() == 2) && std::all_of(all.begin(), all.end(), canBePlayed);
}

Value entryOf(const Value& teaser, const Value& event) { return {{"teaser", teaser}, {"eventId", event["slug"]}}; }
}  // namespace

// ---------------------------------------------------------------- the list

void EventManager::refreshFromServer(const Value& events) {
    eventsRaw_ = events;
    for (auto* list : {&events_, &big_, &topbar_}) list->clear();
    if (appSwitchManager->isBlockMode()) return;  // nobody plays here any more
    addServerEvents();
    addOwnEvents();
    addQuiz();
    addDeal();
    addConfiguredEvents();
    sortTableBy(events_, "order", true);
    for (auto& event : events_) fillSlots(event);
    awaitNextEnd();
    updates();
}

void EventManager::addServerEvents() {
    for (auto event : eventsRaw_.items()) {
        if (!event["order"]) event.set("order", 1);
        if (!isBlocked(event)) events_.push_back(event);
    }
}

void EventManager::addOwnEvents() {
    double multiplier = dataManager->getPaymentMulti(), expire = dataManager->getPaymentMultiExpire();
    if (multiplier > 1 && expire > 0 && dataManager->isFeatureEnabled("showPaymultiTimer"))
        events_.push_back(barEvent("payment-multi", 9970, expire, "chip-booster-inv").set("multiplier", multiplier));
    if (Value invitation = mobileToWebManager->getMobile2WebFakeEventData()) events_.push_back(invitation);
    if (Value booster = inventoryManager->getActiveItemByCategorie("xp-booster"))
        events_.push_back(barEvent(booster["itemName"].text(), 9975, booster["end"].number(0), "xp-booster-inv"));
    double insured = inventoryManager->getActiveItem("insurance")["end"].number(0);
    if (insured > dataManager->getServerTime())
        events_.push_back(barEvent("insuranceactive", 9999, insured, "insuranceactive"));
}

// A small teaser, unless an event of the service needs that place: then a page among the big ones.
void EventManager::addQuiz() {
    Value action{{"action", "randomQuiz"}, {"param", ""}, {"multilanguage", true}};
    Value quiz{{"slug", "quiz"}, {"order", 1000}}, page = quiz.copy().set("bigteaser", Value::list({action}));
    bool isPlaceTaken = std::any_of(events_.begin(), events_.end(),
        [](const Value& event) { return event["mobileTeasers"].has("smallsuperteaser"); });
    if (dataManager->isFeatureEnabled("staticQuizBigTeaser")) events_.push_back(page);
    if (isPlaceTaken) return events_.push_back(page);
    Value button = action.copy().set("slug", "quiz").set("isGeneric", true);
    events_.push_back(quiz.set("mobileTeasers", {{"smallsuperteaser", button}}));
}

void EventManager::addDeal() {
    Value offer = dataManager->getTimeOffer();
    if (!offer["created"]) return;
    double end = offer["created"].number(0) + 3600;
    if (end <= dataManager->getServerTime()) return;
    Value deal = barEvent("deal", 99999999, end, "offer"), teasers = deal["mobileTeasers"];
    teasers["topteaser"].set("param", offer["slug"]);
    teasers.set("smallsuperteaser", teasers["topteaser"].copy().set("config", clockAt(-24, 25)));
    events_.push_back(deal);
}

void EventManager::addConfiguredEvents() {
    for (auto& configured : dataManager->config["events"].items()) {
        if (configured["slug"] == "facebook-connect" && dataManager->userIsFacebookConnected()) continue;
        Value event = configured.copy();
        if (event["start"] && event["end"]) {  // without one of them it always runs
            auto start = datetotime(event["start"].text()), end = datetotime(event["end"].text());
            double now = dataManager->getServerTime();
            if (!start || !end || *start > now || *end < now) continue;
            event.set("start", *start).set("end", *end);
        }
        events_.push_back(event);
    }
}

void EventManager::fillSlots(Value event) {
    if (!isOn(event["countdown"])) event.set("countdown", event["end"]);
    if (!isForThisVersion(event)) return;
    Value top = event["mobileTeasers"]["topteaser"], big = event["bigteaser"];
    Value slot{{"slug", event["slug"]}, {"display", event["display"]}};
    if (isPage(big)) big_.push_back(slot.copy().set("actions", big));
    if (top["slug"]) topbar_.push_back(slot.set("actions", top));
}

// A heartbeat tells what begins then, be it a round or another album. The usual one may take 40 s.
void EventManager::awaitNextEnd() {
    double now = dataManager->getServerTime(), next = HUGE_VAL;
    for (auto& event : events_)
        for (auto* time : {"countdown", "end"})
            if (double end = event[time].number(0); end > now) next = std::min(next, end);
    cancel(nextEnd_);
    if (next == HUGE_VAL) return;
    nextEnd_ = after(Millis((long long)(1000 * (next - now))),
        [this] { whatFollows_.ask([] { connectionManager->makeHeartbeat(); }); });
}

bool EventManager::isNewEnd(const Value& event) {
    double end = event["countdown"].number(0);
    return std::exchange(endsTold_[event["slug"].text()], end) != end;
}

// ---------------------------------------------------------------- questions

Value EventManager::getEventBySlug(const std::string& slug) const {
    for (auto& event : events_)
        if (event["slug"] == slug) return event;
    return {};
}

Value EventManager::getEventParam(const std::string& name) const {
    for (auto& event : events_)
        if (Value value = event["outputData"][name]; isOn(value)) return value;
    return {};
}

std::string EventManager::getSpinPointIcon() const { return getEventParam("spinpoint_icon").text("spinpointcollect"); }

Value EventManager::findTeaser(const char* kind, const Fits& fits) const {
    for (auto& event : events_)
        if (Value teaser = event["mobileTeasers"][kind]; teaser && fits(teaser, event["slug"].text()))
            return entryOf(teaser, event);
    return {};
}

Value EventManager::getSuperTeaser(const std::string& slug) const {
    return findTeaser("superteaser", [&](const Value& teaser, const std::string& event) {
        return slug.empty() ? teaser["autostart"].isTrue() : teaser["slug"] == slug || event == slug;
    });
}

Value EventManager::getSuperTeaserByEvent(const std::string& slug) const {
    return findTeaser("superteaser", [&](const Value&, const std::string& event) { return event == slug; });
}

Value EventManager::getInfoTeaserByEvent(const std::string& slug) const {
    return findTeaser("infoteaser",
        [&](const Value& teaser, const std::string& event) { return teaser["slug"] == slug || event == slug; });
}

Value EventManager::getAutoStartInfoTeaser() const {
    return findTeaser(
        "infoteaser", [](const Value& teaser, const std::string&) { return teaser["autostart"].isTrue(); });
}

Value EventManager::getSplashSceneTeaser() const {
    return findTeaser("splashteaser", [](const Value&, const std::string&) { return true; });
}

std::vector<Value> EventManager::getSmallTeaser() const {
    std::vector<Value> found;
    for (auto& event : events_)
        if (Value teaser = event["mobileTeasers"]["smallsuperteaser"]; teaser["slug"])
            found.push_back(entryOf(teaser, event));
    return found;
}

// ---------------------------------------------------------------- turns

void EventManager::resetRotation() {
    bigRotation_ = 1;
    topbarRotation_ = 0;
}

int EventManager::getCurrentBigTeaserRotation() {
    setBigRotation(bigRotation_);
    return bigRotation_;
}

// While the page of an "exclusive" event shows among others, the main bar shows the same event.
void EventManager::setBigRotation(int page) {
    bigRotation_ = page >= 1 && page <= int(big_.size()) ? page : 1;
    if (big_.empty()) return;
    auto& shown = big_[size_t(bigRotation_) - 1];
    for (size_t i = 0; i < topbar_.size() && big_.size() > 1 && shown["display"] == "exclusive"; ++i)
        if (topbar_[i]["slug"] == shown["slug"]) topbarRotation_ = int(i) + 1;
    rotations();
}

Value EventManager::getTopBarTeaser() {
    if (topbar_.empty()) return {};
    if (topbarRotation_ < 1 || topbarRotation_ > int(topbar_.size())) rotateTopBarTeaser();
    return topbar_[size_t(topbarRotation_) - 1];
}

void EventManager::rotateTopBarTeaser() {
    if (topbar_.empty()) return;
    int tries = 10;  // then one that shows twice is better than none
    do topbarRotation_ = topbarRotation_ < int(topbar_.size()) ? topbarRotation_ + 1 : 1;
    while (--tries > 0 && isOnBigPage(topbar_[size_t(topbarRotation_) - 1]));
    rotations();
}

// A "distinct" event does not show in the lobby and the main bar at once.
bool EventManager::isOnBigPage(const Value& slot) const {
    return slot["display"] == "distinct" && uiManager->getCurrentSceneName() == sceneNames::lobby &&
           bigRotation_ <= int(big_.size()) && big_[size_t(bigRotation_) - 1]["slug"] == slot["slug"];
}
