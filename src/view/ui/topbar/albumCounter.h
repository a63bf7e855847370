#pragma once
#include "src/view/ui/mainbar/barComponent.h"

// Card parts that wait to be opened in the album, and the stage that the album has reached.
class AlbumCounter : public BarComponent {
public:
    AlbumCounter() = default;
    explicit AlbumCounter(const Options&);

private:
    void update();
    void hop();

    Ref<Group> icon_, card_;
    Ref<Text> count_;
    std::string stage_;
    double shown_ = 0;
};
