#include "src/init/sequence.h"

#include "src/manager/uiManager.h"
#include "src/utils/log.h"

void Sequence::run(std::span<const Step> steps, const Pace& pace, Callback<> finished) {
    begin();
    steps_ = steps;
    pace_ = pace;
    finished_ = std::move(finished);
    taken_ = 0;
    running_ = true;
    after(pace_.pause, [this] { next(); });
}

void Sequence::stop() {
    end();
    running_ = false;
}

void Sequence::next() {
    size_t now = taken_++;
    __d(pace_.name + std::to_string(taken_));
    uiManager->updateLoginProgess(std::min(pace_.progress + 0.05 * double(now), pace_.most));
    after(pace_.pause, [this, now] {
        if (now == steps_.size()) {
            running_ = false;
            return std::exchange(finished_, {})();
        }
        __i(steps_[now].name);
        steps_[now].run(*this, owned([this, now] {
            if (taken_ == now + 1) next();
        }));
    });
}
