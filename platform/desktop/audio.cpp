#include "platform/desktop/audio.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <algorithm>
#include <stdexcept>

#include "platform/device.h"
#include "platform/silentAudio.h"

namespace {
constexpr int rate = 44100, bytesPerFrame = 4, buffer = 1024;  // 16 bits, left and right
constexpr int fade = 250;                                      // milliseconds: what is cut off clicks
}  // namespace

DesktopAudio::DesktopAudio() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO)) throw std::runtime_error(SDL_GetError());
    if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, 2, buffer, nullptr, 0)) {
        std::string why = Mix_GetError();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        throw std::runtime_error(why);
    }
    Mix_AllocateChannels(channelCount);
    scope_.listen(device->system, [](SystemEvent event) {
        if (event == SystemEvent::suspend) Mix_Pause(-1);
        if (event == SystemEvent::resume) Mix_Resume(-1);
    });
}

DesktopAudio::~DesktopAudio() {
    Mix_HaltChannel(-1);
    for (auto& [file, sound] : sounds_) Mix_FreeChunk(sound);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool DesktopAudio::load(const std::string& file) {
    if (sounds_.contains(file)) return true;
    Mix_Chunk* sound = file.empty() ? nullptr : Mix_LoadWAV(file.c_str());
    if (sound) sounds_[file] = sound;
    return sound;
}

void DesktopAudio::release(const std::string& file) {
    auto sound = sounds_.extract(file);
    if (!sound) return;
    for (int channel = 1; channel <= channelCount; ++channel)
        if (playing_[size_t(channel)] == sound.mapped()) stop(channel);
    Mix_FreeChunk(sound.mapped());
}

Millis DesktopAudio::length(const std::string& file) {
    return load(file) ? std::max(1ms, Millis(sounds_[file]->alen * 1000ll / (rate * bytesPerFrame))) : 0ms;
}

void DesktopAudio::begin(int channel, const std::string& file, const Playing& how) {
    Mix_HaltChannel(channel - 1);  // it may still fade
    playing_[size_t(channel)] = sounds_[file];
    volumeChanged(channel);
    int atMost = how.duration > 0ms ? int(how.duration.count()) : -1;
    Mix_FadeInChannelTimed(channel - 1, sounds_[file], how.loops, int(how.fadeIn.count()), atMost);
}

void DesktopAudio::halt(int channel) {
    playing_[size_t(channel)] = nullptr;
    Mix_FadeOutChannel(channel - 1, fade);
}

void DesktopAudio::volumeChanged(int channel) { Mix_Volume(channel - 1, int(volume(channel) * MIX_MAX_VOLUME)); }

std::unique_ptr<Audio> openAudio() {
    try {
        return std::make_unique<DesktopAudio>();
    } catch (const std::runtime_error&) { return std::make_unique<SilentAudio>(); }
}
