#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/genericMessage.h"

namespace {
class MessageLayer : public Layer {
    void init(const Params& params) override {
        message_ = root()->add<GenericMessage>(layoutManager->getCenter(), params.as<MessageLayerVO>());
        message_->onEnd([this] { close(); });
    }
    void onBackKey() override { message_->goBack(); }

    Ref<GenericMessage> message_;
};
const ViewModule<MessageLayer> module{"src.view.ui.messageLayer"};
}  // namespace
