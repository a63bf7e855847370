#pragma once
#include "src/view/ingamenotification/slidingBanner.h"

// A strip in the colours of its feature, with light from both sides, a title and a green line below it.
class TitledBanner : public SlidingBanner {
protected:
    // `art` is its folder of pictures. A tap makes it leave.
    void build(const std::string& art, const char* title, const std::string& line, Callback<> onTap = {});
    void shown() override;
    Ref<Text> write(double y, const std::string& text, double size, const Color& color);  // nobody sees it yet
    void dropIn(const Ref<Text>& text, double way, const Motion& how);

    Ref<Text> title_, line_;

private:
    Ref<RemoteSourceImage> left_, right_;
};
