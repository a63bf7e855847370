// Private messages and gifts.
#include <algorithm>

#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
constexpr size_t longestMessage = 1'000, longestGiftText = 140;  // in letters

// Both players keep the conversation: {unreads, lines: newest last}.
Value entryOf(World& world, Player& player, const Player& partner) {
    auto talk = player.of("messages")[partner.id];
    auto last = talk["lines"][talk["lines"].size() - 1].copy();
    last.set("user", world.publicRecord(partner));
    return {{"meta", {{"conversationId", talk["id"]}, {"unreads", talk["unreads"]}}}, {"item", last}};
}

void write(World& world, Player& from, Player& to, const std::string& text) {
    // By its time apps tell a line from others and know its place.
    Value line = {{"created", world.moment() / 1000}, {"text", text}, {"sender", from.id}};
    auto keep = [&](Player& player, const Player& partner, int unread) {
        auto talks = player.of("messages");
        auto id = "c-" + std::min(from.id, to.id) + "-" + std::max(from.id, to.id);
        if (!talks.has(partner.id)) talks.set(partner.id, {{"id", id}, {"unreads", 0}, {"lines", Value::list()}});
        auto talk = talks[partner.id];
        talk.set("unreads", unread ? talk["unreads"].number(0) + unread : 0);
        talk["lines"].add(line);
    };
    keep(from, to, 0);
    keep(to, from, 1);
    world.push(to, "messaging", entryOf(world, to, from));
}

Value inbox(const Call& call) {
    auto entries = Value::list();
    for (auto& [id, talk] : call.player.of("messages").fields())
        if (auto* partner = call.world.findPlayer(id)) entries.add(entryOf(call.world, call.player, *partner));
    return {{"inbox", entries}};
}

Value read(const Call& call) {
    auto& [world, player, sent] = call;
    auto* partner = world.findPlayer(sent["receiver"].text());
    if (!partner) return refuse(404, 1, "no such player");
    auto talk = player.of("messages")[partner->id];
    bool isNews = talk["unreads"].number(0) > 0;
    talk.set("unreads", 0);
    if (isNews) world.push(player, "messaging", entryOf(world, player, *partner));  // other devices count it no more
    auto lines = talk["lines"].items();
    auto page = Value::list();
    auto offset = size_t(std::max(0LL, sent["offset"].whole()));
    for (size_t i = offset; i < lines.size() && i < offset + 10; i++) page.add(lines[lines.size() - 1 - i]);
    auto person = [&](const Player& who) -> Value { return {{"name", who.name}, {"avatar", world.url(who.avatar)}}; };
    Value people = {{player.id, person(player)}, {partner->id, person(*partner)}};
    return {{"conversation", {{"messages", page}, {"users", people}}}};
}

Value send(const Call& call) {
    auto& [world, player, sent] = call;
    auto* partner = world.findPlayer(sent["receiver"].text());
    auto text = utf8Sub(sent["text"].text(), 0, longestMessage);
    if (!partner || partner == &player || text.empty()) return refuse(400, 1, "nobody to write to, or nothing");
    write(world, player, *partner, text);
    return {{"message", entryOf(world, player, *partner)}};
}

// ---- gifts

Value giftTable() { return readRecord("world/gifts.json"); }

// How many of a gift the player may still send today.
double left(World& world, Player& player, const Value& gift) {
    auto today = player.of("giftsToday");
    if (today["day"].number(0) != std::floor(world.now() / day)) {
        player.area.set("giftsToday", {{"day", std::floor(world.now() / day)}});
        today = player.of("giftsToday");
    }
    return gift["limit"].number(99) - today[gift["name"].text()].number(0);
}

void present(World& world, const Player& from, Player& to, const Value& gift, const std::string& text) {
    auto slug = "g-" + randomToken().substr(0, 10);
    Value present = {{"name", gift["name"]}, {"status", "new"}, {"created", world.now()}, {"sender", from.id}};
    present.set("text", text).set("chips", gift["chips"]);
    to.of("gifts").set(slug, present);
    world.push(to, "gifting", {{"sender", {{"name", from.name}}}});
}

Value giftRecord(World& world, const std::string& slug, const Value& kept) {
    auto* sender = world.findPlayer(kept["sender"].text());
    auto gift = kept.copy();
    gift.set("slug", slug).set("sender", sender ? world.publicRecord(*sender) : Value());
    gift.set("additional", {{"amount", kept["chips"]}}).remove("chips");
    return gift;
}

Value sendGift(const Call& call) {
    auto& [world, player, sent] = call;
    auto* receiver = world.findPlayer(sent["receiver"].text());
    if (!receiver || receiver == &player) return refuse(404, 1, "no such player");
    for (auto& gift : giftTable().items()) {
        if (gift["name"] != sent["gift"]) continue;
        double price = gift["price"].number(0);
        if (price > player.chips || left(world, player, gift) < 1) return refuse(400, 2, "not now");
        player.chips -= price;
        count(player.of("giftsToday"), gift["name"].text());
        present(world, player, *receiver, gift, utf8Sub(sent["text"].text(), 0, longestGiftText));
        return walletOf(player);
    }
    return refuse(404, 1, "no such gift");
}

Value showGift(const Call& call) {
    auto& [world, player, sent] = call;
    auto gift = player.of("gifts")[sent["slug"].text()];
    if (!gift) return refuse(404, 1, "no such gift");
    if (gift["status"] == "new") player.chips += gift["chips"].number(0);
    gift.set("status", "opened");
    return walletOf(player).set("gift", giftRecord(world, sent["slug"].text(), gift));
}

// A minute after their first login, players hear from a friend.
void greet(World& world, Player& player, Player& friendly) {
    player.of("greeting").set("from", friendly.id);
    write(world, friendly, player, say(player, "talk.welcome"));
    if (world.premium(player)) present(world, friendly, player, giftTable()[0], say(player, "talk.answer1"));
    player.of("guestbook").set("gb-1", {{"from", friendly.id}, {"text", say(player, "talk.guestbook")}});
}
}  // namespace

// The others answer messages, and friends send a gift now and then to those who may open it.
void messagesOfOthers(World& world, double seconds) {
    for (auto& [id, player] : world.players) {
        if (player.invented || player.created == 0) continue;
        auto talks = player.of("messages").fields();
        for (auto& [other, talk] : talks) {
            auto last = talk["lines"][talk["lines"].size() - 1];
            auto* partner = world.findPlayer(other);
            if (partner && partner->invented && last["sender"] == player.id &&
                world.now() - last["created"].number(0) > 8)
                write(world, *partner, player, say(player, "talk.answer" + std::to_string(1 + world.pick(6))));
        }
        auto friends = player.of("friends").fields();
        if (friends.empty() || !world.isOnline(player)) continue;
        auto* giver = world.findPlayer(friends[world.pick(friends.size())].first);
        if (!giver || !giver->invented) continue;  // who plays writes for himself
        if (world.options.lively && !player.area.has("greeting") && world.now() > player.created + 60)
            greet(world, player, *giver);
        if (!world.premium(player) || !world.happens(seconds, rates.giftSeconds)) continue;
        auto gifts = giftTable();
        present(world, *giver, player, gifts[world.pick(gifts.size())], say(player, "talk.gift"));
    }
}

void messageOperations(Operations& on) {
    for (auto* one : {"feedback", "offers/click", "offers/impression", "pushSignup", "em16/collect", "em16/selectTeam"})
        on.players[one] = [](const Call&) { return done(); };  // nothing comes of them
    on.players["messaging/inbox"] = inbox;
    on.players["messaging/read"] = read;
    on.players["messaging/send"] = send;
    on.players["messaging/remove"] = [](const Call& call) -> Value {
        call.player.of("messages").remove(call.sent["receiver"].text());
        return {{"remove", {{"sucess", 1}}}};  // spelled as the app reads it
    };
    on.players["gifts/giftList"] = [](const Call& call) -> Value {
        auto list = Value::list();
        for (auto& gift : giftTable().items()) {
            auto price = gift["price"] ? gift["price"] : Value(false);
            Value limits = {{"left", left(call.world, call.player, gift)}};
            list.add({{"name", gift["name"]}, {"type", gift["type"]}, {"price", price}, {"limits", limits}});
        }
        return {{"gifts", list}};
    };
    on.players["gifts/send"] = sendGift;
    on.players["gifts/show"] = showGift;
    on.players["gifts/received"] = [](const Call& call) -> Value {
        auto list = Value::list();
        auto gifts = call.player.of("gifts").fields();
        std::stable_sort(gifts.begin(), gifts.end(),  // the newest first
            [](auto& a, auto& b) { return a.second["created"].number(0) > b.second["created"].number(0); });
        for (auto& [slug, gift] : gifts) list.add(giftRecord(call.world, slug, gift));
        return {{"gifts", list}};
    };
}

}  // namespace service
