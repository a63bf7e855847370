#include "src/view/scrapbook/winners.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/utils/effects.h"
#include "src/view/scrapbook/album.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr double boxHeight = 239, boxWidth = 137, gap = 6;

Ref<Text> write(const Ref<Group>& group, const Place& where, const std::string& text, double size, double width = 0) {
    return group->add<Text>(
        where, {.text = text, .font = boldFont, .size = size, .width = width, .align = Align::center, .shadow = 0.8});
}

// What is drawn for one season serves all.
const std::string art = "scrapbook/easter2017-sb/";

RemoteSourceImage::Options prizePicture(const Value& prize, const std::string& size, double width, double tall) {
    return {.art = "scrapbook-events/easter2017-sb/prizes/" + prize["slug"].text() + "_" + size,
        .width = width,
        .height = tall};
}

std::vector<Value> usersOf(const Value& winners, int order) {
    std::vector<Value> users;
    for (auto& prize : winners.items())
        if (prize["lotOnly"].isTrue() && prize["order"] == order)
            for (auto& user : prize["users"].items()) users.push_back(user);
    return users;
}

Value lastOf(const Value& winners, int order) {
    Value last;
    for (auto& prize : winners.items())
        if (prize["lotOnly"] == (order > 1) && (order == 1 || prize["order"] == order)) last = prize;
    return last;
}

// As wide as the lots need, in columns of three.
double widthFor(const Value& winners) {
    size_t most = std::max(usersOf(winners, 2).size(), usersOf(winners, 3).size());
    return 110 + 75 * std::max(1.0, std::ceil(double(most) / 3));
}
}  // namespace

AlbumWinners::AlbumWinners(const Options& o) {
    double screenWidth = layoutManager->getWidth(), x = 10;
    scroll_ = add<ScrollView>(
        {.x = screenWidth}, {.width = screenWidth - 72, .height = boxHeight, .vertical = false, .hideScrollBar = true});
    to(scroll_, {.x = 30}, {.time = 300ms});
    if (o.own["lot"].text() != "" && o.own["slug"] && o.own["won"] && o.own["place"]) {
        addOwn(addBox({.x = x}, boxWidth, boxHeight, albumText("winner_your_result")), o.own);
        x += boxWidth + gap;
    }
    addFirst(addBox({.x = x}, boxWidth, boxHeight, albumText("winner_first_prize")), lastOf(o.winners, 1));
    x += boxWidth + gap;
    double width = widthFor(o.winners), half = (boxHeight - gap) / 2;
    addLots(addBox({.x = x}, width, half, albumText("winner_second_prize"), 10), o.winners, 2);
    addLots(addBox({.x = x, .y = half + gap}, width, half, albumText("winner_third_prize"), 10), o.winners, 3);
    scroll_->setScrollSize(x + width + 10, boxHeight);
    double footX = albumLook().isEaster ? 55 : 0;  // beside the hill, or between the pumpkins of Halloween
    add<Text>({.x = footX, .y = layoutManager->getActualSize().height / 2 - 12},
        {.text = albumText("winner_info"), .font = boldFont, .size = 8, .fill = hex2rgb("8ee04a"), .shadow = 0.8});
}

// Given is its top left corner; what comes into it lies relative to its middle.
Ref<Group> AlbumWinners::addBox(Place where, double width, double tall, const std::string& title, double titleX) {
    where.x += width / 2, where.y += tall / 2;
    auto box = scroll_->content()->add<Group>(where);
    box->add<Shape>({},
        {.width = width,
            .height = tall,
            .radius = 6,
            .fill = {hex2rgb("2a8f9e").withAlpha(0.9), hex2rgb("0e3a5a").withAlpha(0.9)},
            .stroke = hex2rgb("f3c152"),
            .strokeWidth = 1});
    auto strip = box->add<Group>({.y = 13 - tall / 2});
    strip->add<Shape>({}, {.width = width, .height = 26, .radius = 6, .fill = black.withAlpha(0.3)});
    Place begin{.x = titleX - width / 2, .anchorX = 0};  // the box may be wider than the screen
    write(strip, titleX ? begin : Place{}, title, 12)->fit = width - 12 - titleX;
    return box;
}

void AlbumWinners::addOwn(const Ref<Group>& box, const Value& own) {
    bool won = own["won"].isTrue();
    auto art = box->insert(Ref<Group>(std::make_shared<Group>()), 1);  // on the plate, below its title
    if (won)
        art->add<RemoteSourceImage>({}, prizePicture(own, "big", boxWidth, boxHeight));
    else
        assetManager->getImageRectAdd(art, albumArt("nowin"));
    art->add<Shape>({},
        {.width = boxWidth,  // the picture covers the rim of the box
            .height = boxHeight,
            .radius = 6,
            .fill = black.withAlpha(0),
            .stroke = hex2rgb("f3c152"),
            .strokeWidth = 1});
    write(box, {.y = -75}, albumText(won ? "winner_place_desc_win" : "winner_place_desc_loose"), 10, boxWidth - 12);
    addTicket(box, won ? 4 : 80, own["lot"].text());
    if (won) write(box, {.y = 100}, own["title"].text(), 10, boxWidth - 10);
}

void AlbumWinners::addFirst(const Ref<Group>& box, const Value& prize) {
    Value winner = prize["users"][0];
    write(box, {.y = -84}, winner["name"].text("Username"), 11)->fit = boxWidth - 12;
    auto face = box->add<Group>({.y = -40});
    face->add<RemoteSourceImage>(
        {}, {.url = winner["avatar"].text(), .width = 66, .height = 66, .placeholder = "dailybonus/friends_facebook"});
    assetManager->setMask(face, "player_img_mask", {.xScale = 0.47, .yScale = 0.47});
    assetManager->getImageRectAdd(box, art + "avatarframe", {.y = -40});
    addPrize(box, {.y = 68}, prize);
    addTicket(box, 14, winner["lot"].text("---"));
}

void AlbumWinners::addLots(const Ref<Group>& box, const Value& winners, int order) {
    double x = 55 - box->width() / 2;
    addPrize(box, {.x = x - 5, .y = 8}, lastOf(winners, order));
    int i = 0;
    for (auto& user : usersOf(winners, order)) {
        auto lot = box->add<Group>({.x = x + 80 + 75. * (i / 3), .y = -9 + 23. * (i % 3)});
        lot->add<Shape>({}, {.width = 70, .height = 18, .radius = 2, .fill = white.withAlpha(0.3)});
        write(lot, {}, user["lot"].text(), 9);
        ++i;
    }
}

void AlbumWinners::addPrize(const Ref<Group>& box, const Place& where, const Value& prize) {
    auto picture = box->add<Group>(where);
    if (prize["slug"]) picture->add<Group>()->add<RemoteSourceImage>({}, prizePicture(prize, "small", 75, 75));
    write(picture, {.y = 43}, prize["title"].text(), 8)->fit = 90;
}

void AlbumWinners::addTicket(const Ref<Group>& box, double y, const std::string& lot) {
    auto ticket = box->add<Group>({.y = y, .rotation = -5});
    assetManager->getImageRectAdd(ticket, art + "ticket", {.xScale = 0.6, .yScale = 0.5});
    auto line = [&](const std::string& text, double lineY, double size) {
        ticket->add<Text>({.y = lineY}, {.text = text, .font = boldFont, .size = size, .fill = hex2rgb("4a1f3a")});
    };
    line(albumText("winner_lotnr"), -9, 8);
    line(lot, 5, 14);
}
