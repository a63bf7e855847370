#include "src/manager/spinManager.h"

#include <algorithm>

#include "src/manager/dataManager.h"

void SpinManager::setSpin1500TimeLeft(const Value& seconds) {
    endTime_ = dataManager->getServerTime() + seconds.number(0);
}

double SpinManager::timeLeft() const { return std::max(0., endTime_ - dataManager->getServerTime()); }

void SpinManager::updateSpins1500(const Value& timeLeft, const Value& amount, const Value& max) {
    setSpin1500TimeLeft(timeLeft);
    amount_ = amount.number(0);
    setMaxSpinAmount(max);
    updates();
}
