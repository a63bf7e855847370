// The device, its player's account and what the service tells before a login.
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/persistantManager.h"
#include "src/utils/format.h"
#include "src/utils/log.h"

void ConnectionManager::initDeviceData(const Value& device, Answered done) {
    sendServiceRequest({.path = "init",
        .fields = device,
        .onError = {"Init Error", OnError::insist, "connection.server_error_init"},
        .done = done,
        .withSession = false});
}

void ConnectionManager::getAppConfig(Answered done) {
    sendServiceRequest({.path = "config", .done = done, .failed = nothing(done), .withSession = false});
}

void ConnectionManager::quickSignupCall(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "quickSignup", .fields = body, .done = done, .failed = failed, .withSession = false});
}

void ConnectionManager::executeEmailLogin(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "login", .fields = body, .done = done, .failed = failed, .withSession = false});
}

void ConnectionManager::executeRegisterEmail(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "signup", .fields = body, .done = done, .failed = failed});
}

void ConnectionManager::directUserLogin(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "userLogin", .fields = body, .done = done, .failed = failed, .withSession = false});
}

void ConnectionManager::facebookLogin(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "fbLogin", .fields = body, .done = done, .failed = failed, .withSession = false});
}

void ConnectionManager::sendPasswordEmail(const std::string& email, Answered done, Answered failed) {
    sendServiceRequest({.path = "forgotPassword", .fields = {{"email", email}}, .done = done, .failed = failed});
}

void ConnectionManager::getAppTransferCode(Answered done, Answered failed) {
    sendServiceRequest({.path = "transfer/get", .done = done, .failed = failed});
}

void ConnectionManager::retrieveMobile2Web(Answered done, Answered failed) {
    sendServiceRequest(
        {.path = "codes/retrieveTransfer", .onError = {"codes/retrieveTransfer"}, .done = done, .failed = failed});
}

void ConnectionManager::setLocale(const std::string& locale) {
    ask("user/setLocale", {{"locale", locale}}, {"user setLocale"}, [this](const Value& answer) {
        if (!answer) return;
        dataManager->whenOutdated();
        makeHeartbeat();  // the player's title is a word
    });
}

void ConnectionManager::bailoutGenderSelection(const std::string& gender, Answered done) {
    ask("user/setGender", {{"gender", gender}}, {}, done);
}

// By itself: a photo may take longer than any other request, and says nothing about the connection.
void ConnectionManager::uploadAvatar(const std::string& photo, Callback<bool> done) {
    auto& data = *dataManager;
    std::string body =
        "imageBase64=" + urlEncode(base64(photo)) + "&imageName=usercapture.jpg&deviceId=" + data.getDeviceId() +
        "&sessionId=" + data.getSessionID();
    auto answered = [this, done](const HttpReply& reply) {
        auto address = Value::parse(reply.body).at("userAvatars::upload::big").text();
        if (!address.empty()) {
            dataManager->avatar = address;
            dataManager->updateSingleUserData("avatar", address);
            persistantManager->deletePersistFile(address);
            avatarChanged();
        }
        done(!address.empty());
    };
    network->send({.method = "POST",
                      .url = appConfig->serviceUrl + "user/uploadAvatar",
                      .headers = {{"Content-Type", "multipart/form-data"}},
                      .body = body,
                      .timeout = longestUpload},
        data.player.owned(answered));
}

void ConnectionManager::getPortalURL(const std::string& target, Answered done) {
    ask("directLink", {{"target", target}}, {"Direct Link", OnError::ask, "connection.server_error"}, done);
}

void ConnectionManager::registerPushNotification(const std::string& token, bool add, bool reset) {
    if (reset) dataManager->storeTable("pushnotification", Value::record());
    if (add && dataManager->loadTable("pushnotification")["registeredWithServer"].isTrue())
        return __d("push notification token already connected with server");
    std::string type = add ? "add" : "remove";
    ask("pushSignup", {{"token", token}, {"type", type}}, {}, [=](const Value& answer) {
        dataManager->storeTable(
            "pushnotification", {{"token", token}, {"registeredWithServer", bool(answer)}, {"type", type}});
    });
}

void ConnectionManager::getCDNInformation(Answered done, Answered failed) {
    sendServiceRequest({.path = "config/cv", .done = done, .failed = failed, .patient = true});
}

void ConnectionManager::getCDNCVTags(const std::string& tag, Answered done, Answered failed) {
    sendServiceRequest({.path = "cdn/production/cv.json?__cv=" + tag, .done = done, .failed = failed, .patient = true});
}
