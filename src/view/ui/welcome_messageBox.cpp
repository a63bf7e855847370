#include <cmath>

#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/view.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/rewardCard.h"

namespace {
struct Rewards {
    double chips = 0, points = 0, premiumDays = 0;
    Value freeSpins;  // the last ones

    explicit Rewards(const Value& list) {
        for (auto& reward : list.items()) {
            std::string type = reward["type"].text(), currency = reward["currency"].text();
            double amount = reward["amount"].number(0);
            if (type == "currency" && currency == "chips") chips += amount;
            if (type == "points") points += amount;
            if (type == "premium" || (type == "currency" && currency == "premium"))
                premiumDays += std::floor(amount / 86400 + 0.5);
            if (type == "freespins") freeSpins = reward;
        }
    }
};

// Greets a player who came by a link or a push message, with a playing card for each kind of reward that it brought.
class WelcomeBox : public Layer {
    std::string slug_;
    Ref<Group> box_, hand_;
    std::vector<Ref<RewardCard>> cards_;
    Ref<GenericButton> button_;

    void init(const Params& params) override {
        auto& data = params.as<Value>();
        slug_ = data["slug"].text("welcomeback");
        auto isOdd = [](char c) { return !std::isalnum(static_cast<unsigned char>(c)) && c != '-' && c != '_'; };
        bool isSafe = !slug_.empty() && std::ranges::none_of(slug_, isOdd);  // it becomes part of an address
        if (!isSafe || !localizationManager->hasText("welcome." + slug_ + "_welcome")) slug_ = "welcomeback";

        box_ = root()->add<Group>(layoutManager->getCenter());
        box_->add<Darkener>();
        std::string language = localizationManager->getLocaleLong() == "de_DE" ? "" : "_en_GB";
        box_->add<RemoteSourceImage>(
            {}, {.art = "welcome_messages/" + slug_ + "_background" + language, .width = 480, .height = 320});
        hand_ = std::make_shared<Group>();
        addCards(Rewards(data["rewards"]));
        addTexts();
        button_ = box_->add<GenericButton>({.y = 112, .visible = false},
            {.label = _S("welcome." + slug_ + "_button_text"),
                .width = 130,
                .height = 43,
                .onTap = [this] { close(600ms); },
                .fontSize = 13});
        hand_->y = 134;
        box_->insert(hand_);
        from(box_, {.alpha = 0}, {.time = 400ms});
        deal(0);
    }

    void onBackKey() override {
        if (button_->visible) close(600ms);
    }

    void addTexts() {
        std::string welcome = _S("welcome." + slug_ + "_welcome", {{"name", dataManager->name}});
        auto paragraph = [&](const std::string& text, double y, double size, const std::string& font) {
            box_->add<Text>({.y = y},
                {.text = text, .font = font, .size = size, .width = 300, .align = Align::center, .shadow = 0.8});
        };
        if (cards_.empty()) return paragraph(welcome, 0, 16, regularFont);
        paragraph(_S("welcome." + slug_ + "_reward"), -50, 14, boldFont);
        Text::Options line{.text = welcome, .font = boldFont, .size = 22, .fit = 300 / 1.1, .fill = hex2rgb("b953d6")};
        box_->insert(createGlowText(line, Fill{black}, 0.5))->y = -83;
        line.fill = {hex2rgb("FFFFFF"), hex2rgb("FFDD9e")};
        box_->add<Text>({.y = -84}, line);
    }

    void addCards(const Rewards& won) {
        const Color brown = hex2rgb("453519"), teal = hex2rgb("35595b"), violet = hex2rgb("772c77");
        const Color sand = hex2rgb("f2cf85");
        auto title = [](const char* key) { return _S(std::string("welcomerewards.") + key); };
        if (won.chips > 0) {
            auto card = addCard({"levelup/card_bonus", formatNumber(won.chips), brown});
            card->addTitle({.text = title("card_chipbonus1"), .y = 105, .tint = sand});
            card->addTitle({.text = title("card_chipbonus2"), .y = 92, .tint = sand});
        }
        if (won.points > 0)
            addCard({"levelup/card_xp", formatNumber(won.points), teal})
                ->addTitle({.text = title("card_xpbonus1"), .y = 99, .tint = hex2rgb("c3e0e2")});
        if (won.premiumDays > 0)
            addCard({"levelup/card_premium",
                formatNumber(won.premiumDays) + " " +
                    _S(won.premiumDays == 1 ? "div.label_day" : "journey.overlay_days"),
                teal});
        if (double spins = won.freeSpins["amount"].number(0); spins > 0) {
            auto card = addCard({"levelup/card_freespin", "x" + formatNumber(spins), violet, 30});
            card->addTitle({.text = title("card_freerounds"), .y = 101, .size = 8, .tint = hex2rgb("f7b7f5")});
            card->add<Text>({.y = -20},
                {.text = _S("freespins.betsize") + " " + formatNumber(won.freeSpins["betAmount"].number(0)),
                    .size = 6,
                    .fill = violet});
            addGame(card, won.freeSpins["game"].text(won.freeSpins["publisher"].text()));
        }
    }

    Ref<RewardCard> addCard(const RewardCard::Options& look) {
        cards_.push_back(hand_->add<RewardCard>({.visible = false}, look));
        return cards_.back();
    }

    void addGame(const Ref<RewardCard>& card, const std::string& slug) {
        if (Value game = dataManager->getGameBySlug(slug)) return card->addGame(game, 66);
        card->add<RemoteSourceImage>({.y = -66, .xScale = 0.55, .yScale = 0.55},
            {.art = "welcome_messages/general/free_spin",
                .width = 110,
                .height = 110,
                .placeholder = "games/game_empty"});
    }

    // One card after the other onto a fan, then the button.
    void deal(size_t i) {
        after(500ms, [this, i] { i + 1 < cards_.size() ? deal(i + 1) : void(button_->visible = true); });
        if (i >= cards_.size()) return;
        static constexpr double fans[] = {2, 2.5, 3, 3.5};
        double step = double(i) + 1, spread = fans[cards_.size() - 1] - 1;
        cards_[i]->deal({.angle = -90 + 10 * (step - spread), .rotation = 2.5 * (step - spread)});
    }
};
const ViewModule<WelcomeBox> module{"src.view.ui.welcome_messageBox"};
}  // namespace
