// Offer pages, rewards of links and codes, and rewarded ads.
#include <algorithm>
#include <cmath>

#include "platform/address.h"
#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
// slug → {id, price, times or item …}
Value offerPages() { return readRecord("pages/offers.json"); }
}  // namespace

double newcomerUntil(const Player& player) { return player.created + 7 * day; }

bool isNewcomer(const World& world, const Player& player) {
    return !player.payments && world.now() < newcomerUntil(player);
}

void restOffer(World& world, Player& player, const std::string& slug) {
    if (auto offer = offerPages()[slug]) player.of("offers").set(offer["id"].text(), world.now() + 7 * day);
    player.of("promised").remove(slug);
}

// So many times what the shop gives for the price of `pack`, with its bonus and the player's multiplier.
double offerChips(const World& world, const Player& player, const std::string& slug) {
    if (auto promised = player.area["promised"][slug]) return promised.number(0);
    auto offer = offerPages()[slug];
    double chips = 0;
    for (auto& pack : world.config["google_shopPacks"].items())
        if (pack["id"].text().find("_" + offer["pack"].text() + "_") != std::string::npos)
            chips = pack["amount"].number(0) + pack["bonus"].number(0);
    chips *= offer["times"].number(0) * world.purchaseMultiplier(player)["value"].number(1);
    return std::round(chips / 1000) * 1000;
}

namespace {
// A page that the player has put away does not come back before its time, unless it was tapped for or gives chips away.
bool isResting(const Call& call, const std::string& slug, const std::string& asked) {
    bool isTappedFor = asked == "offer-premium-offer" || asked == "welcome-offer" ||
                       (asked == "one-hour-deal" && !call.player.payments);
    if (isTappedFor || (slug == "bailout-offer" && canBailOut(call))) return false;
    return call.player.of("offers")[offerPages()[slug]["id"].text()].number(0) > call.world.now();
}

// What a page promises is kept for the purchase. "lobby-offer": whatever suits the player, for moments of the app.
Value layerOf(const Call& call, const std::string& asked) {
    auto& [world, player, sent] = call;
    std::string slug = asked == "lobby-offer" ? "welcome-offer" : asked;
    if (slug == "welcome-offer" && !isNewcomer(world, player)) slug = "regular-offer";
    auto offer = offerPages()[slug];
    if (!offer || isResting(call, slug, asked)) return {};
    if (slug == "bailout-offer" && canBailOut(call))
        return {{"url", bailOutPage(world, player)}, {"slug", slug}, {"id", offer["id"]}};
    auto price = priceText(offer["price"].number(0), player.locale);
    auto page = "offer?slug=" + slug + "&price=" + percentEncode(price);
    player.of("promised").remove(slug);
    if (double chips = offerChips(world, player, slug)) {
        player.of("promised").set(slug, chips);
        page += "&chips=" + numberText(chips);
    }
    return {{"url", pageFor(world, player, page)}, {"slug", slug}, {"id", offer["id"]}};
}

Value offersOf(const Call& call) {
    auto list = Value::list(), offers = offerPages();
    for (auto& [slug, offer] : offers.fields())
        list.add({{"id", offer["id"]}, {"layerId", offer["id"]}, {"slug", slug},
            {"name", say(call.player, "offer." + slug)}});
    return {{"offers", list}};
}

// Each reward comes once to each player, each code as well. The gift of a season comes again with the next one.
Value redeem(const Call& call, const std::string& name) {
    auto& [world, player, sent] = call;
    auto reward = readRecord("world/rewards.json")[name], goods = reward["goods"];
    if (!reward) return refuse(404, 1, "no such reward");
    auto last = player.of("rewards")[name].number();
    bool isOfLastYear = last && reward["yearly"].isTrue() && world.now() - *last > 180 * day;
    if (last && !isOfLastYear) return refuse(400, 2, "already redeemed");
    player.of("rewards").set(name, world.now());
    for (auto& good : goods.items()) give(world, player, good);
    return walletOf(player).set("rewards", goods);
}

// ---- ads

double timeLeft(const Call& call, const char* until) {
    return call.world.left(call.player.of("ads")[until].number(0), rates.videoSeconds);
}

// The app asks once for all kinds.
double nextAd(const Call& call) { return std::max(timeLeft(call, "videoAt"), timeLeft(call, "quizAt")); }

Value bookVideo(const Call& call) {
    auto& [world, player, sent] = call;
    if (timeLeft(call, "videoAt") > 0) return refuse(400, 1, "not yet");
    double chips = 0;
    for (auto& [level, bonus] : world.config["videoBonus"].fields())
        if (Value(level).number(0) <= player.level) chips = std::max(chips, bonus.number(0));
    player.chips += chips;
    player.of("ads").set("videoAt", world.now() + rates.videoSeconds);
    return done();
}

// Quiz and game ads, at most one in a minute.
Value bookQuiz(const Call& call) {
    auto& [world, player, sent] = call;
    bool paid = timeLeft(call, "quizAt") == 0;
    if (paid) {
        constexpr double most = 100'000;  // of what the network says that the quiz was worth
        double usual = world.config[sent.has("wagawin") ? "wagawinAdBonus" : "kwizzAdBonus"].number(0);
        player.chips += std::clamp(sent["ba"].number(usual), 0.0, most);
        player.of("ads").set("quizAt", world.now() + 60);
    }
    return {{"video", {{"video", paid}}}};
}
}  // namespace

// A deal for the hour after a player's first ten minutes, unless there was a purchase already.
Value hourDeal(World& world, const Player& player) {
    double since = player.created + 600;
    if (player.payments || world.now() < since || world.now() >= since + hour || !world.options.lively ||
        !hasPictures(world, "deal"))
        return {};
    return {{"created", since}, {"slug", "one-hour-deal"}};
}

void addPremium(World& world, Player& player, double seconds) {
    player.premiumUntil = std::max(player.premiumUntil, world.now()) + seconds;
}

// A reward as rewards.json and the app write it.
void give(World& world, Player& player, const Value& reward) {
    auto type = reward["type"].text();
    double amount = reward["amount"].number(0);
    if (type == "currency" && reward["currency"] == "chips") player.chips += amount;
    if (type == "premium" || reward["currency"] == "premium") addPremium(world, player, amount);
    if (type == "points") player.stakes += amount;
    if (type == "item") world.addItem(player, reward["item"].text(), amount);
    if (type == "freespins")
        addFreeSpins(player, {{"game", reward["game"]}, {"publisher", reward["publisher"]}, {"amount", amount},
                                 {"betAmount", reward["betAmount"]}});
}

void offerOperations(Operations& on) {
    on.players["offers/get"] = [](const Call& call) -> Value {
        return {{"layer", layerOf(call, call.sent["slug"].text())}};
    };
    on.players["offers/afterOffer"] = [](const Call& call) -> Value {
        return {{"layer", layerOf(call, "lobby-offer")}};
    };
    on.players["offers/upselling"] = [](const Call& call) -> Value { return {{"layer", layerOf(call, "upselling")}}; };
    on.players["offers/all"] = offersOf;
    on.players["offers/deactivate"] = [](const Call& call) {
        call.player.of("offers").set(call.sent["layerId"].text(), call.world.now() + call.sent["seconds"].number(0));
        return done();
    };
    on.players["rewards/get"] = [](const Call& call) { return redeem(call, call.sent["rewardId"].text()); };
    on.players["rewards/redeem"] = [](const Call& call) { return redeem(call, "code-" + call.sent["code"].text()); };
    on.players["video"] = bookQuiz;
    on.players["video/book"] = bookVideo;
    on.players["video/bookable"] = [](const Call& call) -> Value {
        return {{"video", {{"video", nextAd(call) == 0}, {"nextVideo", nextAd(call)}}}};
    };
}

}  // namespace service
