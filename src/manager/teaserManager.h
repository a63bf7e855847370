#pragma once
#include <string>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// Carries out what a teaser promises.
class TeaserManager : Scope {
public:
    TeaserManager();
    void touchOnTeaser(const Value& slot);  // its first action
    void touchOnTeaserSimple(const std::string& action, const std::string& param = "");
    bool openInfoTeaser(const Value& entry);  // {teaser, eventId}; false: it is an offer instead of a page

    // While the casino loads nothing can open: the action that was chosen last waits for the lobby.
    void hold();
    bool hasWaiting() const { return bool(waiting_); }
    void release();

    // The view of a teaser: its own, or the one for all of this kind, such as "infoteaser".
    std::string viewOf(const Value& teaser, const std::string& kind) const;

private:
    bool held_ = false;
    Callback<> waiting_;
};
inline Service<TeaserManager> teaserManager;
