#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// What the lobby and the main bar ask of the timed events. While nobody is bound here there are no events, and no
// teasers.
class EventManager {
public:
    virtual ~EventManager() = default;
    virtual std::vector<Value> getBigTeasers() = 0;   // {slug, actions [{action, param, multilanguage}]}
    virtual std::vector<Value> getSmallTeaser() = 0;  // {teaser {slug, isGeneric, …}, eventId}
    virtual void resetRotation() = 0;
    virtual int getCurrentBigTeaserRotation() = 0;  // counted from 1
    virtual void setBigRotation(int page) = 0;
    virtual void reInitEventData() = 0;
    virtual Value getTopBarTeaser() = 0;  // {slug, actions {slug, isGeneric, countdown, …}}, or none
    virtual bool hasTopBarTeaserRotation() = 0;
    virtual void rotateTopBarTeaser() = 0;                      // to the next one
    virtual Value getSuperTeaser(const std::string& slug) = 0;  // {teaser, eventId}; "": the one that shows by itself
    virtual Value getEventParam(const std::string& name) = 0;   // of the first event that has it
    Listeners<> updates;                                        // called after every refresh
    Listeners<> rotations;                                      // another teaser has its turn
};
inline Service<EventManager> eventManager;

// Carries out what a teaser promises.
class TeaserManager {
public:
    virtual ~TeaserManager() = default;
    virtual void touchOnTeaserSimple(const std::string& action, const std::string& param) = 0;
};
inline Service<TeaserManager> teaserManager;
