// Friends, other players and their guestbooks.
#include <glib.h>

#include <cmath>
#include <map>

#include "platform/unicode.h"
#include "service/operations.h"

namespace service {

namespace {
// "invites" are received, "requests" sent; both map the other player's id to the time.
void withdraw(Player& one, Player& other) {
    for (auto* list : {"invites", "requests"}) {
        one.of(list).remove(other.id);
        other.of(list).remove(one.id);
    }
}

// Of an invitation that was taken back or declined, or of a friendship that has ended: no banner tells it, but nobody
// waits for what is gone.
void tellQuietly(World& world, Player& player, const Player& other) {
    world.push(player, "friends", {{"invites", player.of("invites").size()}, {"name", other.name}});
}

bool accept(World& world, Player& player, Player& asker) {
    if (!player.of("invites").has(asker.id)) return false;
    withdraw(player, asker);
    player.of("friends").set(asker.id, world.now());
    asker.of("friends").set(player.id, world.now());
    world.push(asker, "friendAccept", {{"name", player.name}});
    return true;
}

// Gives whether both are friends now, since the other one has asked already.
bool ask(World& world, Player& from, Player& to) {
    bool areFriends = from.of("friends").has(to.id) || to.of("friends").has(from.id);  // the first ones on one side
    if (areFriends || to.of("invites").has(from.id)) return false;
    if (accept(world, from, to)) return true;
    from.of("requests").set(to.id, world.now());
    to.of("invites").set(from.id, world.now());
    world.push(to, "friendRequest", {{"type", "textparam"}, {"name", from.name}, {"userId", from.id}});
    return false;
}

Value listOf(World& world, Player& player, const char* which) {
    auto list = Value::list();
    for (auto& [id, since] : player.of(which).fields())
        if (auto* other = world.findPlayer(id)) list.add(world.publicRecord(*other));
    return list;
}

Value mapOf(World& world, Player& player, const char* which) {
    auto map = Value::record();
    for (auto& other : listOf(world, player, which).items()) map.set(other["_id"].text(), other);
    return map;
}

// Does something with each player whose id was sent.
template <class Each>
Value forEach(const Call& call, Each each) {
    for (auto& id : call.sent["userIds"].items())
        if (auto* other = call.world.findPlayer(id.text()); other && other != &call.player) each(*other);
    return done();
}

// As any keyboard can write it: "lukasz" is Łukasz, and "lucky" 𝕷𝖚𝖈𝖐𝖞.
std::string plain(const std::string& name) {
    std::string letters;
    if (char* parts = g_utf8_normalize(name.c_str(), -1, G_NORMALIZE_ALL)) {
        for (auto& letter : utf8Chars(parts)) letters += utf8Char(utf8Code(letter));  // without its accents
        g_free(parts);
    }
    letters = utf8Lower(letters);
    for (auto& [letter, other] : {std::pair("ı", "i"), {"ł", "l"}, {"ß", "ss"}, {"’", "'"}})
        letters = replaceAll(std::move(letters), letter, other);
    return letters;
}

// Who is called so comes before whose name only contains it: among thousands Ali would be lost behind all Natalias.
Value search(const Call& call) {
    constexpr size_t most = 50;
    auto term = plain(call.sent["term"].text());
    while (term.ends_with(' ')) term.pop_back();  // which a phone's keyboard adds to a word that it has completed
    std::multimap<size_t, const Player*> nearest;
    for (auto& [id, player] : call.world.players) {
        auto name = plain(player.name);
        if (&player == &call.player || name.find(term) == std::string::npos) continue;
        nearest.emplace(name.size(), &player);
        if (nearest.size() > most) nearest.erase(std::prev(nearest.end()));
    }
    auto found = Value::list();
    for (auto& [length, player] : nearest) found.add(call.world.publicRecord(*player));
    return {{"users", found}};
}

// A like for each other player once a day.
bool mayLike(const Call& call, const std::string& id) {
    return id != call.player.id && call.world.left(call.player.of("liked")[id].number(0) + day, day) == 0;
}

Value profile(const Call& call) {
    auto& world = call.world;
    auto* other = world.findPlayer(call.sent["userId"].text());
    if (!other) return refuse(404, 1, "no such player");
    auto user = world.publicRecord(*other);
    user.remove("_id");
    user.set("id", other->id)
        .set("title", titleOf(call.player, *other))
        .set("created", other->created)
        .set("likes", other->likes);
    user.set("levelProgress", other->stakes / levelStake(other->level));
    return {{"user", user}, {"hasLiked", {{"likeable", mayLike(call, other->id)}}}, {"tops", topsOf(world, *other)}};
}

Value like(const Call& call) {
    auto* other = call.world.findPlayer(call.sent["userId"].text());
    if (!other) return refuse(404, 1, "no such player");
    bool liked = mayLike(call, other->id);
    if (liked) {
        call.player.of("liked").set(other->id, call.world.now());
        other->likes++;
        call.world.push(*other, "userLike", {{"sender", {{"name", call.player.name}}}});
    }
    return {{"likes", {{"success", liked}, {"likes", other->likes}}}};
}

Value guestbook(const Call& call) {
    auto entries = Value::list();
    for (auto& [slug, kept] : call.player.of("guestbook").fields())
        if (auto* from = call.world.findPlayer(kept["from"].text())) {
            auto entry = kept.copy();
            entry.set("slug", slug).set("from", call.world.publicRecord(*from));
            entries.add(entry);
        }
    return {{"guestbook", {{"entries", entries}}}};
}

constexpr size_t longestEntry = 10'000;  // in letters: whatever somebody writes into a guestbook fits

std::string entryText(const Value& sent) { return utf8Sub(sent["message"].text(), 0, longestEntry); }

// A visitor writes to a player, or the player answers one.
Value writeToGuestbook(const Call& call) {
    if (call.sent["type"] == "entry") {
        auto* host = call.world.findPlayer(call.sent["to"].text());
        if (!host || host == &call.player) return refuse(404, 1, "no such player");
        host->of("guestbook")
            .set("gb-" + randomToken().substr(0, 10), {{"from", call.player.id}, {"text", entryText(call.sent)}});
        return done();
    }
    auto entry = call.player.of("guestbook")[call.sent["to"].text()];
    if (!entry) return refuse(404, 1, "no such entry");
    entry.set("answer", {{"text", entryText(call.sent)}});
    return done();
}

Value deleteFromGuestbook(const Call& call) {
    auto slug = call.sent["slug"].text();
    if (call.sent["type"] == "comment")
        call.player.of("guestbook")[slug].remove("answer");
    else
        call.player.of("guestbook").remove(slug);
    return done();
}
}  // namespace

// The others answer requests after a while, and sometimes ask by themselves.
void friendsOfOthers(World& world, double seconds) {
    for (auto& [id, player] : world.players) {
        if (player.invented || player.created == 0) continue;
        auto requests = player.of("requests").fields();
        for (auto& [other, since] : requests)
            if (auto* asked = world.findPlayer(other); asked && asked->invented && world.now() - since.number(0) > 20)
                accept(world, *asked, player);
        if (!world.isOnline(player) || !world.happens(seconds, rates.friendRequestSeconds)) continue;
        ask(world, pickInvented(world), player);
    }
}

void friendOperations(Operations& on) {
    on.players["friends/get"] = [](const Call& call) -> Value {
        return {{"friends", listOf(call.world, call.player, "friends")}};
    };
    on.players["friends/getRequests"] = [](const Call& call) -> Value {
        forgetLoginBonus(call.player);  // the app asks this when the player has seen it and stands in the lobby
        return {{"getRequests", {{"invites", mapOf(call.world, call.player, "invites")},
                                    {"requests", mapOf(call.world, call.player, "requests")}}}};
    };
    on.players["friends/sendRequests"] = [](const Call& call) -> Value {
        bool added = false;
        forEach(call, [&](Player& other) { added |= ask(call.world, call.player, other); });
        return {{"add", {{"result", added}}}};
    };
    on.players["friends/removeRequests"] = [](const Call& call) {
        return forEach(call, [&](Player& other) {
            withdraw(call.player, other);
            tellQuietly(call.world, other, call.player);
        });
    };
    on.players["friends/remove"] = [](const Call& call) {
        return forEach(call, [&](Player& other) {
            call.player.of("friends").remove(other.id);
            other.of("friends").remove(call.player.id);
            tellQuietly(call.world, other, call.player);
        });
    };
    on.players["friends/add"] = [](const Call& call) -> Value {
        bool added = false;
        forEach(call, [&](Player& other) { added |= accept(call.world, call.player, other); });
        return {{"add", {{"result", added}}}};
    };
    on.players["friends/inviteFacebook"] = [](const Call& call) {
        auto invited = call.player.of("invitedOutside"), today = call.player.of("invitesToday");
        double date = std::floor(call.world.now() / day);
        if (today["day"].number(0) != date) today.set("day", date).remove("count");
        double paid = 0;
        for (auto& id : call.sent["invites"].items()) {
            if (invited.has(id.text()) || today["count"].number(0) >= rates.invitesDaily) continue;
            invited.set(id.text(), true);
            count(today, "count");
            call.player.chips += call.world.config["invite_bonus_amount"].number(0);
            ++paid;
        }
        if (paid) call.world.pushWallet(call.player);
        return done().set("paid", paid);
    };
    on.players["search"] = search;
    on.players["profile"] = profile;
    on.players["like"] = like;
    on.players["guestbook/get"] = guestbook;
    on.players["guestbook/save"] = writeToGuestbook;
    on.players["guestbook/delete"] = deleteFromGuestbook;
}

}  // namespace service
