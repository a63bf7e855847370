#pragma once
#include <array>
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
    virtual void stop(int channel) = 0;                                      // 0 = all
    virtual bool isPlaying(int channel) const = 0;
    virtual void setVolume(double volume, int channel = 0) = 0;  // 0 to 1; channel 0 = all
    virtual double volume(int channel) const = 0;
};
inline Service<Audio> audio;

// The channels with what is on them and until when, by the app's own clock. What is heard is up to the device.
class Mixer : public Audio {
public:
    static constexpr int channelCount = 32;
    ~Mixer() override { life_->over = true; }
    int play(const std::string& file, const Playing& how = {}) override;
    void stop(int channel) override;
    bool isPlaying(int channel) const override;
    void setVolume(double volume, int channel = 0) override;
    double volume(int channel) const override;

protected:
    virtual Millis length(const std::string& file) = 0;  // 0: there is no such sound
    virtual void begin(int channel, const std::string& file, const Playing& how) = 0;
    virtual void halt(int /*channel*/) {}
    virtual void volumeChanged(int /*channel*/) {}

private:
    struct Channel {
        bool busy = false;
        long timer = 0;  // none: endless
        double volume = 1;
        Callback<bool> onComplete;
    };
    bool isChannel(int channel) const { return channel >= 1 && channel <= channelCount; }
    void end(int channel, bool complete);

    std::array<Channel, channelCount + 1> channels_;
    LifeRef life_ = std::make_shared<Life>();
};
