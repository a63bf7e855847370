#pragma once
#include <optional>

#include "platform/easing.h"
#include "platform/loop.h"
#include "platform/ref.h"

class Object;

// Where to: numbers of a display object. What is not named stays as it is.
struct Target {
    std::optional<double> x = {}, y = {}, rotation = {}, xScale = {}, yScale = {}, alpha = {};
    std::optional<double> width = {}, height = {};
    std::optional<double> filter = {};  // the amount of the object's filter
    std::optional<double> size = {};    // of a text's letters
};

struct Motion {
    Millis time = 500ms, delay = 0ms;
    Easing easing = linear;
    Callback<> onComplete = {};
    int times = 1;  // 0 = endless; each round waits for the delay again
    bool relative = false;
    std::string tag = {};
};

// Moves things at the display's rate. With a delay the start value is read when the delay is over. The last step writes
// the exact end value, then onComplete runs once; it never does when the motion was cancelled or its object has gone.
class Motions {
public:
    Motions();
    long to(const Ref<Object>&, const Target&, const Motion& = {}, LifeRef = {});
    long from(const Ref<Object>&, const Target&, const Motion& = {}, LifeRef = {});
    long progress(const Motion&, Callback<double> step, LifeRef = {});
    void cancel(long id);
    void cancel(const Ref<Object>&);         // all of this object, delayed ones too
    void finishTag(const std::string& tag);  // their last step comes next
    size_t size() const { return running_.size(); }

private:
    enum Property { X, Y, ROTATION, X_SCALE, Y_SCALE, ALPHA, WIDTH, HEIGHT, FILTER, SIZE };
    struct Track {
        Property property;
        double from, to;
    };
    struct Running {
        long id = 0;
        std::shared_ptr<Object> object = {};  // none: step gets the part
        Motion how = {};
        LifeRef life = {};
        std::vector<Track> tracks = {};
        Callback<double> step = {};
        Millis start = 0ms;
        bool begun = false, finished = false, over = false;
    };
    static double get(const Object&, Property);
    static void set(Object&, Property, double);
    static std::vector<Track> tracksTo(const Target&);
    long add(Running);
    void readStart(Running&);
    void takeOver(Running&);
    void move(Running&);
    void finish(Running&);
    bool step();

    std::vector<std::unique_ptr<Running>> running_;
};
inline Service<Motions> motions;
