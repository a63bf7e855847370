#pragma once
#include "platform/display.h"

// How far the wheel is charged, with what it is worth above it: blue for prizes, golden for mega spins. Its origin is
// the middle of the bar.
class ChargeColumn : public Widget {
public:
    struct Options {
        bool isMega = false;
        double charge = 0;
    };
    ChargeColumn() = default;
    explicit ChargeColumn(const Options& o);
    void showPrize(const std::string& slug);

private:
    void addBox(bool isFull);
    void addMilestones();
    void addFlag();
    void fill();

    bool isMega_ = false;
    double charge_ = 0;
    Ref<Group> bar_, box_;
};
