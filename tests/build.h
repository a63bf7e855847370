#pragma once
#include <filesystem>
#include <string>

// Beside this program's own folder lie the app's resources, what the service hands out, and the pictures that tests
// save.
inline const std::string buildFolder = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
