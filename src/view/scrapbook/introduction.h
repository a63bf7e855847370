#pragma once
#include "platform/display.h"

// The first page of an album that has no introduction of its own in the lobby: what there is to collect and to win. It
// stands in the middle of the screen, beside the menu.
class AlbumIntroduction : public Widget {
public:
    struct Options {
        Callback<> onGo = {};
    };
    explicit AlbumIntroduction(const Options& o);
    static std::vector<std::string> pictures();  // to be there before it

private:
    void addPicture(const char* name, const Place& where, Millis delay);
    void addFoot(const Callback<>& onGo);

    Ref<Group> page_;
    double width_ = 0, size_ = 1;
};
