#pragma once
#include "src/manager/connectionManager.h"
#include "src/view/ui/fillBar.h"
#include "src/view/ui/mainbar/barComponent.h"

// The player's picture, level, and how far the next one is.
class ProfilIcon : public BarComponent {
public:
    ProfilIcon() = default;
    explicit ProfilIcon(const Options&);

private:
    void update(const ChangeEventVO& change);
    void wear(bool golden);
    void showAvatar();
    void start() override { update({}); }
    void stop() override { bar_->stopLight(); }

    Ref<Group> ground_, avatarHolder_, barHolder_;
    Ref<Image> premium_;
    Ref<Text> level_;
    Ref<FillBar> bar_;
    std::string avatar_;
    std::optional<bool> golden_;
};
