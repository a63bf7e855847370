#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/view.h"
#include "src/utils/effects.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/popup.h"

namespace {
// Games whose rounds bring more cards for the album: {games: slugs}.
class GamesOffers : public Overlay {
    void init(const Params& params) override {
        root()->add<PopupFrame>(layoutManager->getCenter());
        auto page = root()->add<Group>(layoutManager->getCenter());
        double width = layoutManager->getWidth();
        page->add<Text>({.y = -98},
            {.text = _S(scrapbookEventManager->getActiveLocaSlug() + ".newcards"),
                .font = boldFont,
                .size = 26,
                .fit = width - 60,
                .fill = {hex2rgb("fefe9c"), hex2rgb("f3c152")},
                .shadow = 0.8});
        page->add<Text>({.y = -70}, {.text = _S("scrapbook.more_cards"), .size = 13, .fit = width - 60, .shadow = 0.8});
        std::vector<Value> games;
        for (auto& slug : params.as<Value>()["games"].items())
            if (Value game = dataManager->getGameBySlug(slug.text())) games.push_back(game);
        double step = std::min(150.0, (width - 20) / double(games.size())), x = -step * (double(games.size()) - 1) / 2;
        for (auto& game : games) {
            Ref<Group> face = std::make_shared<Group>();
            face->add<GamePicture>({}, {.game = game, .width = 130, .height = 130});
            double size = std::min(1.0, (step - 12) / 130);
            auto button = page->add<TouchGroupButton>({.x = x, .y = 20, .xScale = size, .yScale = size},
                {.display = face, .onTap = [slug = game["slug"].text()] { gameManager->startGame(slug); }});
            from(button, {.y = 60, .alpha = 0}, {.easing = outBack});
            x += step;
        }
    }
};
const ViewModule<GamesOffers> module{"src.view.em-offer.overlay"};
}  // namespace
