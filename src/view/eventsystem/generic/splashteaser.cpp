#include "src/manager/layoutManager.h"
#include "src/manager/view.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
// Drops into the upper right corner of the splash, whose middle is its origin.
class SplashTeaser : public Overlay {
    void init(const Params& params) override {
        auto picture = teaserPicture(params.as<Value>()["teaser"], "splash");
        picture.onLoaded = [this](RemoteSourceImage& loaded) {
            auto [width, height] = layoutManager->getActualSize();
            auto& image = loaded.getImage();
            root()->x = (width - image->width()) / 2;
            root()->y = -(height + image->height()) / 2;
            to(root(), {.y = (image->height() - height) / 2}, {.time = 500ms});
        };
        root()->add<RemoteSourceImage>({}, picture);
    }
};
const ViewModule<SplashTeaser> module{"src.view.eventsystem.generic.splashteaser"};
}  // namespace
