#pragma once
#include "platform/value.h"
#include "src/view/scrapbook/album.h"

// One of the groups of a stage: how many of its cards are found, then the reward that waits, then a mark that it is
// collected.
class GroupBox : public Widget {
public:
    struct Options {
        Value group = {};  // {slug, groupId}
        Callback<GroupBox&> onTap = {};
    };
    GroupBox() = default;
    explicit GroupBox(const Options& o);

    const std::string& picture() const { return card_->name; }
    bool isFull() const { return bool(reward_); }
    bool isCollected() const { return bool(check_); }
    void addCards(double parts);  // that have just landed here
    void update();                // to what the album holds
    void collect(Callback<double /*chips*/> done);

private:
    void showStatus();
    void flash();
    void addReward();
    void shine();
    void addCheck();

    Value id_;
    double parts_ = 0;
    bool collecting_ = false;
    Ref<Group> face_, reward_;
    Ref<Object> amount_;  // of the reward
    Ref<Image> card_, frame_, check_;
    Ref<AlbumBar> bar_;
};
