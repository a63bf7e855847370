#pragma once
#include "platform/files.h"

// In this user's keyring where one runs and is open, otherwise in a file that only this user can read. What once began
// in the file stays there.
std::unique_ptr<Secrets> openSecrets(const std::string& file, const std::string& appId);
