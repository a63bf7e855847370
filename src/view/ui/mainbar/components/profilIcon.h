#pragma once
#include "src/manager/connectionManager.h"
#include "src/view/ui/fillBar.h"
#include "src/view/ui/mainbar/barComponent.h"

// The player's picture, level, and how far the next one is.
class ProfilIcon : public BarComponent {
public:
    ProfilIcon() = default;
    explicit ProfilIcon(const Options&);
    void activateChat() { chat_->visible = true; }  // a way to the chat, until the next change

private:
    void update(const ChangeEventVO& change);
    void wear(bool golden);
    void showAvatar(bool isNew);
    void start() override { update({}); }
    void stop() override { bar_->stopLight(); }

    Ref<Group> ground_, avatarHolder_, barHolder_;
    Ref<Image> premium_, chat_;
    Ref<Text> level_;
    Ref<FillBar> bar_;
    std::string avatar_;
    std::optional<bool> golden_;
};
