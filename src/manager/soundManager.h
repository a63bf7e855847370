#pragma once
#include <map>
#include <string>

#include "platform/audio.h"
#include "platform/scope.h"

// Sounds by id. Each is loaded when it is first played. The player can switch them all off.
class SoundManager : Scope {
public:
    SoundManager();

    void playSFX(const std::string& id, const Playing& how = {}, double volumeOffset = 0);
    void playSFXTimed(const std::string& id, const Playing& how = {}, double volumeOffset = 0);  // once in 300 ms
    void playMusic(const std::string& id, const Playing& how = {}, double volumeOffset = 0);
    void playDelayedSound(const std::string& id, Millis delay, const Playing& how = {}, double volumeOffset = 0);
    void stopSound(const std::string& id);  // also one that has yet to come
    void stopAll();

    void setVolume(double volume);  // 0 to 1
    bool isEnabled() const { return enabled_; }
    void setEnabled(bool on);  // and remembers it

private:
    struct Sound {
        std::string file;
        int channel = 0;       // of its last play
        Millis lastHit = -1s;  // of its last timed play
    };
    void play(const std::string& folder, const std::string& id, Playing how, double volumeOffset);
    int findFreeChannel() const;

    std::map<std::string, Sound> sounds_;
    std::multimap<std::string, long> delayed_;  // id → timer
    double volume_ = 1;
    bool enabled_ = true;
};
inline Service<SoundManager> soundManager;
