#include "src/view/ui/countdown.h"

#include "src/manager/dataManager.h"

void Countdown::start(double end, Callback<double> show) {
    stop();
    end_ = end;
    show_ = std::move(show);
    timer_ = every(1s, [this] { tick(); });
    tick();
}

void Countdown::tick() {
    double left = end_ - dataManager->getServerTime();
    if (left <= 0) stop();
    show_(left);
}
