#pragma once
#include "src/view/ui/touchButtons.h"

struct PopupMenuEntryVO {
    std::string icon;  // "friends": the pictures popup/btn_friends_on and …_off; with a folder an asset name of its own
    std::string label;
    Callback<> onSelect;  // also when it is selected already
    bool active = false;  // selected from the start
    int badge = 0;
    Callback<> onBadgeSeen = {};  // the badge goes when the entry is selected
    Color labelColor = white;
    double labelWidth = 38;
    std::string labelBackground = {};
};

// Walls for such a frame: a picture four times over a black plate, mirrored at the joints, and the picture of the
// season, if it has one.
Ref<Group> mirroredBackground(const std::string& picture);
Ref<Object> seasonBackground();

// The frame of the large popups: a wall that covers the screen, the player's chips and a button that closes the
// overlay.
//     frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
class PopupFrame : public Widget {
public:
    struct Options {
        Ref<Object> background = {};  // none: the usual wall
        Callback<> onClose = {};      // after the overlay was hidden by the frame's button
    };
    PopupFrame() = default;
    explicit PopupFrame(const Options& o);

    void addMenu(const std::vector<PopupMenuEntryVO>& entries, const std::string& background = "popup/navi");
    void select(int entry);  // counted from 0
    void light(int entry);   // without calling back
    void setBadge(int entry, int count);
    const Ref<TouchToggleButton>& getMenu(int entry) const { return buttons_[size_t(entry)]; }
    const Ref<Image>& getBg() const { return menuBackground_; }  // of the menu

    const Ref<Group>& getBackgroundAddition() const { return addition_; }  // between the wall and everything else
    double getMenuWidth() const;                                           // 0 on an upright screen
    double getInnerWidth() const;                                          // beside the menu
    double getInnerHeight() const;
    void hideCloseButton() { closeButton_->visible = false; }
    void showCloseButton() { closeButton_->visible = true; }

private:
    void buildWallet();
    void updateWallet();
    Ref<Group> face(const PopupMenuEntryVO& entry, const char* state) const;

    Ref<Group> addition_, walletBar_, menu_;
    Ref<Text> wallet_;
    double shownWallet_ = 0;
    Ref<TouchGroupButton> closeButton_;
    Ref<Image> menuBackground_;
    std::vector<PopupMenuEntryVO> entries_;
    std::vector<Ref<TouchToggleButton>> buttons_;
    std::vector<Ref<Group>> badges_;
    int active_ = -1;
};
