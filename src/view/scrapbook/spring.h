#pragma once
#include "platform/display.h"

// Easter eggs that come down on parachutes, again and again. It stands in the middle of the screen.
class ParachuteEggs : public Widget {
public:
    struct Options {
        double right = 0;  // how far from the middle they come down at most
    };
    explicit ParachuteEggs(const Options& o);

private:
    void fall(const Ref<Image>& egg, int earliest);
    void swing(const Ref<Image>& egg, double x, bool right);

    double right_ = 0;
};

// Clouds that drift across the screen. It stands in its middle.
class SpringClouds : public Widget {
public:
    explicit SpringClouds(const Options&);

private:
    void drift(const Ref<Image>& cloud);
};

// Streamers that hang from the top edge of the screen. It stands in its middle.
class Streamers : public Widget {
public:
    struct Options {
        std::string art = "easter2017teaser";  // the folder of the season's pictures
    };
    Streamers() = default;
    explicit Streamers(const Options& o);
    void drop();

private:
    std::vector<Ref<Image>> pictures_;
};

// Something that looks out from behind what lies in front of it, and hides again.
class Peeking : public Widget {
public:
    struct Options {
        Ref<Object> display = {};
    };
    explicit Peeking(const Options& o);

private:
    void peek();

    Ref<Object> display_;
};
