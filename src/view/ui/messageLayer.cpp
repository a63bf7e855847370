#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/genericMessage.h"

namespace {
class MessageLayer : public Layer {
    void init(const Params& params) override {
        root()->add<GenericMessage>(layoutManager->getCenter(), params.as<MessageLayerVO>())->onEnd([this] {
            close();
        });
    }
};
const ViewModule<MessageLayer> module{"src.view.ui.messageLayer"};
}  // namespace
