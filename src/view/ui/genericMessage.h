#pragma once
#include "src/data/vo/messageLayerVO.h"
#include "src/view/ui/touchButtons.h"

// The box of a message, centred where it stands, over a darkened screen. A message on its own is shown with
// uiManager->showMessageLayer; a view that draws into such a frame adds one:
//     frame_ = root()->add<GenericMessage>({…}, {.type = "content", .button = …, .contentHeight = 150});
class GenericMessage : public Widget {
public:
    using Options = MessageLayerVO;
    GenericMessage() = default;
    explicit GenericMessage(const MessageLayerVO& message);
    const Ref<TouchGroupButton>& getCloseButton() const { return closeButton_; }
    void goBack();                               // its close button, or where there is none its only answer
    double titleY() const { return top_ + 35; }  // of the sign at its head
    using Scope::onEnd;

private:
    struct Frame;
    void buildFrame(const Frame& frame);
    void buildMessage();
    void buildCoins();
    void buildPicture();
    void addTitle(const std::string& text, double size, double y, double width);
    void addDescription(const std::string& text, double y);
    void addButton(const std::string& label);
    void answer();
    void addCloseButton();

    MessageLayerVO vo_;
    Ref<Group> box_;
    double top_ = 0;                         // of the box, from its middle
    double headHeight_ = 0, bottomTop_ = 0;  // from its top
    Ref<TouchGroupButton> closeButton_;
};
