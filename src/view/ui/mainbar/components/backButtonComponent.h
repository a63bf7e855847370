#pragma once
#include "src/view/ui/mainbar/barComponent.h"

// One step back: out of a game, into the lobby. While the screen changes it is a spinning sign.
class BackButtonComponent : public BarComponent {
public:
    struct Options {
        bool hasLabel = true;
    };
    BackButtonComponent() = default;
    explicit BackButtonComponent(const Options&);
    void blockButton(bool busy);
    void update();

private:
    void addLabel(double x, double width);
    bool canGoBack() const;

    Ref<Group> button_;
    Ref<Image> spinner_;
    bool busy_ = false;
    Scope spin_;
};
