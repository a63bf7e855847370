#pragma once
#include <string>

#include "platform/display.h"
#include "platform/value.h"

// What differs from season to season. Sounds may be "".
struct AlbumLook {
    const char* slug;
    const char *screen, *helpScreen = "";  // as they are reported; help may be ""
    const char* menuColor = "fbe8a5";
    const char *opening, *tab = "", *flight = "newyear_swish", *landing = "", *bubble = "newyear_heuler";
    Millis firstShake = 2s;  // of a card that can be opened
    const char* celebration;
    const char *ticket = "win_ticket", *groupSuffix = "", *prizeSuffix = "_prize_";
    bool hasBook = true;
    const char *party, *backdrop = "";  // of a complete stage; without a backdrop the sun beams
    bool isEaster = false;              // with sweets, streamers, and eggs on parachutes
    bool hasFireworks = false;
    bool hasIntroduction = false;  // as its first page
};
const AlbumLook& albumLook();  // of the running album

std::string albumText(const std::string& key, const Value& params = {});
std::string albumDrawText(const std::string& stage);  // it is complete, and the draw comes
std::string albumArt(const std::string& name);        // an asset name
std::string albumRemoteArt(const std::string& name);  // its path on the content network
Ref<Group> getEventBackground();                      // the wall behind an album without a book
void playAlbumSound(const char* id);

// A bar that fills from the left, and words upon it.
class AlbumBar : public Group {
public:
    struct Options {
        std::string frame, fill;
        double letterSize = 9;
    };
    AlbumBar() = default;
    explicit AlbumBar(const Options& o);
    void show(double parts, double of);
    void write(const std::string& text);

private:
    Ref<Clip> clip_;
    Ref<Image> fill_;
    Ref<Text> count_;
};

// Two lines in a bubble that comes in the middle of a group and goes after a while, or with a tap.
class AlbumBubble : public Widget {
public:
    struct Options {
        std::string top, bottom;
        Millis time = 3500ms;
        Callback<> onGone = {};
    };
    AlbumBubble() = default;
    explicit AlbumBubble(const Options& o);

private:
    void leave();

    Callback<> onGone_;
    Ref<Group> plate_;
};
