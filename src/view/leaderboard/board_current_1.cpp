#include "platform/scroll.h"
#include "platform/value.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/view.h"
#include "src/view/ui/closeButton.h"
#include "src/view/ui/playerPicture.h"

namespace {
constexpr double width = 440, rowHeight = 34;

// An earlier draft of the ranking with sample words. Nothing opens it any more. Parameters: a list of {name, avatar}.
class SampleRanking : public Overlay {
    Ref<ScrollView> list_;
    double y_ = 0;

    void init(const Params& params) override {
        auto layer = root()->add<Group>(layoutManager->getCenter());
        layer->add<Darkener>();
        double height = layoutManager->getHeight() - 20;
        list_ = layer->add<ScrollView>({}, {.width = width, .height = height, .horizontal = false});
        addCloseButton(layer);
        auto players = params.as<Value>().items();
        // A short list begins with the fourth place.
        size_t first = players.size() > 10 ? 1 : 4;
        addHead("Mein Rank");
        for (size_t i = 0; i < players.size() && first + i <= 13; ++i) {
            addRow(first + i, players[i]);
            if (i == 0) addHead("Die besten Spieler");
        }
        list_->setScrollSize(0, y_);
    }

    void write(double x, const std::string& text, double size, double below = 0) {
        list_->content()->add<Text>(
            {.x = x, .y = y_ + rowHeight / 2 + below, .anchorX = 0}, {.text = text, .font = boldFont, .size = size});
    }

    void addHead(const char* section) {
        write(8, section, 11, -7);
        for (auto& [x, column] : {std::pair{8., "RANK"}, {90., "PLAYER"}, {250., "LEVEL"}, {330., "REWARD"}})
            write(x, column, 6, 9);
        y_ += rowHeight;
    }

    void addRow(size_t place, const Value& player) {
        double middle = y_ + rowHeight / 2;
        auto content = list_->content();
        content->add<Shape>({.x = width / 2, .y = middle},
            {.width = width, .height = rowHeight - 2, .radius = 4, .fill = white.withAlpha(0.1)});
        if (place > 3) {
            std::string badge = place < 7                   ? "rank" + std::to_string(place - 3)
                                : place == 7 || place == 13 ? "rank4"
                                                            : "rank-list";
            assetManager->getImageRectAdd(content, "leaderboard/" + badge + "_icon", {.x = 24, .y = middle});
        }
        content->add<PlayerPicture>({.x = 70, .y = middle}, {.avatar = player["avatar"].text()});
        write(90, player["name"].text(), 10);
        write(250, "120", 12);
        write(330, std::to_string(place) + ".000.000", 9, -5);
        write(330, "Bonus", 6, 7);
        y_ += rowHeight;
    }
};
const ViewModule<SampleRanking> module{"src.view.leaderboard.board_current_1"};
}  // namespace
