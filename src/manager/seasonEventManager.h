#pragma once
#include <map>
#include <string>

#include "platform/display.h"
#include "platform/value.h"

// The look of a season, such as Christmas. The server configuration lists the seasons; the first one that runs now is
// taken and stays until the app ends.
class SeasonEventManager : Scope {
public:
    void init(const Value& seasons);
    Listeners<> changeListener;  // its pictures are there
    bool eventActive() const { return bool(season_); }
    bool loaded() const { return loaded_; }

    std::string getBackground() const;  // its path on the content network, 570 x 360; "" = the season has none
    Ref<Image> getLogo() const;         // none: the ordinary one serves
    Ref<Image> getLogoBg() const;

private:
    void load(const std::string& picture);
    std::string path(const std::string& picture) const;

    Value season_;
    std::map<std::string, std::string> files_;
    int loading_ = 0;
    bool loaded_ = false;
};
inline Service<SeasonEventManager> seasonEventManager;
