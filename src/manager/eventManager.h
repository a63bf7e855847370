#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"
#include "src/manager/whatFollows.h"

// Which timed events run now: those of the service, the dated ones of its configuration, and some of the app's own,
// such as a running deal. The event with the highest order comes first.
class EventManager : Scope {
public:
    void refreshFromServer(const Value& events);  // of a heartbeat, when the rest of its answer is in place
    void reInitEventData() { refreshFromServer(eventsRaw_); }  // what else decides about events has changed
    Listeners<> updates;                                       // called after every refresh

    Value getEventBySlug(const std::string& slug) const;
    bool isEventActive(const std::string& slug) const { return bool(getEventBySlug(slug)); }
    Value getEventParam(const std::string& name) const;  // of the first event that has it
    std::string getSpinPointIcon() const;

    // Whether nobody has heard yet that its `countdown` is over. Asking is telling.
    bool isNewEnd(const Value& event);

    // ---- teasers, as {teaser, eventId}; absent when no event has one
    Value getSuperTeaser(const std::string& slug = "") const;  // of a teaser or event; "": the one that comes by itself
    Value getSuperTeaserByEvent(const std::string& slug) const;
    Value getInfoTeaserByEvent(const std::string& slug) const;  // or by its own slug
    Value getAutoStartInfoTeaser() const;
    Value getSplashSceneTeaser() const;
    std::vector<Value> getSmallTeaser() const;

    // ---- teasers that take turns, as {slug, display, actions}. Pages count from 1.
    const std::vector<Value>& getBigTeasers() const { return big_; }  // actions: [{action, param, multilanguage}]
    int getCurrentBigTeaserRotation();
    void setBigRotation(int page);
    Value getTopBarTeaser();  // actions: the teaser
    bool hasTopBarTeaserRotation() const { return !topbar_.empty(); }
    void rotateTopBarTeaser();
    void resetRotation();
    Listeners<> rotations;  // called after every turn

private:
    using Fits = std::function<bool(const Value& teaser, const std::string& event)>;
    Value findTeaser(const char* kind, const Fits& fits) const;
    void addServerEvents();
    void addOwnEvents();
    void addQuiz();
    void addDeal();
    void addConfiguredEvents();
    void fillSlots(Value event);
    void awaitNextEnd();
    bool isOnBigPage(const Value& slot) const;

    Value eventsRaw_;                         // as the service sent them last
    std::map<std::string, double> endsTold_;  // event → countdown
    std::vector<Value> events_, big_, topbar_;
    int bigRotation_ = 1, topbarRotation_ = 0;  // 0: none had its turn yet
    long nextEnd_ = 0;
    WhatFollows whatFollows_;
};
inline Service<EventManager> eventManager;
