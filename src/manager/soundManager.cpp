#include "src/manager/soundManager.h"

#include <algorithm>

#include "platform/device.h"
#include "platform/files.h"
#include "src/manager/dataManager.h"

namespace {
constexpr int channels = 32;
const std::string enabledKey = "soundEnabled";
}  // namespace

SoundManager::SoundManager() {
    Value set = dataManager->getLocalConfigValue(enabledKey);
    enabled_ = !set || set.isTrue();
    if (!set) dataManager->setLocalConfigValue(enabledKey, true);
}

void SoundManager::play(const std::string& folder, const std::string& id, Playing how, double volumeOffset) {
    auto& sound = sounds_[id];
    if (sound.file.empty()) {
        sound.file = files->path("assets/sounds/" + folder + "/" + id + ".mp3", Folder::resources);
        if (sound.file.empty()) return reports->add("missing", {{"sound", id}});
        audio->load(sound.file);
    }
    if (!enabled_) return;
    if (!how.channel) how.channel = findFreeChannel();
    audio->setVolume(std::clamp(volume_ + volumeOffset, 0.0, 1.0), how.channel);
    sound.channel = audio->play(sound.file, how);
}

int SoundManager::findFreeChannel() const {
    int channel = 1;
    while (channel < channels && audio->isPlaying(channel)) ++channel;
    return channel;
}

void SoundManager::playSFX(const std::string& id, const Playing& how, double volumeOffset) {
    play("sfx", id, how, volumeOffset);
}

void SoundManager::playMusic(const std::string& id, const Playing& how, double volumeOffset) {
    play("music", id, how, volumeOffset);
}

void SoundManager::playSFXTimed(const std::string& id, const Playing& how, double volumeOffset) {
    Millis now = loop->sinceStart();
    auto& sound = sounds_[id];
    if (now - sound.lastHit <= 300ms) return;
    sound.lastHit = now;
    playSFX(id, how, volumeOffset);
}

void SoundManager::playDelayedSound(const std::string& id, Millis delay, const Playing& how, double volumeOffset) {
    auto entry = delayed_.emplace(id, 0);
    entry->second = after(delay, [=, this] {
        delayed_.erase(entry);
        playSFX(id, how, volumeOffset);
    });
}

void SoundManager::stopSound(const std::string& id) {
    if (auto sound = sounds_.find(id); sound != sounds_.end() && sound->second.channel)
        audio->stop(sound->second.channel);
    auto [first, last] = delayed_.equal_range(id);
    for (auto delayed = first; delayed != last; ++delayed) cancel(delayed->second);
    delayed_.erase(first, last);
}

void SoundManager::stopAll() {
    for (auto& [id, timer] : delayed_) cancel(timer);
    delayed_.clear();
    for (int channel = 1; channel <= channels; ++channel) audio->stop(channel);
}

void SoundManager::setVolume(double volume) {
    volume_ = std::clamp(volume, 0.0, 1.0);
    audio->setVolume(volume_);
}

void SoundManager::setEnabled(bool on) {
    enabled_ = on;
    dataManager->setLocalConfigValue(enabledKey, on);
    if (!on) stopAll();
}
