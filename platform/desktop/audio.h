#pragma once
#include <map>

#include "platform/audio.h"
#include "platform/scope.h"

struct Mix_Chunk;

// Plays through this machine's sound device, which keeps silent while the app is suspended.
class DesktopAudio : public Mixer {
public:
    DesktopAudio();  // throws when there is no sound device
    ~DesktopAudio() override;
    bool load(const std::string& file) override;
    void release(const std::string& file) override;

protected:
    Millis length(const std::string& file) override;
    void begin(int channel, const std::string& file, const Playing& how) override;
    void halt(int channel) override;
    void volumeChanged(int channel) override;

private:
    std::map<std::string, Mix_Chunk*> sounds_;
    std::array<Mix_Chunk*, channelCount + 1> playing_ = {};
    Scope scope_;
};

std::unique_ptr<Audio> openAudio();  // a silent one on machines without a sound device
