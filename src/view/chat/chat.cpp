#include <algorithm>

#include "platform/device.h"
#include "platform/textField.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/chat/conversationList.h"
#include "src/view/chat/friendPicker.h"
#include "src/view/chat/messagePane.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/premiumOffer.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Private conversations, and the chat of the lobby where that is switched on. Parameters: {openConversationWithFriend:
// a player}.
class Chat : public Overlay, public TakesBackKey {
    const bool lobbyIsOn_ = dataManager->getLocalConfigValue("chat") != false;
    const double width_ = layoutManager->getWidth(), height_ = layoutManager->getActualSize().height;
    const double left_ = -width_ / 2, top_ = 36 - height_ / 2;  // below the bar with the chips

    Ref<PopupFrame> frame_;
    Ref<ConversationList> conversations_;
    Ref<MessagePane> pane_;
    Ref<FriendPicker> picker_;
    Ref<Group> hint_;
    Ref<Group> inputBar_;
    Ref<TextField> field_;
    Ref<Object> loading_;  // a conversation is on its way

    std::string activeConversation_, partner_;  // none: the lobby shows
    Value users_;                               // of the conversation; absent until it has come
    std::vector<Value> messages_;               // oldest first
    std::map<std::string, std::string>& drafts_ = dataManager->drafts;
    Ref<TouchGroupButton> sendButton_;
    Ref<Object> sending_;  // turns while messages are on their way
    int onTheirWay_ = 0;

    Ref<Group> lobbyTab_, lobbyBadge_;
    Ref<Text> lobbyCount_;
    int unreadInLobby_ = 0;

    void init(const Params& params) override {
        googleAnalyticsManager->trackScreen("Chat");
        frame_ = root()->add<PopupFrame>(layoutManager->getCenter());
        frame_->onTap = [] { keyboard->focus({}); };
        addColumn();
        addInputBar();
        makeRoomForKeyboard(*this);
        listen(device->events, [this](auto& event, auto&) {
            if (event == "onKeyboardHeightChanged") fitPane();
        });
        onEnd([this] { keepDraft(); });
        showLobby();
        if (lobbyIsOn_) {
            listen(connectionManager->chatMessages, "chatfullscreen", [this](auto& event) { onLobbyChat(event); });
            listen(connectionManager->chatClears, "chatfullscreen", [this] {
                if (activeConversation_.empty()) showLobby();
            });
        }
        listen(connectionManager->messages, "message", [this](const Value& entry) { onMessage(entry); });
        listen(connectionManager->liveAgain, [this] { reopen(partner_); });
        loadInbox(params.as<Value>()["openConversationWithFriend"]);
    }

    // ---- the column at the left

    void addColumn() {
        constexpr double width = ConversationList::width;
        frame_->getBackgroundAddition()->add<Shape>(
            {.x = left_ + width / 2}, {.width = width, .height = height_, .fill = black.withAlpha(0.25)});
        double y = top_;
        if (lobbyIsOn_) addLobbyTab(std::exchange(y, y + 44) + 22);
        frame_->add<TouchGroupButton>({.x = left_ + 58, .y = y + 19},
            {.picture = "premium/btn_new_chat",
                .label = {.text = _S("premium.premium_start_new_conversation"), .font = boldFont, .size = 9, .fit = 66},
                .labelAt = {.x = 12},  // beside the icon
                .onTap = [this] { chooseFriend(); }});
        frame_->add<TouchGroupButton>({.x = left_ + 129, .y = y + 19, .xScale = 0.6, .yScale = 0.6},
            {.picture = "premium/btn_delete", .onTap = [this] { conversations_->drawChannels(true); }});
        y += 38;
        conversations_ = frame_->add<ConversationList>({.x = left_, .y = y},
            {.height = height_ / 2 - y,
                .onOpen =
                    [this](const Value& entry) {  // a second tap does nothing, another conversation shows at once
                        if (!loading_ || entry["item"]["user"]["_id"].text() != partner_) showConversation(entry);
                    },
                .onRemove = [this](const Value& entry) { remove(entry); }});
    }

    void loadInbox(const Value& partner) {
        auto spinner = frame_->add<Spinner>({.x = left_ + ConversationList::width / 2});
        connectionManager->loadInbox(owned([=, this](const Value& answer) {
            spinner->removeSelf();
            if (!answer) return uiManager->tellRefusal();
            dataManager->setInbox(answer["inbox"]);
            conversations_->drawChannels();
            if (partner) talkTo(partner);
        }));
    }

    void chooseFriend() {
        auto uncover = coverField();
        if (!isPremiumOrOffers(uncover)) return;
        picker_ = root()->add<FriendPicker>(  // above a conversation that is still on its way
            layoutManager->getCenter(), {.onPick = [this](const Value& player) { talkTo(player); }, .onEnd = uncover});
    }

    void onBackKey() override { picker_ ? picker_->removeSelf() : uiManager->hideOverlay(); }

    void remove(const Value& entry) {
        std::string partner = entry["item"]["user"]["_id"].text();
        connectionManager->removeMessage(partner, awaited([=, this](const Value& answer) {
            if (!answer) return uiManager->tellRefusal();
            if (partner == partner_) showLobby();
            conversations_->drawChannels();
        }));
    }

    // ---- a private conversation

    // One that the service does not know yet goes by the partner's id.
    void talkTo(const Value& player) {
        if (!dataManager->getInboxEntry(player["_id"].text())) {
            constexpr double belowAllOthers = 1453911486;
            dataManager->updateInbox(
                {{"IS_TEMP_INBOX", true}, {"meta", {{"conversationId", player["_id"]}, {"unreads", 0}}},
                    {"item", {{"created", belowAllOthers}, {"text", ""}, {"user", player}}}});
            conversations_->drawChannels();
        }
        showConversation(dataManager->getInboxEntry(player["_id"].text()));
    }

    void showConversation(const Value& entry) {
        std::string partner = entry["item"]["user"]["_id"].text();
        if (partner != partner_) {  // what is read anew can be read meanwhile
            clear();
            partner_ = partner;
            field_->text = drafts_[partner];
        }
        users_ = {};
        loading_->removeSelf();
        activeConversation_ = entry["meta"]["conversationId"].text();
        conversations_->select(activeConversation_);
        lobbyTab_->alpha = 0.6;
        loading_ = frame_->add<Spinner>({.x = pane_->x});
        connectionManager->readMessage(
            partner_, 0, owned([this, wait = loading_, partner = partner_](const Value& answer) {
                if (answer) markRead(partner);
                if (!wait) return;  // another one shows, or this one anew
                if (!answer) {
                    showLobby();
                    return uiManager->tellRefusal();
                }
                wait->removeSelf();
                inputBar_->visible = true;
                takeFirstPage(answer["conversation"]);
            }));
    }

    // The inbox may have come anew since the conversation was opened.
    void markRead(const std::string& partner) {
        if (Value entry = dataManager->getInboxEntry(partner)) entry["meta"].set("unreads", 0);
        conversations_->update();
        connectionManager->_dispatchChangeEvent();
    }

    // Older messages that were read before it came anew stay above it, and so does the place where they are read.
    void takeFirstPage(const Value& conversation) {
        users_ = conversation["users"];
        auto held = std::exchange(messages_, {});
        addOlder(conversation["messages"]);
        auto known = std::find_first_of(held.begin(), held.end(), messages_.begin(), messages_.end(), isSame);
        std::optional<double> place;
        if (known != held.end()) {
            messages_.insert(messages_.begin(), held.begin(), known);
            place = pane_->placeRead();
        }
        renewPane();
        drawConversation(messages_.size() >= (dataManager->isPremium() ? 10 : 2));
        place ? pane_->showFrom(*place) : pane_->clearEdge();
    }

    void addOlder(const Value& newestFirst) {
        auto page = newestFirst.items();
        messages_.insert(messages_.begin(), page.rbegin(), page.rend());
    }

    void drawConversation(bool hasMore) {
        if (hasMore)
            pane_->addHistoryButton(
                _S(dataManager->isPremium() ? "chat.c_show_next_messages" : "premium.premium_get_premium_now"),
                [this] { showOlder(); });
        for (auto& message : messages_) draw(message);
    }

    static bool isSame(const Value& one, const Value& other) {
        return one["created"] == other["created"] && one["sender"] == other["sender"] && one["text"] == other["text"];
    }

    // The conversation may have been read anew meanwhile, with this message in it.
    void add(const Value& message) {
        if (std::ranges::any_of(messages_, [&](auto& shown) { return isSame(shown, message); })) return;
        bool isOvertaken = !messages_.empty() && message["created"].number(0) < messages_.back()["created"].number(0);
        if (isOvertaken) return reopen(partner_);  // it belongs above the answer to it
        messages_.push_back(message.copy());
        draw(message);
    }

    void draw(const Value& message) {
        auto from = users_[message["sender"].text()];
        pane_->addMessage({{"nickname", from["name"]}, {"avt", from["avatar"]}, {"message", message["text"]},
            {"userId", message["sender"]}, {"created", message["created"]}, {"ug", "member"}});
    }

    void showOlder() {
        if (!dataManager->isPremium()) return void(isPremiumOrOffers(coverField()));
        if (loading_) return;
        loading_ = frame_->add<Spinner>({.x = pane_->x});
        connectionManager->readMessage(
            partner_, int(messages_.size()), owned([this, wait = loading_](const Value& answer) {
                if (!wait) return;
                wait->removeSelf();
                if (!answer) return uiManager->tellRefusal();
                auto page = answer["conversation"]["messages"];
                if (page.empty()) return pane_->hideHistoryButton();
                double before = pane_->length();
                addOlder(page);
                renewPane();
                pane_->showFrom(0);  // it need not follow each line that is drawn again
                drawConversation(true);
                pane_->showFrom(pane_->length() - before);
            }));
    }

    // ---- writing

    void addInputBar() {
        constexpr double sendWidth = 64, height = 28;
        double width = width_ - 163;
        inputBar_ = frame_->add<Group>({.x = width_ / 2 - width / 2 - 6, .y = height_ / 2 - 19});
        inputBar_->add<Shape>({},
            {.width = width,
                .height = height,
                .radius = 6,
                .fill = black.withAlpha(0.5),
                .stroke = white.withAlpha(0.25),
                .strokeWidth = 1});
        sendButton_ = inputBar_->add<TouchGroupButton>({.x = (width - sendWidth) / 2},
            {.picture = "premium/btn_chat_send",
                .label = {.text = _S("premium.gifting_send_btn"), .font = boldFont, .size = 11, .fit = 48}});
        sendButton_->onTap = [this, press = sendButton_->onTap] {  // at once: the next letter is for the next message
            press();
            send();
        };
        field_ = inputBar_->add<TextField>({.x = -sendWidth / 2},
            {.width = width - sendWidth - 10,
                .height = height - 4,
                .text = drafts_[partner_],
                .placeholder = _S("chat.c_enter_message"),
                .size = 13,
                .color = white,
                .background = false,
                .returnKey = "done"});
        field_->onTap = [] {};  // beside it a tap ends the typing
    }

    // The field would lie above a dialog. Gives what to do when that has gone.
    Callback<> coverField() {
        keyboard->focus({});
        field_->visible = false;
        return owned([this] { field_->visible = true; });
    }

    void keepDraft() { drafts_[partner_] = field_->text; }

    // The service takes so much at a time; the rest can be sent next.
    static std::string restOf(const std::string& text, const Value& answer) {
        std::string taken = answer["message"]["item"]["text"].text();
        return text.starts_with(taken) ? text.substr(taken.size()) : "";
    }

    void send() {
        std::string text = field_->text;
        bool isBlank = text.find_first_not_of(' ') == text.npos;
        if (isBlank) return field_->focus();
        pane_->follow();
        field_->text = "";  // for the next one, which may be begun at once
        if (activeConversation_.empty()) return connectionManager->sendToSocket({{"cmd", "MSG"}, {"message", text}});
        countOnTheirWay(1);
        Callback<> keep = owned([this] { keepDraft(); });
        Callback<const Value&> goOn = owned([this](const Value& answer) {
            countOnTheirWay(-1);
            field_->text = drafts_[partner_];
            if (!answer) uiManager->tellRefusal();
        });
        connectionManager->sendMessage(partner_, text, [=, to = partner_](const Value& answer) {
            keep();
            auto& draft = dataManager->drafts[to];  // also of who has left
            draft = (answer ? restOf(text, answer) : text + (draft.empty() ? "" : " ")) + draft;
            goOn(answer);
        });
    }

    // The next message need not wait for them.
    void countOnTheirWay(int more) {
        onTheirWay_ += more;
        sendButton_->display->alpha = onTheirWay_ ? 0.5 : 1;
        if (!onTheirWay_) return sending_->removeSelf();
        if (!sending_) sending_ = sendButton_->add<Spinner>({.xScale = 0.5, .yScale = 0.5});
    }

    // With what the service knows of it now. It does not know of another one that the player has just begun.
    void reopen(const std::string& to) {
        connectionManager->loadInbox(owned([this, to](const Value& answer) {
            auto player = dataManager->getInboxEntry(partner_)["item"]["user"];
            if (answer) dataManager->setInbox(answer["inbox"]);
            conversations_->drawChannels();
            if (player && (to == partner_ || !dataManager->getInboxEntry(partner_))) talkTo(player);
        }));
    }

    // The player's own as well, also when they were sent before the chat was left and opened again.
    void onMessage(const Value& entry) {
        if (!partner_.empty() && entry["item"]["user"]["_id"].text() == partner_) hear(entry);
        conversations_->update();
    }

    void hear(const Value& entry) {
        // It is still on its way without this message, or the service has only just begun it.
        if (!users_ || entry["meta"]["conversationId"].text() != activeConversation_) return reopen(partner_);
        users_.set(partner_, entry["item"]["user"]);  // perhaps with a new name or picture
        add(entry["item"]);
        if (entry["item"]["sender"].text() != partner_) return;
        connectionManager->readMessage(partner_, 0, {});
        markRead(partner_);
    }

    // ---- the pane

    void clear() {
        keepDraft();
        activeConversation_ = partner_ = "";
        users_ = {};
        messages_.clear();
        loading_->removeSelf();
        hint_->removeSelf();
        renewPane();
    }

    void renewPane() {
        double width = width_ - ConversationList::width - 12, height = height_ / 2 - 38 - top_;
        pane_->removeSelf();
        pane_ = frame_->add<MessagePane>(
            {.x = width_ / 2 - width / 2 - 6, .y = top_ + height / 2}, {.width = width, .height = height});
        fitPane();
        inputBar_->toFront();
    }

    // An open keyboard has moved the page up.
    void fitPane() { pane_->hideTop(std::max(0.0, -height_ / 2 - stage->root()->y - top_)); }

    // ---- the lobby

    void addLobbyTab(double y) {
        lobbyTab_ = frame_->add<Group>({.x = left_ + 75, .y = y});
        assetManager->getImageRectAdd(lobbyTab_, "premium/btn_lobby_chat");
        lobbyTab_->add<Text>({}, {.text = "Lobby Chat", .font = boldFont, .size = 12});
        lobbyBadge_ = lobbyTab_->add<Group>({.x = 60, .y = -12});
        assetManager->getImageRectAdd(lobbyBadge_, "topbar4/generic_notification");
        lobbyCount_ = lobbyBadge_->add<Text>({}, {.font = boldFont, .size = 10});
        lobbyTab_->onTap = clicking([this] { showLobby(); });
    }

    void showLobby() {
        clear();
        field_->text = drafts_[""];
        conversations_->select("");
        countInLobby(0);
        lobbyTab_->alpha = 1;
        bool mayWrite = dataManager->level.value_or(0) >= dataManager->config["chatblock_level"].number(5);
        inputBar_->visible = lobbyIsOn_ && mayWrite;
        if (!inputBar_->visible) keyboard->focus({});
        if (lobbyIsOn_) connectionManager->replayChat([this](auto& event) { onLobbyChat(event); });
        if (inputBar_->visible) return;
        auto* hint = lobbyIsOn_ ? "chat.c_reach_level_to_chat" : "premium.premium_select_friend_start_chat";
        hint_ = frame_->add<Group>({.x = pane_->x, .y = pane_->y + 20});
        hint_->add<Text>({}, {.text = _S(hint), .size = lobbyIsOn_ ? 8 : 12, .fill = white.withAlpha(0.7)});
        if (!lobbyIsOn_) assetManager->getImageRectAdd(hint_, "chat/talk", {.y = -70});
    }

    void countInLobby(int unread) {
        unreadInLobby_ = unread;
        lobbyBadge_->visible = unread > 0;
        lobbyCount_->text = std::to_string(unread);
    }

    void onLobbyChat(const ChatListenerEventVO& event) {
        if (event.cmd != "msg") return;
        if (activeConversation_.empty()) return pane_->addMessage(event.data);
        countInLobby(unreadInLobby_ + 1);
        shakeObject(lobbyBadge_);
    }
};
const ViewModule<Chat> module{"src.view.chat.chat"};
}  // namespace
