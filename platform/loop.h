#pragma once
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"

using namespace std::chrono_literals;
using Millis = std::chrono::milliseconds;

// How long something that was started may go on: until its owner ends.
struct Life {
    bool over = false;
};
using LifeRef = std::shared_ptr<Life>;

// The one event loop. Everything that happens in the app is a callback that it runs, one after another, never one
// inside another. Who drives it (a window, a test) tells how much time has passed.
class Loop {
public:
    explicit Loop(double epoch = 0) : epoch_(epoch) {}

    Millis now() const { return now_; }                // of timers and motions: stands still during a suspension
    Millis sinceStart() const { return sinceStart_; }  // goes on during a suspension
    double epoch() const { return epoch_; }            // seconds since 1970 by the device's clock

    // times 0 = endless. The first call comes after one period, never inside this one.
    long after(Millis time, Callback<> f, LifeRef life = {}, Millis period = 0ms, int times = 1);
    // Called before each drawing with the number of frames of 1/30 s that have passed since the last one.
    long eachFrame(Callback<double> f, LifeRef life = {});
    void cancel(long id);  // a cancelled, finished or unknown one does no harm
    // A paused timer keeps what is left of its interval.
    void pause(long id);
    void resume(long id);
    long newId() { return ++lastId_; }

    // From any thread: runs f in the loop, in the order of the calls.
    void post(Callback<> f);
    // Runs what comes from outside (a touch, an answer) as a callback of the loop: an error in it is reported, and
    // what was buried in it is deleted afterwards.
    void run(const Callback<>& f);
    void bury(std::shared_ptr<void> dead) { graveyard_.push_back(std::move(dead)); }
    // Does work on a thread of its own that ends before the loop does; what it gives then runs in the loop.
    using Work = std::function<Callback<>(const std::function<bool()>& isOver)>;
    void employ(Work work);
    void awaitWorkers();  // for tests: what they give runs in the next step

    // One pass: due timers by their time, posted calls, motions, frame listeners.
    void step(Millis passed);
    void setEpoch(double seconds) { epoch_ = seconds; }
    void suspend() { suspended_ = true; }
    void unsuspend() { suspended_ = false; }

    bool needsDrawing() { return std::exchange(changed_, false); }
    void redraw() { changed_ = true; }
    bool hasFrames() const { return !frames_.empty() || moving_; }  // false: nothing moves until the next timer
    Millis untilNextTimer(Millis atMost) const;
    size_t pending() const { return timers_.size() + frames_.size(); }

    Callback<const std::string&> onError;  // what an unhandled error says
    Callback<> wake;                       // called from any thread when something was posted
    std::function<bool()> motions;         // moves everything to where it is now; false: nothing is under way
    void setMoving() { moving_ = true; }

private:
    struct Timer {
        Callback<> f;
        LifeRef life;
        Millis period;
        int left;
    };
    struct Frame {
        long id;
        Callback<double> f;
        LifeRef life;
        Millis joined;
    };
    using Due = std::pair<Millis, long>;
    struct Worker;
    void runTimers(Millis until);
    void runFrames(Millis passed);

    Millis now_{0}, sinceStart_{0};
    double epoch_ = 0;
    long lastId_ = 0;
    bool suspended_ = false, changed_ = true, moving_ = false;
    std::map<Due, Timer> timers_;
    std::unordered_map<long, Millis> dueOf_;
    std::unordered_map<long, std::pair<Millis, Timer>> paused_;
    std::vector<Frame> frames_;
    std::vector<std::shared_ptr<void>> graveyard_;
    int running_ = 0;  // callbacks, one inside another: a test or a device may call in the middle of one
    std::mutex postedMutex_;
    std::vector<Callback<>> posted_;
    std::vector<std::shared_ptr<Worker>> workers_;  // the last member, so the first to go
};
inline Service<Loop> loop;
