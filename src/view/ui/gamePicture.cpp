#include "src/view/ui/gamePicture.h"

#include "platform/files.h"
#include "src/manager/localizationManager.h"
#include "src/view/ui/remoteSourceImage.h"

GamePicture::GamePicture(const Options& o) {
    bool speaks = o.game["mobile"]["multilingual"].number(0) == 1;
    std::string name = o.game["slug"].text() + "/" + o.picture;
    if (speaks) name += "_" + localizationManager->getLocaleShort();
    std::string own = files->path("assets/games/" + name + "@2x.png", Folder::resources);
    Ref<Image> shipped;
    if (!own.empty()) shipped = add<Image>({}, {.file = own, .width = o.width, .height = o.height});
    add<RemoteSourceImage>({},
        {.art = "games-live/" + name,
            .width = o.width,
            .height = o.height,
            .placeholder = own.empty() ? "games/game_empty" : "",
            .onLoaded = [shipped](RemoteSourceImage&) { shipped->removeSelf(); },
            .onSettled = o.onSettled});
}
