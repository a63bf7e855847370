#include "src/view/ui/countdown.h"

#include <cmath>

#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/format.h"

std::string timeLeft(double seconds) {
    if (seconds <= 0) return _S("fortunewheel.expired_uc");
    double hours = std::floor(seconds / 3600), days = std::floor(hours / 24);
    if (days > 1)
        return numberText(days) + " " + _S("div.label_days") + " " + numberText(hours - 24 * days) + " " +
               _S("div.label_hoursshort");
    return days == 1 ? numberText(hours) + " " + _S("div.label_hours") : timeToClock(seconds);
}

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
