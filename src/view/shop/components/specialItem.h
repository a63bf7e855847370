#pragma once
#include "platform/display.h"

// The row under the packages: the most that an advert pays now, and the way to it.
class SpecialItem : public Widget {
public:
    struct Options {
        std::string viewType = "free_chips";  // names its pictures and texts
        Callback<> onStart = {};
    };
    explicit SpecialItem(const Options& o);

private:
    void updateData();

    Ref<Image> coin_;
    Ref<Text> before_, amount_, after_;
};
