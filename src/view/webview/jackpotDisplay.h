#pragma once
#include "platform/value.h"
#include "src/view/webview/jackpotPlate.h"

// The strip between main bar and game: the game's one or three jackpots among lights that flash when they grow.
class JackpotDisplay : public Widget {
public:
    struct Options {
        Value game = {};
    };
    JackpotDisplay() = default;
    explicit JackpotDisplay(const Options& o);

private:
    struct Light {
        std::vector<Ref<Object>> shine;  // not seen at rest
        bool isDot = false, isOn = true;
    };
    void buildSingle();
    void buildTriple();
    void addLights(const Point& place, bool isDot, double size = 1);
    void update();
    void updateSingle();
    void updateTriple();
    bool isLocked(size_t jackpot) const;  // the last bet was too low for it
    void showLocks();
    void lightUp(bool isOpen);
    void startSpinAnim();
    void flash(const Light& light, double brightness = 1);

    Value jackpots_;
    Ref<Group> bar_;
    std::vector<Ref<JackpotPlate>> plates_;
    std::vector<Light> lights_;  // from the outer ends to the middle
    double told_[3] = {};        // amounts whose growth has been shown
};
