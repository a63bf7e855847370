#pragma once
#include "src/view/eventsystem/superTeaser.h"

// The panels beside the main bar: one of a timed event, and the drawer for who has not registered yet.
class SuperTeasers : Scope {
public:
    ~SuperTeasers();
    bool show(const std::string& slug, bool autoHide, bool viaEvents);
    void open();  // the one shown last
    void hide();
    std::shared_ptr<SuperTeaser> openOne() const;
    bool leave();  // closes what is open; false: nothing is
    void setVisible(bool visible);
    void toFront() { group_->toFront(); }
    void takeNewTexts();
    void deleteLogin();

private:
    using Panel = std::shared_ptr<SuperTeaser>;
    bool add(Panel& place, const Panel& panel, const SuperTeaserVO& what);
    void remove(Panel& place);

    Ref<Group> group_;
    Panel event_, login_;
    std::weak_ptr<SuperTeaser> current_;
};
