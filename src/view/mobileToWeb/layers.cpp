#include "platform/device.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/infoLayer.h"

namespace {
class WebLayerTexts : public InfoLayer {
protected:
    Ref<Text> addLine(const char* key, const Place& where, double size, double width, bool bold = false) {
        Value address{{"codeurl", mobileToWebManager->getCodeAddress()}};
        return content_->add<Text>(
            where, {.text = _S(key, address), .font = bold ? boldFont : regularFont, .size = size, .fit = width});
    }
};

// The casino has a web site too.
class Teaser : public WebLayerTexts {
public:
    Teaser() { waitsAt_ = 0; }  // its texts can be read at once

private:
    void init(const Params& params) override {
        InfoLayer::init(params);
        auto first = addLine("mobileToWeb.teasertext1", {.x = -145, .y = -20, .anchorX = 0}, 14, 0);
        addLine("mobileToWeb.teasertext2", {.x = -145, .y = 5, .anchorX = 0}, 14, 160, true);
        auto last = addLine("mobileToWeb.teasertext3", {.x = -145, .y = 29, .anchorX = 0}, 14, 0);
        for (auto& line : {first, last}) scaleText(line, 160, true);
        first->size = last->size = std::min(first->size, last->size);
    }
};
const ViewModule<Teaser> teaser{"src.view.mobileToWeb.teaser"};

// A code that takes the player's chips there. It is renewed for as long as the layer is open, also when the phone has
// slept while he sat at his computer.
class TransferCode : public WebLayerTexts, public OutlastsAbsence {
    Ref<Text> code_;
    long nextFetch_ = 0;

    void init(const Params& params) override {
        InfoLayer::init(params);
        addLine("mobileToWeb.header", {.y = -60}, 15, 360);
        code_ = content_->add<Text>({.y = -10},
            {.font = boldFont, .size = 60, .fit = 360, .outline = 1, .outlineColor = hex2rgb("ce42f4").withAlpha(0.5)});
        addLine("mobileToWeb.text1", {.y = 50}, 13, 360);
        addLine("mobileToWeb.text2", {.y = 67}, 13, 360);
        addLine("mobileToWeb.text3", {.y = 84}, 13, 360);
        fetchCode(true);
        listen(device->system, [this](SystemEvent event) {
            if (event == SystemEvent::resume) fetchCode();  // the code has run out while the phone slept
        });
    }

    void fetchCode(bool isFirst = false) {
        cancel(nextFetch_);
        connectionManager->retrieveMobile2Web(
            owned([this](const Value& answer) { showCode(answer["transfer"]); }), owned([=, this](const Value&) {
                if (connectionManager->isRefusalKnown()) return;  // the player has given it up
                if (isFirst) uiManager->tellRefusal();
                showCode({});
            }));
    }

    void showCode(const Value& transfer) {
        auto expires = transfer["expires"].number();
        double left = -1;
        if (transfer["code"] && expires) {
            code_->text = transfer["code"].text();
            left = *expires - dataManager->getServerTime();
        }
        if (left < 0) left = 3;
        cancel(nextFetch_);
        nextFetch_ = after(Millis(long(left * 1000)) + 3s, [this] { fetchCode(); });
    }
};
const ViewModule<TransferCode> code{"src.view.mobileToWeb.overlay"};
}  // namespace
