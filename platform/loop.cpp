#include "platform/loop.h"

#include <algorithm>
#include <exception>
#include <thread>

#include "platform/screen.h"

long Loop::after(Millis time, Callback<> f, LifeRef life, Millis period, int times) {
    long id = newId();
    Millis due = now_ + std::max(time, 1ms);
    timers_.emplace(Due{due, id}, Timer{std::move(f), std::move(life), std::max(period, 1ms), times});
    dueOf_[id] = due;
    return id;
}

long Loop::eachFrame(Callback<double> f, LifeRef life) {
    frames_.push_back({newId(), std::move(f), std::move(life), now_});
    return frames_.back().id;
}

void Loop::cancel(long id) {
    if (auto timer = dueOf_.find(id); timer != dueOf_.end()) {
        timers_.erase({timer->second, id});
        dueOf_.erase(timer);
    }
    paused_.erase(id);
    std::erase_if(frames_, [&](auto& frame) { return frame.id == id; });
}

void Loop::pause(long id) {
    auto due = dueOf_.find(id);
    if (due == dueOf_.end()) return;
    auto node = timers_.extract({due->second, id});
    paused_[id] = {due->second - now_, std::move(node.mapped())};
    dueOf_.erase(due);
}

void Loop::resume(long id) {
    auto paused = paused_.extract(id);
    if (!paused) return;
    auto& [left, timer] = paused.mapped();
    Millis due = now_ + std::max(left, 1ms);
    timers_.emplace(Due{due, id}, std::move(timer));
    dueOf_[id] = due;
}

void Loop::post(Callback<> f) {
    {
        std::lock_guard lock(postedMutex_);
        posted_.push_back(std::move(f));
    }
    wake();
}

struct Loop::Worker {
    std::jthread thread;
};

void Loop::employ(Work work) {
    auto worker = workers_.emplace_back(std::make_shared<Worker>()).get();
    worker->thread = std::jthread([this, worker, work = std::move(work)](const std::stop_token& stop) {
        post([this, worker, done = work([&] { return stop.stop_requested(); })] {
            std::erase_if(workers_, [&](auto& one) { return one.get() == worker; });
            done();
        });
    });
}

void Loop::awaitWorkers() {
    for (auto& worker : workers_)
        if (worker->thread.joinable()) worker->thread.join();
}

void Loop::run(const Callback<>& f) {
    changed_ = true;
    ++running_;
    try {
        f();
    } catch (const std::exception& error) { onError(error.what()); } catch (...) {
        onError("unknown error");
    }
    if (--running_ > 0) return;  // the function that has called this one may belong to one of the dead
    while (!graveyard_.empty()) std::exchange(graveyard_, {}).clear();
}

void Loop::step(Millis passed) {
    sinceStart_ += passed;
    epoch_ += double(passed.count()) / 1000;
    if (!suspended_) runTimers(now_ + passed);
    std::vector<Callback<>> posted;
    {
        std::lock_guard lock(postedMutex_);
        posted.swap(posted_);
    }
    for (auto& f : posted) run(f);
    if (suspended_) return;
    if (moving_ && motions) {
        changed_ = true;
        moving_ = motions();
    }
    runFrames(passed);
}

void Loop::runTimers(Millis until) {
    while (!timers_.empty() && timers_.begin()->first.first <= until) {
        auto first = timers_.extract(timers_.begin());
        auto [due, id] = first.key();
        Timer& timer = first.mapped();
        now_ = std::max(now_, due);
        dueOf_.erase(id);
        if (timer.life && timer.life->over) continue;
        Callback<> f = timer.f;
        if (timer.left != 1) {
            if (timer.left > 1) --timer.left;
            first.key() = {due + timer.period, id};
            dueOf_[id] = due + timer.period;
            timers_.insert(std::move(first));
        }
        run(f);
        if (suspended_) return;
    }
    now_ = until;
}

void Loop::runFrames(Millis passed) {
    std::erase_if(frames_, [](auto& frame) { return frame.life && frame.life->over; });
    auto now = frames_;
    for (auto& frame : now) {
        bool stillThere = std::any_of(frames_.begin(), frames_.end(), [&](auto& f) { return f.id == frame.id; });
        Millis own = std::min(passed, now_ - frame.joined);  // after a long rest a new one begins at its beginning
        if (!stillThere || own <= 0ms || (frame.life && frame.life->over)) continue;
        if (screen) screen->hurry();
        run([&] { frame.f(double(own.count()) * 30 / 1000); });
    }
}

Millis Loop::untilNextTimer(Millis atMost) const {
    if (timers_.empty() || suspended_) return atMost;
    return std::clamp(timers_.begin()->first.first - now_, 0ms, atMost);
}
