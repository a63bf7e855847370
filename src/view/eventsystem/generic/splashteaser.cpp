#include "src/manager/layoutManager.h"
#include "src/manager/view.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
// Drops into the upper right corner of the splash, whose middle is its origin.
class SplashTeaser : public Overlay {
protected:
    virtual void size(RemoteSourceImage::Options&) const {}  // usually that of the picture

private:
    void init(const Params& params) override {
        auto picture = teaserPicture(params.as<Value>()["teaser"], "splash");
        size(picture);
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

class ChristmasSplashTeaser : public SplashTeaser {
    void size(RemoteSourceImage::Options& picture) const override { picture.width = 175, picture.height = 160; }
};
const ViewModule<ChristmasSplashTeaser> christmas{"src.view.eventsystem.xmas2016.splashteaser"};
}  // namespace
