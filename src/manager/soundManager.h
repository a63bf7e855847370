#pragma once
#include <map>
#include <string>

#include "platform/audio.h"
#include "platform/files.h"
#include "platform/scope.h"

// Sounds by id. Each is loaded when it is first played. The player can switch them all off.
class SoundManager : Scope {
public:
    SoundManager();

    // A file for an id of one's own, loaded now or when it is first played.
    void add(const std::string& path, const std::string& id, Folder folder = Folder::resources, bool lazy = false);
    void play(const std::string& id, Playing how = {}, double volumeOffset = 0);  // nothing if the id is not known

    void playSFX(const std::string& id, const Playing& how = {}, double volumeOffset = 0);
    void playSFXTimed(const std::string& id, const Playing& how = {}, double volumeOffset = 0);  // once in 300 ms
    // One that is longer than a moment ends with who plays it: soundManager->playWhile(*this, "level_up_5").
    void playWhile(Scope& lives, const std::string& id, const Playing& how = {});
    void playMusic(const std::string& id, const Playing& how = {}, double volumeOffset = 0);
    void playDelayedSound(const std::string& id, Millis delay, const Playing& how = {}, double volumeOffset = 0);
    void stopSound(const std::string& id);  // also one that has yet to come
    void stopDelayed(const std::string& id);
    void stopAllDelayedSounds();
    void stopAll();
    void remove(const std::string& id);
    void removeAll();

    void setVolume(double volume);  // 0 to 1
    double getVolume() const { return volume_; }
    void setVolumeToChannel(double volume, int channel);
    bool isEnabled() const { return enabled_; }
    void setEnabled(bool on);  // and remembers it

private:
    struct Sound {
        std::string file;
        bool isLoaded = false;
        int channel = 0;  // of its last play
    };
    void load(Sound& sound);
    int findFreeChannel() const;

    std::map<std::string, Sound> sounds_;
    std::map<std::string, Millis> lastHits_;    // of timed plays
    std::map<int, std::string> onChannel_;      // which id was played there last
    std::multimap<std::string, long> delayed_;  // id → timer
    double volume_ = 1;
    bool enabled_ = true;
};
inline Service<SoundManager> soundManager;
