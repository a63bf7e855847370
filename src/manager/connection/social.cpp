// Friends, players, guestbook, messages and gifts.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::loadFriendList(Answered done) {
    doCachedRequest({.path = "friends/get", .onError = {"loadFriends"}, .done = done, .failed = nothing(done)}, 20);
}

void ConnectionManager::getFriendRequests(Answered done, const std::string& type) {
    sendServiceRequest({.path = "friends/getRequests",
        .fields = {{"type", type.empty() ? Value() : Value(type)}},
        .onError = {"getFriendRequests"},
        .done =
            [this, done](const Value& answer) {
                if (auto invites = answer["getRequests"]["invites"]) {
                    dataManager->friendInvitationCount = invites.size();
                    _dispatchChangeEvent();
                }
                done(answer);
            },
        .failed = nothing(done)});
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
    sendServiceRequest({.path = path,
        .fields = {{"userIds", userIds}},
        .onError = {name},
        .done =
            [=, this](const Value& answer) {
                forgetHeld("friends/get");
                if (answersInvitation || answer.at("add::result").isTrue())
                    dataManager->friendInvitationCount -= int(userIds.size());
                _dispatchChangeEvent();
                done(answer);
            },
        .failed = nothing(done)});
}

void ConnectionManager::inviteFriends(const Value& invites, Answered done) {
    sendServiceRequest({.path = "friends/inviteFacebook",
        .fields = {{"invites", invites}},
        .onError = {"Facebook Invite"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::searchUser(const std::string& term, Answered done) {
    sendServiceRequest({.path = "search",
        .fields = {{"term", term}},
        .onError = {"searchUser"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::loadProfile(const std::string& userId, Answered done) {
    sendServiceRequest({.path = "profile",
        .fields = {{"userId", userId}},
        .onError = {"Load Profile"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::like(const std::string& userId, Answered done) {
    sendServiceRequest({.path = "like",
        .fields = {{"userId", userId}},
        .onError = {"Facebook Like"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::sendFeedback(const std::string& feedback, Answered done) {
    sendServiceRequest({.path = "feedback", .fields = {{"feedback", feedback}}, .done = done, .failed = nothing(done)});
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
    sendServiceRequest({.path = "guestbook/get",
        .fields = {{"userId", userId}},
        .onError = {"Load Guestbook"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::writeGuestbookComment(const std::string& to, const std::string& message, Callback<bool> done) {
    changeGuestbook(
        "guestbook/save", {{"type", "comment"}, {"to", to}, {"message", message}}, "writeGuestbookComment", done);
}

void ConnectionManager::writeGuestbookPost(const std::string& to, const std::string& message, Callback<bool> done) {
    changeGuestbook(
        "guestbook/save", {{"type", "entry"}, {"to", to}, {"message", message}}, "writeGuestbookPost", done);
}

void ConnectionManager::deleteGuestbookComment(const std::string& slug, Callback<bool> done) {
    changeGuestbook("guestbook/delete", {{"type", "comment"}, {"slug", slug}}, "delete Guestbook comment", done);
}

void ConnectionManager::deleteGuestbookPost(const std::string& slug, Callback<bool> done) {
    changeGuestbook("guestbook/delete", {{"type", "entry"}, {"slug", slug}}, "delete Guestbook post", done);
}

void ConnectionManager::changeGuestbook(
    const std::string& path, const Value& fields, const std::string& name, Callback<bool> done) {
    sendServiceRequest(
        {.path = path, .fields = fields, .onError = {name}, .done = tell(true, done), .failed = tell(false, done)});
}

// ---- private messages

// A list that was made before a conversation was removed would bring it back.
void ConnectionManager::loadInbox(Answered done) {
    auto take = [=, this, before = removedTalks_](const Value& answer) {
        before == removedTalks_ ? done(answer) : loadInbox(done);
    };
    sendServiceRequest({.path = "messaging/inbox", .onError = {"loadInbox"}, .done = take, .failed = nothing(done)});
}

void ConnectionManager::readMessage(const std::string& receiver, int offset, Answered done) {
    sendServiceRequest({.path = "messaging/read",
        .fields = {{"receiver", receiver}, {"offset", offset}},
        .onError = {"readMessage"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::sendMessage(const std::string& receiver, const std::string& text, Answered done) {
    sendServiceRequest({.path = "messaging/send",
        .fields = {{"receiver", receiver}, {"text", text}},
        .onError = {"sendMessage"},
        .done =
            [done](const Value& answer) {
                dataManager->updateInbox(answer["message"]);
                done(answer);
            },
        .failed = nothing(done)});
}

void ConnectionManager::removeMessage(const std::string& receiver, Answered done) {
    sendServiceRequest({.path = "messaging/remove",
        .fields = {{"receiver", receiver}},
        .onError = {"removeMessage"},
        .done =
            [=, this](const Value& answer) {
                if (answer["remove"]["sucess"] != 1) return done({});
                ++removedTalks_;
                dataManager->removeInbox(receiver);
                done(answer);
            },
        .failed = nothing(done)});
}

// ---- gifts

void ConnectionManager::loadGiftingList(Answered done) {
    sendServiceRequest({.path = "gifts/giftList", .onError = {"loadGiftlist"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::loadGiftingReceivedList(Answered done) {
    sendServiceRequest({.path = "gifts/received",
        .onError = {"loadGiftReceivedlist"},
        .done =
            [this, done](const Value& answer) {
                int count = 0;
                for (auto& gift : answer["gifts"].items()) count += gift["status"].text() == "new";
                dataManager->giftNotificationCount = count;
                _dispatchChangeEvent();
                done(answer);
            },
        .failed = nothing(done)});
}

void ConnectionManager::sendGift(
    const std::string& gift, const std::string& receiver, const std::string& text, Answered done) {
    sendServiceRequest({.path = "gifts/send",
        .fields = {{"gift", gift}, {"receiver", receiver}, {"text", text}},
        .onError = {"sendGift"},
        .done =
            [this, done](const Value& answer) {
                done(answer);
                showWallet(answer);
            },
        .failed = nothing(done)});
}

void ConnectionManager::openGift(const std::string& slug, Answered done) {
    sendServiceRequest({.path = "gifts/show",
        .fields = {{"slug", slug}},
        .onError = {"openGift"},
        .done =
            [this, done](const Value& answer) {
                dataManager->giftNotificationCount -= 1;
                done(answer);
                showWallet(answer);
            },
        .failed = nothing(done)});
}
