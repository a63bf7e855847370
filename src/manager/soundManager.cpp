#include "src/manager/soundManager.h"

#include <algorithm>

#include "platform/device.h"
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

void SoundManager::add(const std::string& path, const std::string& id, Folder folder, bool lazy) {
    std::string file = files->path(path, folder);
    if (file.empty()) return reports->add("missing", {{"sound", id}});
    auto& sound = sounds_[id] = {file};
    if (!lazy) load(sound);
}

void SoundManager::load(Sound& sound) {
    if (!std::exchange(sound.isLoaded, true)) audio->load(sound.file);
}

void SoundManager::play(const std::string& id, Playing how, double volumeOffset) {
    auto known = sounds_.find(id);
    if (known == sounds_.end()) return;
    load(known->second);
    if (!enabled_) return;
    if (!how.channel) how.channel = findFreeChannel();
    setVolumeToChannel(volume_ + volumeOffset, how.channel);
    known->second.channel = audio->play(known->second.file, how);
    onChannel_[how.channel] = id;
}

int SoundManager::findFreeChannel() const {
    int channel = 1;
    while (channel < channels && audio->isPlaying(channel)) ++channel;
    return channel;
}

void SoundManager::playSFX(const std::string& id, const Playing& how, double volumeOffset) {
    if (!sounds_.contains(id)) add("assets/sounds/sfx/" + id + ".mp3", id);
    play(id, how, volumeOffset);
}

void SoundManager::playWhile(Scope& lives, const std::string& id, const Playing& how) {
    playSFX(id, how);
    lives.onEnd([id] { soundManager->stopSound(id); });
}

void SoundManager::playMusic(const std::string& id, const Playing& how, double volumeOffset) {
    if (!sounds_.contains(id)) add("assets/sounds/music/" + id + ".mp3", id);
    play(id, how, volumeOffset);
}

void SoundManager::playSFXTimed(const std::string& id, const Playing& how, double volumeOffset) {
    Millis now = loop->sinceStart();
    auto [last, isFirst] = lastHits_.try_emplace(id, now);
    if (!isFirst && now - last->second <= 300ms) return;
    last->second = now;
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
    auto sound = sounds_.find(id);
    if (sound != sounds_.end() && onChannel_[sound->second.channel] == id) audio->stop(sound->second.channel);
    stopDelayed(id);
}

void SoundManager::stopDelayed(const std::string& id) {
    auto [first, last] = delayed_.equal_range(id);
    for (auto delayed = first; delayed != last; ++delayed) cancel(delayed->second);
    delayed_.erase(first, last);
}

void SoundManager::stopAllDelayedSounds() {
    for (auto& [id, timer] : delayed_) cancel(timer);
    delayed_.clear();
}

void SoundManager::stopAll() {
    stopAllDelayedSounds();
    for (int channel = 1; channel <= channels; ++channel) audio->stop(channel);
}

void SoundManager::remove(const std::string& id) {
    auto sound = sounds_.find(id);
    if (sound == sounds_.end()) return;
    stopSound(id);
    audio->release(sound->second.file);
    sounds_.erase(sound);
}

void SoundManager::removeAll() {
    stopAll();
    for (auto& [id, sound] : std::exchange(sounds_, {})) audio->release(sound.file);
}

void SoundManager::setVolumeToChannel(double volume, int channel) {
    audio->setVolume(std::clamp(volume, 0.0, 1.0), channel);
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
