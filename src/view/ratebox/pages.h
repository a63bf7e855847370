#pragma once
#include "platform/display.h"
#include "src/manager/roles.h"
#include "src/manager/view.h"
#include "src/view/ui/genericMessage.h"

// What asks the player for his opinion: one page at a time in a frame, and the way to the store. Whoever leaves without
// an answer is asked again later.
class RatePages : public Overlay, public TakesBackKey {
public:
    void init(const Params& params) override;
    void onBackKey() override { frame_->getCloseButton()->callback(); }

protected:
    static std::string say(const char* text);  // with the app's name
    void leave(bool isAnswered);
    // The frame closes the box without an answer unless it says otherwise.
    void turnTo(const std::string& screen, const std::string& title, double size, MessageLayerVO frame);
    Ref<Text> addDescription(const std::string& text, double y, double size, double width = 400);
    void showRating(const std::string& screen, MessageLayerVO frame);

    Ref<Group> page_;

private:
    Ref<GenericMessage> frame_;
    bool isAnswered_ = false;
};
