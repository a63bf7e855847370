#pragma once
#include <string>

#include "platform/display.h"

// The badge in the lower left corner of the lobby that offers an advert for chips. It stands on its place with its
// lower left corner, and shows nothing while no advert is ready.
class KwizzAdView : public Widget {
public:
    struct Options {};
    KwizzAdView() = default;
    explicit KwizzAdView(const Options&);

private:
    void check();
    void offer();
    void showTeaser(const std::string& network);
    void popIn();

    std::string network_;  // whose teaser it is
    Ref<Group> teaser_;
    Ref<Text> amount_;
    long pop_ = 0;
};
