#pragma once
#include <map>

#include "platform/scroll.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/view/scrapbook/groupBox.h"

// The groups of the stage in the album, and the cards that the player has found and not yet opened. It stands in the
// middle of the screen.
class AlbumCards : public Widget {
public:
    struct Options {
        Callback<> onGroupPaid = {};   // its chips are in the wallet
        Callback<> onOtherStage = {};  // another device has finished this one
    };
    explicit AlbumCards(const Options& o);

private:
    void addProgress();
    void showProgress();
    void addLanded(double parts);
    void addGroups();
    void scrollTo(const Ref<GroupBox>& box);
    void updateGroups();
    void addTicket();

    void showNewCards();
    void stackCards(double parts);
    void showFullGroup();
    void openCards();
    void revealAll(const ScrapbookEventManager::Opened& opened);
    void reveal(const Ref<Group>& card, const Ref<GroupBox>& box, double parts);
    void turnUp(const Ref<Group>& card, const Ref<GroupBox>& box, double parts);
    void land(const Ref<Group>& card, const Ref<GroupBox>& box, double parts);

    void tapped(GroupBox& box);
    void payOut(const GroupBox& box, double chips);

    Callback<> onGroupPaid_;
    double parts_ = 0;  // in the groups, as far as they have landed
    Ref<AlbumBar> progress_;
    Ref<ScrollView> scroll_;
    double end_ = 0;  // its position when the last groups are in sight
    std::map<std::string, Ref<GroupBox>> boxes_;
    Ref<Group> stack_, card_;
    Ref<AlbumBubble> bubble_;
    bool revealing_ = false;
    int flyingCards_ = 0, flyingChips_ = 0;
    long shaking_ = 0;
};
