#pragma once
#include "platform/audio.h"
#include "platform/files.h"

// For tests, and for machines without a sound device: nothing is heard, but everything ends when it should.
class SilentAudio : public Mixer {
public:
    Millis soundLength = 1s;  // that every sound takes

    bool load(const std::string& file) override { return fileExists(file); }
    void release(const std::string&) override {}

protected:
    Millis length(const std::string& file) override { return fileExists(file) ? soundLength : 0ms; }
    void begin(int, const std::string&, const Playing&) override {}
};
