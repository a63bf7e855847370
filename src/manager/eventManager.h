#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// What the lobby asks of the timed events. While nobody is bound here there are no events, and no teasers.
class EventManager {
public:
    virtual ~EventManager() = default;
    virtual std::vector<Value> getBigTeasers() = 0;   // {slug, actions [{action, param, multilanguage}]}
    virtual std::vector<Value> getSmallTeaser() = 0;  // {teaser {slug, isGeneric, …}, eventId}
    virtual void resetRotation() = 0;
    virtual int getCurrentBigTeaserRotation() = 0;  // counted from 1
    virtual void setBigRotation(int page) = 0;
    virtual void reInitEventData() = 0;
    Listeners<> updates;  // called after every refresh
};
inline Service<EventManager> eventManager;

// Carries out what a teaser promises.
class TeaserManager {
public:
    virtual ~TeaserManager() = default;
    virtual void touchOnTeaserSimple(const std::string& action, const std::string& param) = 0;
};
inline Service<TeaserManager> teaserManager;
