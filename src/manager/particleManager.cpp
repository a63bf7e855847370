#include "src/manager/particleManager.h"

#include <algorithm>

#include "src/manager/apteligentManager.h"
#include "src/utils/log.h"

void ParticleManager::registerParticleUpdate(const std::string& name) {
    __d("RegisterParticleUpdate regName:", name);
    if (name.empty() || std::ranges::count(names_, name)) return;
    names_.push_back(name);
    if (!frames_) run();
}

void ParticleManager::unRegisterParticleUpdate(const std::string& name) {
    __d("UnregisterParticleUpdate regName:", name);
    if (std::erase(names_, name) && names_.empty()) stop();
}

void ParticleManager::unRegisterAllParticleUpdates() {
    stop();
    guarded("particle clean-up", [] { particles->cleanUp(); });
}

void ParticleManager::run() {
    apteligentManager->logBreadcrump("particleUpdateRun START");
    frames_ = eachFrame([this](double frames) {
        if (guarded("particle step", [=] { particles->step(frames); })) return;
        apteligentManager->logBreadcrump("particle step failed");
        unRegisterAllParticleUpdates();
    });
    apteligentManager->logBreadcrump("particleUpdateRun START COMPLETE");
}

void ParticleManager::stop() {
    names_.clear();
    apteligentManager->logBreadcrump("particleUpdateRun STOP");
    cancel(frames_);
    apteligentManager->logBreadcrump("particleUpdateRun STOP COMPLETE");
}
