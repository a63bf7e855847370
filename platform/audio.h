#pragma once
#include <string>

#include "platform/loop.h"

struct Playing {
    int channel = 0;  // 1 to 32; 0 = any free one
    int loops = 0;    // -1 = endless
    Millis duration = 0ms, fadeIn = 0ms;
    Callback<bool> onComplete = {};  // whether it was played to its end
};

// Sounds are known by their file. A missing file or a silent channel is no error.
class Audio {
public:
    virtual ~Audio() = default;
    virtual bool load(const std::string& file) = 0;
    virtual void release(const std::string& file) = 0;
    virtual int play(const std::string& file, const Playing& how = {}) = 0;  // the channel, 0 = not played
    virtual void stop(int channel) = 0;
    virtual bool isPlaying(int channel) const = 0;
    virtual void setVolume(double volume, int channel = 0) = 0;  // 0 to 1; channel 0 = all
    virtual double volume(int channel) const = 0;
};
inline Service<Audio> audio;
