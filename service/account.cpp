#include <sys/stat.h>

#include <algorithm>
#include <cctype>
#include <numeric>

#include "platform/files.h"
#include "platform/imageSize.h"
#include "platform/unicode.h"
#include "service/operations.h"

namespace service {

namespace {
Value loggedIn(World& world, Player& player, const Value& sent) {
    auto session = world.newSession(player);
    world.isAt(player, sent["deviceId"].text(), session);
    return {{"session", {{"id", session}}}, {"user", world.userRecord(player)}};
}

Value quickSignup(const OpenCall& call) {
    auto& player = call.world.newPlayer(call.sent["deviceId"].text());
    player.password = hashPassword(call.sent["password"].text(), call.world.options.passwordCost);
    return loggedIn(call.world, player, call.sent);
}

// Guests of earlier worlds have an address that anybody can tell from their number, so it counts only where they played
// last. Others may have played there since.
bool isElsewhere(const OpenCall& call, const Player& player) {
    auto here = call.world.devices[call.sent["deviceId"].text()];
    bool isHome = here["player"] == player.id || (here["home"] && here["home"] == player.area["home"]);
    return player.email == "guest-" + player.id + "@guests.example" && !isHome;
}

Value login(const OpenCall& call) {
    auto* player = call.world.playerWithEmail(call.sent["email"].text());
    if (!player || isElsewhere(call, *player) || !isPassword(call.sent["password"].text(), player->password))
        return refuse(401, 100, "login failed");
    return loggedIn(call.world, *player, call.sent);
}

// Before the @ an accent or a dotless i is a slip on the keyboard: no letter would arrive there.
bool isEmail(const std::string& text) {
    auto at = text.find('@');
    return at != text.npos && at > 0 && text.find('@', at + 1) == text.npos && text.find('.', at + 2) != text.npos &&
           text.back() != '.' && std::none_of(text.begin(), text.end(), [](unsigned char c) { return c <= ' '; }) &&
           std::none_of(text.begin(), text.begin() + at, [](unsigned char c) { return c >= 128; });
}

// Without the blanks that keyboards add, and so that others see something of it.
std::string trimmed(const std::string& name) {
    auto letters = utf8Chars(name);
    auto isSeen = [](const std::string& letter) {
        static constexpr std::pair<unsigned, unsigned> unseen[] = {{0, ' '}, {0xa0, 0xa0}, {0xad, 0xad},
            {0x115f, 0x1160}, {0x2000, 0x200f}, {0x2028, 0x202f}, {0x205f, 0x206f}, {0x2800, 0x2800}, {0x3000, 0x3000},
            {0x3164, 0x3164}, {0xfeff, 0xfeff}, {0xffa0, 0xffa0}};
        unsigned code = utf8Code(letter);
        return std::ranges::none_of(unseen, [=](auto& range) { return code >= range.first && code <= range.second; });
    };
    auto first = std::ranges::find_if(letters, isSeen);
    auto end = std::find_if(letters.rbegin(), std::make_reverse_iterator(first), isSeen).base();
    return std::accumulate(first, end, std::string());
}

bool isName(const std::string& text) {  // letters of any language, digits, blanks, and "-_.'"
    return utf8Length(text) <= 30 && std::all_of(text.begin(), text.end(), [](unsigned char c) {
        return c >= 128 || std::isalnum(c) || std::string(" -_.'").find(char(c)) != std::string::npos;
    });
}

// A guest gets a name, an e-mail address and a password; the session goes on. The address stays: on another device the
// form may still be open, and whoever plays there must not take the owner's way back.
Value signup(const Call& call) {
    auto email = call.sent["email"].text(), name = trimmed(call.sent["username"].text());
    auto* owner = call.world.playerWithEmail(email);
    Value fault;
    if (name.size() < 3)
        fault = refuse(400, 211, "user name too short");
    else if (!isName(name))
        fault = refuse(400, 212, "user name not allowed");
    else if (!isEmail(email))
        fault = refuse(400, 222, "e-mail not valid");
    else if (owner && owner != &call.player)
        fault = refuse(400, 221, "e-mail already registered");
    else if (!owner && !call.player.email.ends_with("@guests.example"))
        fault = refuse(400, 1, "has an address already");
    if (fault) return fault.set("code", fault["errors"][0]["code"]);
    call.player.name = name;
    call.player.email = email;
    call.player.password = hashPassword(call.sent["password"].text(), call.world.options.passwordCost);
    return done();
}

// The login token of a link works once.
Value userLogin(const OpenCall& call) {
    auto* player = call.world.useTicket("login", call.sent["dl"].text());
    if (!player) return refuse(403, 100, "link not valid");
    return loggedIn(call.world, *player, call.sent);
}

// Whoever holds the access token owns the social account. The first time it is linked to the player of this device.
Value socialLogin(const OpenCall& call) {
    auto& world = call.world;
    if (call.sent["accessToken"].text().empty()) return refuse(400, 100, "no access token");
    auto account = digest(call.sent["accessToken"].text());
    auto device = call.sent["deviceId"].text();
    auto here = world.devices[device];
    auto* present = world.findPlayer(here["player"].text());
    auto* owner = world.playerWith(&Player::social, account);
    if (owner && present && owner != present && here["refused"] != account) {
        here.set("refused", account);  // the same call comes again and then logs the owner in
        return refuse(400, 111, "social account belongs to another player");
    }
    here.remove("refused");
    if (!owner && present && present->social.empty()) {
        if (!world.isLoggedInAt(device)) return refuse(401, 100, "log in first");  // else anybody's would open it
        owner = present;
        owner->chips += rates.levelSocialChips;  // as every level-up has promised
    }
    if (!owner) owner = &world.newPlayer(device);
    owner->social = account;
    return loggedIn(world, *owner, call.sent);
}

// No mail leaves this machine: whoever owns it finds the letter beside the world.
void writeMail(World& world, const Player& player, const std::string& text) {
    if (world.options.folder.empty()) return;
    auto folder = world.options.folder + "/mail", letter = folder + "/" + player.id + ".txt";
    mkdir(folder.c_str(), 0700);
    bool isWritten = writePrivateFile(letter, "To: " + player.email + "\n" + text);
    std::fprintf(
        stderr, isWritten ? "There is a mail for a player: %s\n" : "No mail could be written: %s\n", letter.c_str());
}

Value forgotPassword(const OpenCall& call) {
    auto& world = call.world;
    auto email = call.sent["email"].text();
    if (!isEmail(email)) return refuse(400, 222, "e-mail not valid");
    auto* player = world.playerWithEmail(email);
    if (!player) return refuse(400, 223, "e-mail not known");
    auto page = pageFor(world, *player, "password?ticket=" + world.newTicket("password", *player, hour));
    writeMail(world, *player,
        "Subject: " + say(*player, "password.title") + "\n\n" +
            say(*player, "password.letter", {{"name", player->name}}) + "\n" + page + "\n");
    return done();
}

// Asked by the page of that letter.
Value choosePassword(const OpenCall& call) {
    auto password = call.sent["password"].text();
    if (password.empty()) return refuse(400, 1, "no password");
    auto* player = call.world.useTicket("password", call.sent["ticket"].text());
    if (!player) return refuse(403, 100, "link not valid");
    player->password = hashPassword(password, call.world.options.passwordCost);
    call.world.endSessions(*player);  // the phone may be lost, or somebody knows the old password
    return done();
}

// How often a decoder goes over the picture: once, or about ten times for one that comes more and more finely.
size_t passesOf(const std::string& jpeg) {
    size_t count = 0;
    for (size_t at = 0; (at = jpeg.find("\xff\xda", at)) != jpeg.npos; at += 2) count++;
    return count;
}

Value uploadAvatar(const Call& call) {
    auto picture = call.sent["imageBase64"].text(), jpeg = base64Decode(picture);
    if (picture.size() > 1'500'000 || !jpeg.starts_with("\xff\xd8\xff")) return refuse(400, 1, "not a JPEG picture");
    auto [width, height] = imageSizeOf(jpeg);  // a few bytes can claim any size, and others' apps unpack it
    if (!width || std::max(width, height) > 2048 || passesOf(jpeg) > 100) return refuse(400, 1, "picture too large");
    call.player.area.set("picture", picture);
    count(call.player.area, "pictures");  // a new address each time, by which apps know of it
    call.player.avatar = "/img/avatars/u" + call.player.id + "-" + call.player.area["pictures"].text() + ".jpg";
    return {{"userAvatars", {{"upload", {{"big", call.world.url(call.player.avatar)}}}}}};
}

// The code that a player types on the web site; a new one when the last has run out.
Value transferCode(const Call& call) {
    auto& [world, player, sent] = call;
    if (player.of("transfer")["expires"].number(0) <= world.now()) {
        // None looks like another one, nor like a letter on a Russian keyboard.
        static constexpr char signs[] = "2456789DFJLNQRUW";
        auto code = digest(randomToken()).substr(0, 6);
        for (char& digit : code) digit = signs[digit <= '9' ? digit - '0' : digit - 'a' + 10];
        player.area.set("transfer", {{"code", code}, {"expires", world.now() + 300}});
    }
    return {{"transfer", player.area["transfer"]}};
}

// Asked by the web site.
Value enterCode(const OpenCall& call) {
    for (auto& [id, player] : call.world.players)
        if (auto known = player.area["transfer"];
            known["expires"].number(0) > call.world.now() && known["code"] == call.sent["code"])
            return {{"name", player.name}, {"chips", player.chips}};
    return refuse(403, 100, "code not valid");
}

// The page that helps out players without chips asks whom it is talking to.
Value bailOut(const Call& call) {
    if (!canBailOut(call)) return refuse(400, 1, "not yet");
    call.player.of("bailout").set("next", call.world.now() + hour);
    call.player.chips += rates.bailoutChips;
    return done();
}

Value directLink(const Call& call) {
    std::string target;
    for (unsigned char c : call.sent["target"].text())
        if (std::isalnum(c) || c == '-') target += char(c);
    return {{"directLink", pageFor(call.world, call.player, "portal?target=" + target)}};
}
}  // namespace

bool canBailOut(const Call& call) {  // once an hour
    return call.world.left(call.player.of("bailout")["next"].number(0), hour) == 0;
}

std::string bailOutPage(const World& world, const Player& player) {
    return pageFor(world, player, "bailout?chips=" + numberText(rates.bailoutChips));
}

void accountOperations(Operations& on) {
    on.anybody["quickSignup"] = quickSignup;
    on.anybody["login"] = login;
    on.anybody["userLogin"] = userLogin;
    on.anybody["fbLogin"] = socialLogin;
    on.anybody["forgotPassword"] = forgotPassword;
    on.anybody["password/choose"] = choosePassword;
    on.anybody["codes/enter"] = enterCode;
    on.players["signup"] = signup;
    on.players["transfer/get"] = [](const Call& call) -> Value {
        return {{"token", call.world.newTicket("login", call.player, 600)}, {"rewardId", "switch-bonus"}};
    };
    on.players["codes/retrieveTransfer"] = transferCode;
    on.players["user/setGender"] = bailOut;
    on.players["directLink"] = directLink;
    on.players["chat"] = [](const Call& call) -> Value {
        return {{"chat", {{"token", call.world.newTicket("chat", call.player, day)}}}};
    };
    on.players["user/uploadAvatar"] = uploadAvatar;
    on.players["user/setLocale"] = [](const Call& call) {
        call.player.locale = call.sent["locale"].text(call.player.locale);
        call.world.devices[call.sent["deviceId"].text()].set("locale", call.player.locale);
        return done();
    };
}

}  // namespace service
