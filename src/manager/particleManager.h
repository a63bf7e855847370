#pragma once
#include <string>
#include <vector>

#include "platform/particles.h"

// Moves all particles, once a frame, while any view shows some. Each view registers a name of its own for that time.
class ParticleManager : Scope {
public:
    void registerParticleUpdate(const std::string& name);
    void unRegisterParticleUpdate(const std::string& name);
    void unRegisterAllParticleUpdates();  // all particles and their emitters go
    Particles& getParticleClass() const { return *particles; }

private:
    void run();
    void stop();

    std::vector<std::string> names_;
    long frames_ = 0;  // while it runs
};
inline Service<ParticleManager> particleManager;
