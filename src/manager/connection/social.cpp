// Friends, players, guestbook, messages and gifts.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

namespace {
// What waits for the player may have been counted anew since then.
bool isLongAgo(Millis asked) { return loop->sinceStart() - asked > 1s; }
}  // namespace

// A list that was made before a change would hide what has come since, and bring back what is gone.
void ConnectionManager::askForNewest(
    const int& changes, const std::string& path, const Value& fields, const OnError& onError, Answered done) {
    ask(path, fields, onError, [=, this, &changes, before = changes](const Value& answer) {
        !answer || before == changes ? done(answer) : askForNewest(changes, path, fields, onError, done);
    });
}

void ConnectionManager::loadFriendList(Answered done) { doCachedRequest(20, "friends/get", {"loadFriends"}, done); }

void ConnectionManager::getFriendRequests(Answered done, const std::string& type) {
    Value fields{{"type", type.empty() ? Value() : Value(type)}};
    askForNewest(socialChanges_, "friends/getRequests", fields, {"getFriendRequests"}, [this, done](auto& answer) {
        if (auto invites = answer["getRequests"]["invites"]) {
            dataManager->friendInvitationCount = invites.size();
            _dispatchChangeEvent();
        }
        done(answer);
    });
}

void ConnectionManager::requestFriendConfirm(const Value& userIds, Answered done) {
    changeFriends("friends/sendRequests", userIds, "requestFriendConfirm", done);
}

void ConnectionManager::confirmFriendRequests(const Value& userIds, Answered done) {
    changeFriends("friends/add", userIds, "confirmFriendRequests", done, true);
}

void ConnectionManager::declineFriendRequests(const Value& userIds, Answered done) {
    changeFriends("friends/removeRequests", userIds, "declineFriendRequests", done, true);
}

void ConnectionManager::withdrawFriendRequests(const Value& userIds, Answered done) {
    changeFriends("friends/removeRequests", userIds, "declineFriendRequests", done);
}

void ConnectionManager::removeFriends(const Value& userIds, Answered done) {
    changeFriends("friends/remove", userIds, "removeFriends", done);
}

// An invitation that was answered is gone, also when the other one had withdrawn it. Who asks somebody that has asked
// accepts.
void ConnectionManager::changeFriends(
    const std::string& path, const Value& userIds, const std::string& name, Answered done, bool answersInvitation) {
    ask(path, {{"userIds", userIds}}, {name}, [=, this, asked = loop->sinceStart()](const Value& answer) {
        if (!answer) return done({});
        ++socialChanges_;
        forgetHeld("friends/get");
        if (answersInvitation || answer.at("add::result").isTrue())
            dataManager->friendInvitationCount -= int(userIds.size());
        if (isLongAgo(asked)) unasked([this] { getFriendRequests({}, "invites"); });
        _dispatchChangeEvent();
        done(answer);
    });
}

void ConnectionManager::inviteFriends(const Value& invites, Answered done) {
    ask("friends/inviteFacebook", {{"invites", invites}}, {"Facebook Invite"}, done);
}

void ConnectionManager::searchUser(const std::string& term, Answered done) {
    ask("search", {{"term", term}}, {"searchUser"}, done);
}

void ConnectionManager::loadProfile(const std::string& userId, Answered done) {
    ask("profile", {{"userId", userId}}, {"Load Profile"}, done);
}

void ConnectionManager::like(const std::string& userId, Answered done) {
    ask("like", {{"userId", userId}}, {"Facebook Like"}, done);
}

void ConnectionManager::sendFeedback(const std::string& feedback, Answered done) {
    ask("feedback", {{"feedback", feedback}}, {}, done);
}

void ConnectionManager::getLeaderBoardData(
    const std::string& type, const std::string& span, Answered done, Answered failed, const Value& spanTime) {
    sendServiceRequest({.path = "leaderboard",
        .fields = {{"type", type}, {"span", span}, {"spanTime", spanTime}},
        .done = done,
        .failed = failed});
}

// ---- guestbook

void ConnectionManager::loadGuestBook(const std::string& userId, Answered done) {
    ask("guestbook/get", {{"userId", userId}}, {"Load Guestbook"}, done);
}

void ConnectionManager::writeGuestbookComment(const std::string& to, const std::string& message, Callback<bool> done) {
    ask("guestbook/save", {{"type", "comment"}, {"to", to}, {"message", message}}, {"writeGuestbookComment"},
        whether(done));
}

void ConnectionManager::writeGuestbookPost(const std::string& to, const std::string& message, Callback<bool> done) {
    ask("guestbook/save", {{"type", "entry"}, {"to", to}, {"message", message}}, {"writeGuestbookPost"}, whether(done));
}

void ConnectionManager::deleteGuestbookComment(const std::string& slug, Callback<bool> done) {
    ask("guestbook/delete", {{"type", "comment"}, {"slug", slug}}, {"delete Guestbook comment"}, whether(done));
}

void ConnectionManager::deleteGuestbookPost(const std::string& slug, Callback<bool> done) {
    ask("guestbook/delete", {{"type", "entry"}, {"slug", slug}}, {"delete Guestbook post"}, whether(done));
}

// ---- private messages

void ConnectionManager::loadInbox(Answered done) {
    askForNewest(removedTalks_, "messaging/inbox", {}, {"loadInbox"}, done);
}

void ConnectionManager::readMessage(const std::string& receiver, int offset, Answered done) {
    ask("messaging/read", {{"receiver", receiver}, {"offset", offset}}, {"readMessage"}, done);
}

// On a bad line a later one would overtake: each goes out when the one before has arrived.
void ConnectionManager::sendMessage(const std::string& receiver, const std::string& text, Answered done) {
    auto& unsent = unsentMessages_[receiver];
    unsent.push_back({text, done});
    if (unsent.size() == 1) sendNextMessage(receiver);
}

void ConnectionManager::sendNextMessage(const std::string& receiver) {
    auto next = unsentMessages_[receiver].front();
    ask("messaging/send", {{"receiver", receiver}, {"text", next.text}}, {"sendMessage"},
        [=, this](const Value& answer) {
            dataManager->updateInbox(answer["message"]);
            auto& unsent = unsentMessages_[receiver];
            if (!answer) {  // those behind it come back with it
                for (auto lost = std::exchange(unsent, {}); !lost.empty(); lost.pop_back()) lost.back().done({});
                return;
            }
            unsent.pop_front();
            if (!unsent.empty()) sendNextMessage(receiver);
            next.done(answer);
            messages(answer["message"]);
        });
}

// What the other one has written meanwhile may have begun a new conversation.
void ConnectionManager::removeMessage(const std::string& receiver, Answered done) {
    auto lastLine = [receiver] { return dataManager->getInboxEntry(receiver)["item"]["created"]; };
    ask("messaging/remove", {{"receiver", receiver}}, {"removeMessage"},
        [=, this, last = lastLine()](const Value& answer) {
            if (answer["remove"]["sucess"] != 1) return done({});
            ++removedTalks_;
            bool isNew = !(lastLine() == last);
            dataManager->removeInbox(receiver);
            if (!isNew) return done(answer);
            loadInbox([=, this](const Value& inbox) {
                if (inbox) dataManager->setInbox(inbox["inbox"]);
                _dispatchChangeEvent();
                done(answer);
            });
        });
}

// ---- gifts

void ConnectionManager::loadGiftingList(Answered done) { ask("gifts/giftList", {}, {"loadGiftlist"}, done); }

void ConnectionManager::loadGiftingReceivedList(Answered done) {
    askForNewest(socialChanges_, "gifts/received", {}, {"loadGiftReceivedlist"}, [this, done](auto& answer) {
        if (!answer) return done({});
        int count = 0;
        for (auto& gift : answer["gifts"].items()) count += gift["status"].text() == "new";
        dataManager->giftNotificationCount = count;
        _dispatchChangeEvent();
        done(answer);
    });
}

void ConnectionManager::sendGift(
    const std::string& gift, const std::string& receiver, const std::string& text, Answered done) {
    ask("gifts/send", {{"gift", gift}, {"receiver", receiver}, {"text", text}}, {"sendGift"},
        [this, done](const Value& answer) {
            done(answer);
            showWallet(answer);
        });
}

void ConnectionManager::openGift(const std::string& slug, Answered done) {
    ask("gifts/show", {{"slug", slug}}, {"openGift"}, [=, this, asked = loop->sinceStart()](const Value& answer) {
        if (answer) ++socialChanges_, dataManager->giftNotificationCount -= 1;
        if (isLongAgo(asked)) unasked([this] { loadGiftingReceivedList(); });
        done(answer);
        showWallet(answer);
    });
}
