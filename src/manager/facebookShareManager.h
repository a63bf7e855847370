#pragma once
#include <string>

// Stories on the wall of the player's social network.
namespace facebookShareManager {
struct Story {
    std::string description = {}, picture = {};  // a full address
    std::string link = {};                       // "": the casino's web site
};
bool isFeatureAvailable();
void shareWithFacebook(const Story& story);
}  // namespace facebookShareManager
