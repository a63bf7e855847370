#include "platform/alert.h"
#include "platform/scroll.h"
#include "platform/textField.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/facebookInviteManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/profile/pieces.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/premiumOffer.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Who asks to be a friend, whom the player has asked, and his friends; each leads on to what can be done.
class Friends : public ProfileTab {
    Value friends_, invites_, requests_;  // a list that the held answer shares, and two records by id
    int changes_ = 0;                     // by the player: lists that were on their way do not know them
    Ref<Object> spinner_;                 // as long as the lists load
    Ref<Text> header_;
    Ref<Text> nobody_;
    Ref<ScrollView> grid_;
    std::vector<std::pair<std::string /*player*/, Ref<Image>>> hearts_;

    void init() override {
        buildFrame();
        spinner_ = root()->add<Spinner>({.y = height / 2});
        load([] { closeProfile(); });
        onNews([this] { loadAnew({}); });
        makeRoomForKeyboard(*this);
    }

    void load(const Callback<>& failed) {
        connectionManager->loadFriendList(owned([=, this, before = changes_](const Value& friends) {
            if (!friends) return failed();
            connectionManager->getFriendRequests(owned([=, this](const Value& requests) {
                if (!requests) return failed();
                if (before != changes_) return loadAnew(failed);
                friends_ = friends["friends"] ? friends["friends"] : Value::list();
                takeRequests(requests);
            }));
        }));
    }
    void loadAnew(const Callback<>& failed) {
        connectionManager->forgetHeld("friends/get");
        load(failed);
    }

    void takeRequests(const Value& answer) {
        spinner_->removeSelf();
        auto record = [&](const char* which) {
            Value players = answer["getRequests"][which];
            return players.isRecord() ? players : Value::record();
        };
        invites_ = record("invites"), requests_ = record("requests");
        dataManager->friendInvitationCount.seen();
        dataManager->newFriendCount.seen();
        stage->whenReleased(owned([this] { buildGrid(); }));
    }

    // ---- the page

    Ref<Text> addText(const Ref<Group>& group, const Place& where, const std::string& text, double size,
        double atMost = 0, bool bold = false) const {
        return group->add<Text>(
            where, {.text = text, .font = bold ? boldFont : regularFont, .size = size, .fit = atMost, .shadow = 0.6});
    }

    static constexpr double gridY = 82;

    void buildFrame() {
        double wide = width - 10;
        auto panel = [&](const char* colors, double top, double high) {
            addPanel(root(), {.y = top + high / 2}, {.colors = colors, .width = wide, .height = high});
        };
        panel("friendlist_searchBar_titlebg", 2, 17);
        panel("friendlist_searchBar_bg", 20, 38);
        panel("friendlist_titlebg", 62, 17);
        panel("friendlist_bg", gridY - 2, height - gridY - 4);
        addText(root(), {.y = 10}, _S("profile.friendlist_add_friends"), 9);
        header_ = addText(root(), {.y = 70}, _S("profile.friendlist_my_friends"), 9);
        addEntry(-102, "premium/ico_search", "profile.friendlist_search_player", [this] { showSearch(); });
        addEntry(
            102, "premium/ico_facebook", "profile.friendList_invite_fb", [] { facebookInviteManager::inviteDialog(); });
        nobody_ = addEmptyNote(root(), (gridY + height) / 2, _S("profile.friendlist_no_firends_invited"));
        grid_ = root()->add<ScrollView>(
            {.y = gridY, .anchorY = 0}, {.width = width - 10, .height = height - gridY - 8, .horizontal = false});
    }

    void addEntry(double x, const char* icon, const char* label, Callback<> onTap) {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, "premium/input_bar");
        assetManager->getImageRectAdd(face, icon, {.x = -84});
        face->add<Text>({.x = 8}, {.text = _S(label), .size = 10, .fit = 160, .fill = black});
        root()->add<TouchGroupButton>({.x = x, .y = 39}, {.display = face, .onTap = onTap});
    }

    enum Kind { invite, request, friendly };

    void buildGrid() {
        grid_->content()->clear();
        hearts_.clear();
        nobody_->visible = invites_.empty() && requests_.empty() && friends_.empty();
        std::string header = _S("profile.friendlist_my_friends");
        if (!nobody_->visible)
            header += " (" + std::to_string(friends_.size()) + "), " + _S("profile.friendlist_request") + " (" +
                      std::to_string(invites_.size() + requests_.size()) + ") ";
        header_->text = header;
        int place = 0;
        auto add = [&](const Value& players, Kind kind) {
            for (auto& player : players.items())
                addTile(grid_, place++, [=, this](const Ref<Group>& box) { fillBox(box, player, kind); });
        };
        add(invites_, invite);
        add(requests_, request);
        add(friends_, friendly);
        grid_->contentRenewed();
    }

    // Two in a row.
    static void addTile(const Ref<ScrollView>& list, int place, Callback<const Ref<Group>&> fill) {
        double x = list->width() / 2 + (place % 2 ? 100 : -100), y = 27 + 56 * (place / 2);
        list->addTile({.x = x, .y = y}, {.room = {-95, -25, 190, 50}, .fill = std::move(fill)});
    }
    static Ref<Shape> addGround(const Ref<Group>& tile, Color color) {
        return tile->add<Shape>({}, {.width = 190, .height = 50, .radius = 5, .fill = color});
    }

    void fillBox(const Ref<Group>& box, const Value& player, Kind kind) {
        addGround(box, white.withAlpha(kind == request ? 0.1 : 0.2));
        if (kind == invite) addGround(box, hex2rgb("00FF00").withAlpha(0.4));
        if (kind == request) addGround(box, hex2rgb("f0e68c").withAlpha(0.1));
        addCard(box, {.x = -68}, player, 90);
        assetManager->getImageRectAdd(box, "premium/btn_options", {.x = 78, .xScale = 0.7, .yScale = 0.7});
        hearts_.emplace_back(
            player["_id"].text(), assetManager->getImageRectAdd(box, "premium/ico_heart_2", {.x = -68, .alpha = 0}));
        box->onTap = clicking([=, this] { showDialog(player, kind); });
    }

    // Picture, name and level.
    void addCard(const Ref<Group>& group, const Place& where, const Value& player, double room) const {
        auto card = group->add<Group>(where);
        card->add<PlayerPicture>({},
            {.avatar = player["avatar"].text(),
                .premium = player["premium"].isTrue(),
                .size = 46,
                .ring = "playerprofile/profile_player",
                .userId = player["_id"].text(),
                .opener = "friendlist"});
        addText(card, {.x = 28, .y = -8, .anchorX = 0}, player["name"].text(), 14, room, true);
        addText(
            card, {.x = 28, .y = 9, .anchorX = 0}, _S("profile.friendList_level") + " " + player["level"].text(), 11);
    }

    // ---- dialogs, one at a time

    void showDialog(const Value& player, Kind kind) {
        constexpr double wide = 320, head = 62, body = 84, top = -(head + body) / 2;
        auto box = openDialog({wide / 2 - 4, top + 4}, [this] { closeDialog(); });
        box->add<Shape>({},
            {.width = wide,
                .height = head + body,
                .radius = 6,
                .fill = {themeManager->getDesignById("friendlist_titlebg_gradient_color_top"),
                    themeManager->getDesignById("friendlist_bg_gradient_color_bottom")}});
        box->add<Shape>({.y = top + head}, {.width = wide, .height = 1, .fill = white.withAlpha(0.2)});
        addCard(box, {.x = 36 - wide / 2, .y = top + head / 2}, player, 220);
        double y = top + head + 30;
        std::string id = player["_id"].text();
        switch (kind) {
            case friendly:
                addAction(box, {.x = -117, .y = y}, "premium/btn_like", "profile.friendlist_like_label",
                    [=, this] { like(player); });
                addAction(box, {.x = -39, .y = y}, "premium/btn_chat", "premium.premium_message_btn_label", [=] {
                    openPremium("src.view.chat.chat", {{"openConversationWithFriend", player}});
                });
                addAction(box, {.x = 39, .y = y}, "premium/btn_gift", "profile.friendlist_send_gift_btn", [=] {
                    openPremium("src.view.premium.gifting.gifting_overlay", {{"data", player}});
                });
                addAction(box, {.x = 117, .y = y}, "premium/btn_delete", "profile.friendlist_unfriend_btn",
                    [=, this] { unfriend(id); });
                break;
            case invite:
                addAction(box, {.x = -50, .y = y}, "premium/btn_accept", "profile.friendlist_accept",
                    [=, this] { accept(player); });
                addAction(box, {.x = 50, .y = y}, "premium/btn_decline", "profile.freindlist_decline",
                    [=, this] { decline(id); });
                break;
            case request:
                addAction(box, {.y = y}, "premium/btn_delete", "profile.friendlist_remove_request",
                    [=, this] { withdraw(id); });
        }
    }

    void addAction(
        const Ref<Group>& box, const Place& where, const char* picture, const char* label, Callback<> action) {
        box->add<TouchGroupButton>(where,
            {.picture = picture,
                .label = {.text = _S(label), .size = 10, .fit = 88, .shadow = 0.6},
                .labelAt = {.y = 32},
                .onTap = [=, this] {
                    closeDialog();
                    action();
                }});
    }

    static void openPremium(const char* overlay, const Value& params) {
        if (isPremiumOrOffers()) uiManager->showOverlay(overlay, params);
    }

    void like(const Value& player) {
        connectionManager->like(player["_id"].text(), awaited([=, this](const Value& answer) {
            if (!answer) return uiManager->tellRefusal("connection.server_error_like");
            if (answer.at("likes::success") == false)
                return alert(
                    _S("profile.friendlist_no_like_desc", {{"friendname", player["name"]}}), "", {_S("div.label_ok")});
            for (auto& [id, heart] : hearts_)
                if (id == player["_id"].text()) pop(heart);
        }));
    }

    void pop(const Ref<Image>& heart) {
        heart->alpha = 1;
        heart->xScale = heart->yScale = 1.5;
        to(heart, {.xScale = 0, .yScale = 0, .alpha = 0}, {.time = 500ms});
    }

    // For the service's answer: the lists change once it has said yes.
    Callback<const Value&> changing(Callback<const Value&> change) {
        return awaited([=, this](const Value& answer) {
            if (!answer) return uiManager->tellRefusal();
            ++changes_;
            change(answer);
            buildGrid();
        });
    }

    void unfriend(const std::string& id) {
        connectionManager->removeFriends(Value::list({id}), changing([=, this](const Value&) {
            for (size_t i = friends_.size(); i-- > 0;)
                if (friends_[i]["_id"].text() == id) friends_.removeItem(i);
        }));
    }

    void accept(const Value& player) {
        std::string id = player["_id"].text();
        connectionManager->confirmFriendRequests(Value::list({id}), changing([=, this](const Value& answer) {
            invites_.remove(id);
            if (!answer.at("add::result").isTrue()) return uiManager->tellRefusal();  // he has withdrawn it meanwhile
            if (!isKnown(id)) friends_.add(player);
        }));
    }

    void decline(const std::string& id) {
        connectionManager->declineFriendRequests(
            Value::list({id}), changing([=, this](const Value&) { invites_.remove(id); }));
    }

    void withdraw(const std::string& id) {
        connectionManager->withdrawFriendRequests(
            Value::list({id}), changing([=, this](const Value&) { requests_.remove(id); }));
    }

    // ---- the search for players

    void showSearch() {
        auto close = [this] {
            closeDialog();
            if (!spinner_) buildGrid();  // with those who were asked meanwhile
        };
        auto box = openDialog({196, -146}, close);
        addDialogGround(box, 400, 300);
        addText(box, {.y = -128}, _S("profile.friendlist_search_des"), 14, 340);
        box->add<Shape>({.y = -98}, {.width = 360, .height = 34, .radius = 4, .fill = white.withAlpha(0.95)});
        auto term = box->add<TextField>({.x = -32, .y = -98},
            {.width = 280,
                .height = 31,
                .placeholder = _S("profile.friendlist_enter_search_term"),
                .size = 18,
                .background = false,
                .returnKey = "done",
                .onInput = [this](const InputEvent&) { after(300ms, androidMoveStageAboveKeyboard); }});
        auto status = box->add<Text>(
            {}, {.font = boldFont, .size = 15, .fill = white.withAlpha(0.8), .width = 300, .align = Align::center});
        auto results = box->add<Group>({.y = -72});
        auto button = box->add<TouchGroupButton>({.x = 145, .y = -98},
            {.picture = "premium/btn_chat_send",
                .label = {
                    .text = _S("profile.friendlist_search"), .font = boldFont, .size = 9, .fit = 54, .shadow = 0.6}});
        button->callback = [=, this] {
            if (spinner_) return;
            button->setWaiting(true);
            results->clear();
            status->text = "";
            auto spinner = results->add<Spinner>({.y = 72});
            keyboard->focus({});
            connectionManager->searchUser(term->text, owned([=, this](const Value& answer) {
                if (!spinner) return;  // of a dialog that was closed
                spinner->removeSelf();
                button->setWaiting(false);
                if (!answer) return uiManager->tellRefusal();
                showFound(results, answer["users"]);
                if (answer["users"].empty()) status->text = _S("profile.friendlist_no_players_found");
            }));
        };
    }

    // A friend, or somebody who has asked or was asked already.
    bool isKnown(const std::string& id) const {
        auto friends = friends_.items();
        return requests_.has(id) || invites_.has(id) ||
               std::any_of(friends.begin(), friends.end(), [&](auto& one) { return one["_id"].text() == id; });
    }

    void showFound(const Ref<Group>& results, const Value& players) {
        auto list = results->add<ScrollView>({.anchorY = 0}, {.width = 398, .height = 218, .horizontal = false});
        int place = 0;
        for (auto& player : players.items())
            addTile(list, place++, [=, this](const Ref<Group>& tile) { fillFound(tile, player); });
    }

    void fillFound(const Ref<Group>& tile, const Value& player) {
        addGround(tile, dialogRowColor());
        auto asked = addGround(tile, hex2rgb("00FF00").withAlpha(0.4));
        asked->visible = isKnown(player["_id"].text());
        addCard(tile, {.x = -68}, player, 90);
        if (asked->visible) return;
        auto button =
            tile->add<TouchGroupButton>({.x = 76, .xScale = 0.7, .yScale = 0.7}, {.picture = "premium/btn_accept"});
        button->callback = [=, this] {
            button->setWaiting(true);
            connectionManager->requestFriendConfirm(Value::list({player["_id"]}), owned([=, this](const Value& answer) {
                button->setWaiting(false);
                if (!answer) return uiManager->tellRefusal();
                ++changes_;
                button->removeSelf();
                asked->visible = true;
                std::string id = player["_id"].text();
                bool isFriend = answer.at("add::result").isTrue();  // she has asked meanwhile, too
                if (isFriend) invites_.remove(id);
                isFriend ? friends_.add(player) : requests_.set(id, player);
                if (!asked) buildGrid();  // the search was closed meanwhile
            }));
        };
    }
};
const ViewModule<Friends> module{"src.view.profile.friendslist"};
}  // namespace
