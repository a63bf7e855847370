#include <cmath>

#include "src/data/vo/featureLoaderParamsVO.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/log.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/genericMessage.h"

namespace {
constexpr double titleY = -46, lineY = -10, sizeY = 13.5, buttonY = 44;  // on the frame

double megabytes(double bytes) { return std::round(std::round(bytes / 1024) / 1024 * 100) / 100; }

// Fetches the pictures of a feature before it opens. Without Wi-Fi the player is asked first, if there is much to load.
class FeatureLoader : public Overlay {
    FeatureLoaderParamsVO feature_;
    FeatureState state_;
    Ref<GenericMessage> frame_;
    Ref<Text> line_, error_;
    Ref<Group> question_;

    void init(const Params& params) override {
        feature_ = params.as<FeatureLoaderParamsVO>();
        if (feature_.featureName.empty()) return uiManager->hideOverlay();
        build();
        state_ = assetFeatureLoadManager->checkFeatureInfoState(feature_.featureName);
        bool fromNetwork = state_.needLoadingZipFile || state_.fileVersionChanged;
        bool mayAsk = !feature_.forceDownload && !deviceConfig->isWifiConnection();
        if (fromNetwork && mayAsk) return askForSize();
        load();
    }

    void build() {
        auto close = [] { uiManager->hideOverlay(); };
        frame_ = root()->add<GenericMessage>(
            layoutManager->getCenter(), {.type = "shop", .onClose = close, .contentHeight = 35});
        addText(frame_, titleY, 24, feature_.featureText, 180);
        line_ = addText(frame_, lineY, 20, _S("featureloader.wait"));
        error_ = frame_->add<Text>({.y = lineY}, {.font = boldFont, .size = 14, .fit = 360, .fill = hex2rgb("EE2222")});
    }
    static Ref<Text> addText(const Ref<Group>& group, double y, double size, const std::string& text, double fit = 0) {
        return group->add<Text>({.y = y}, {.text = text, .font = boldFont, .size = size, .fit = fit, .shadow = 0.8});
    }

    void askForSize() {
        std::string name = feature_.featureName;
        auto sizeIsKnown = [=, this, root = root(), result = result()](std::optional<double> bytes) {
            if (root && bytes) return megabytes(*bytes) > dataManager->getFeatureDownloadSize() ? ask(*bytes) : load();
            std::string report = "FeatureLoader Error 2005 - FeatureName: " + name;
            apteligentManager->logBreadcrump(report);
            __logError(report);
            result(false, AssetFeatureLoadManager::packageMissing);
        };
        assetFeatureLoadManager->getFeatureFileDownloadInfo(name, sizeIsKnown);
    }

    void ask(double bytes) {
        line_->visible = false;
        question_ = frame_->add<Group>();
        addText(question_, lineY, 18,
            _S(state_.fileVersionChanged ? "featureloader.upatequestion" : "featureloader.installquestion"));
        addText(question_, sizeY, 18, _S("featureloader.size", {{"value", megabytes(bytes)}}));
        question_->add<GenericButton>({.y = buttonY},
            {.label = _S("featureloader.downloadbutton"),
                .width = 200,
                .height = 35,
                .onTap = [this] { load(); },
                .fontSize = 18});
        // Who closes the question goes on with the old pictures and is not asked again.
        if (state_.fileVersionChanged) assetFeatureLoadManager->disableUpdateFeatureFlag(feature_.featureName);
    }

    void load() {
        question_->removeSelf();
        line_->visible = true;
        error_->text = "";
        assetFeatureLoadManager->initFeature(feature_.featureName, result(),
            owned([this](const PackageProgress& progress) { show(progress); }), state_.fileVersionChanged);
    }

    void show(const PackageProgress& progress) {
        if (progress.step == PackageProgress::checkAssets) return;
        frame_->getCloseButton()->visible = progress.step == PackageProgress::finished;
        if (progress.step == PackageProgress::unzip) line_->text = _S("featureloader.provide");
        if (progress.step == PackageProgress::finished) line_->text = _S("featureloader.complete");
        if (progress.step != PackageProgress::download || progress.expected <= 0) return;
        double percent = std::round(100 * progress.bytes / progress.expected);
        line_->text = _S("featureloader.load", {{"value", percentText(percent)}});
    }

    // A load goes on for the next time when the player closes this popup, but what was given up does not open.
    Callback<bool, int> result() {
        return [this, root = root(), done = feature_.onCompleteCallback](bool ok, int error) {
            if (root) return finish(ok, error);
            done(false, error);
        };
    }

    void finish(bool ok, int error) {
        if (!ok) line_->text = "";
        error_->text = assetFeatureLoadManager->getErrorMassage(error);
        frame_->getCloseButton()->visible = !ok;
        if (error == AssetFeatureLoadManager::busy) return void(after(1s, [this] { load(); }));
        after(ok ? 500ms : 30s, [=, done = feature_.onCompleteCallback] {
            uiManager->hideOverlay();
            done(ok, error);
        });
    }
};

const ViewModule<FeatureLoader> module{"src.view.featureLoader.overlay"};
}  // namespace
