#include "platform/audio.h"

#include <algorithm>

int Mixer::play(const std::string& file, const Playing& how) {
    int channel = how.channel;
    for (int free = 1; !channel && free <= channelCount; ++free)
        if (!channels_[size_t(free)].busy) channel = free;
    Millis once = isChannel(channel) ? length(file) : 0ms;
    if (once <= 0ms) return 0;
    stop(channel);

    auto& now = channels_[size_t(channel)];
    now.busy = true;
    now.onComplete = how.onComplete;
    Millis time = how.loops < 0 ? 0ms : once * (how.loops + 1);
    if (how.duration > 0ms) time = time > 0ms ? std::min(time, how.duration) : how.duration;
    now.timer = time > 0ms ? loop->after(
                                 time, [this, channel] { end(channel, true); }, life_)
                           : 0;
    begin(channel, file, how);
    return channel;
}

void Mixer::end(int channel, bool complete) {
    auto& now = channels_[size_t(channel)];
    if (!std::exchange(now.busy, false)) return;
    loop->cancel(now.timer);
    if (!complete) halt(channel);
    if (auto done = std::exchange(now.onComplete, {})) loop->post([done, complete] { done(complete); });
}

void Mixer::stop(int channel) {
    if (isChannel(channel)) return end(channel, false);
    for (int each = 1; channel == 0 && each <= channelCount; ++each) end(each, false);
}

bool Mixer::isPlaying(int channel) const { return isChannel(channel) && channels_[size_t(channel)].busy; }

void Mixer::setVolume(double volume, int channel) {
    for (int each = 1; each <= channelCount; ++each) {
        if (channel != 0 && channel != each) continue;
        channels_[size_t(each)].volume = std::clamp(volume, 0.0, 1.0);
        volumeChanged(each);
    }
}

double Mixer::volume(int channel) const { return isChannel(channel) ? channels_[size_t(channel)].volume : 0; }
