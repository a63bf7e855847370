#pragma once
#include <string>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// Carries out what a teaser promises.
class TeaserManager : Scope {
public:
    void touchOnTeaserSimple(const std::string& action, const std::string& param = "");
    void openInfoTeaser(const Value& entry);  // {teaser, eventId}
    // The view of a teaser: its own, or the one for all of this kind, such as "infoteaser".
    std::string viewOf(const Value& teaser, const std::string& kind) const;
};
inline Service<TeaserManager> teaserManager;
