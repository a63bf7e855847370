#pragma once
#include <optional>

#include "src/manager/view.h"

struct SceneEffect {
    enum Kind { none, slideLeft, fade } kind = none;
    Millis time = 0ms;
};

// Full screens, one at a time, named by their module path. Scenes are kept when they hide, until they are removed.
class Scenes : Scope {
public:
    Scenes();
    ~Scenes();

    // The new scene is the current one when this returns, also while the effect runs. Gives false for an unknown name.
    bool goTo(const std::string& name, const Params& params = {}, SceneEffect effect = {});
    const std::string& currentName() const { return name_; }  // "" = none
    std::shared_ptr<Scene> current() const { return scene(name_); }
    std::shared_ptr<Scene> scene(const std::string& name) const;
    void remove(const std::string& name);  // built afresh the next time
    const Ref<Group>& group() const { return group_; }

private:
    void finish();  // the running effect, at once

    Ref<Group> group_ = std::make_shared<Group>();
    std::map<std::string, std::shared_ptr<Scene>> kept_;
    std::string name_;
    Callback<> finish_;
    long moving_ = 0;
};
inline Service<Scenes> scenes;
