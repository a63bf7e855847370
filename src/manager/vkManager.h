#pragma once
#include "platform/service.h"

// A login by VK, for an edition that brings its plug-in.
class VkManager {
public:
    void login() const;
};
inline Service<VkManager> vkManager;
