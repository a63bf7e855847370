#include <algorithm>

#include "platform/alert.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/profile/pieces.h"
#include "src/view/ui/loadingSpinOverlay.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/popup.h"
#include "src/view/ui/premiumOffer.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The way back to where the picture was tapped.
void goBack(const Value& asked) {
    std::string opener = asked["opener"].text();
    if (opener == "chat") return uiManager->showOverlay("src.view.chat.chat");
    if (opener == "prizeinfo") return uiManager->showOverlay("src.view.fortunewheel.info");
    if (opener == "ranking")
        return uiManager->showOverlay("src.view.leaderboard.leaderboard", Value{{"open", asked["boardType"]}});
    for (auto [from, page] :
        {std::pair("friendlist", "friendslist"), {"guestbook", "guestbook"}, {"gifting", "gifting"}})
        if (opener == from) uiManager->showOverlay("src.view.profile.profile", Value{{"open", page}});
}

// Another player: {userId, opener}, and `boardType` of a ranking.
class OtherProfile : public Overlay, public TakesBackKey {
    Value asked_, user_;
    bool isLikeable_ = false, isLiking_ = false;
    double wide_ = 0;
    Ref<Group> page_;
    Ref<Object> loading_, heart_;
    Ref<Text> likes_, like_;

    void init(const Params& params) override {
        asked_ = params.as<Value>();
        googleAnalyticsManager->trackScreen("Other Profile");
        root()->add<PopupFrame>(layoutManager->getCenter(), {.onClose = [asked = asked_] { goBack(asked); }});
        after(600ms, [this] {
            if (!user_) loading_ = root()->add<LoadingSpinOverlay>(layoutManager->getCenter());
        });
        connectionManager->loadProfile(
            asked_["userId"].text(), owned([this](const Value& answer) { answer["user"] ? build(answer) : fail(); }));
    }

    void onBackKey() override {
        Value asked = asked_;
        uiManager->hideOverlay();
        goBack(asked);
    }

    void fail() {
        auto back = [asked = asked_](int) {
            if (!uiManager->isAnyOverlayShown()) goBack(asked);  // a win may have waited for the screen
        };
        uiManager->hideOverlay();
        if (connectionManager->isRefusalKnown()) return back(0);
        alert(_S("profile.alert_title_conn_error"), _S("profile.alert_message_conn_error"), {_S("div.label_ok")}, back);
    }

    void build(const Value& profile) {
        loading_->removeSelf();
        user_ = profile["user"];
        user_.set("_id", user_["id"]);  // by which chat and gifts know a player
        isLikeable_ = profile.at("hasLiked::likeable").isTrue();
        wide_ = std::min(layoutManager->getWidth() - 30, 540.0);
        page_ = root()->add<Group>({.x = layoutManager->getCenterX(), .y = layoutManager->getCenterY() - 120});
        page_->add<PlayerPicture>({.x = 40 - wide_ / 2, .y = 40},
            {.avatar = user_["avatar"].text(),
                .premium = user_["premium"].isTrue(),
                .size = 79,
                .ring = "playerprofile/profile_player"});
        addLevel();
        addText(page_, {.x = -wide_ / 2, .y = 94, .anchorX = 0},
            _S("profile.label_player_since") + " " + localizationManager->getLocaleDate(user_["created"].number(0)),
            10);
        addLikes();
        addBestResults(profile["tops"]);
    }

    Ref<Text> addText(
        const Ref<Group>& group, const Place& where, const std::string& text, double size, double atMost = 0) const {
        return group->add<Text>(where, {.text = text, .font = boldFont, .size = size, .fit = atMost, .shadow = 0.6});
    }

    Ref<Group> addStrip(const Place& where, double wide, double high) const {
        auto strip = page_->add<Group>(where);
        strip->add<Shape>({}, {.width = wide, .height = high, .radius = 8, .fill = black.withAlpha(0.35)});
        return strip;
    }

    void addLevel() {
        double wide = wide_ - 86, left = -wide / 2 + 44;
        auto panel = addStrip({.x = 43, .y = 40}, wide, 75);
        addLevelStar(panel, {.x = left - 22, .y = -12}, user_["level"].number(1));
        addText(panel, {.x = left - 22, .y = 11}, _S("profile.label_level"), 8, 40);
        addText(panel, {.x = left, .y = -22, .anchorX = 0}, user_["name"].text(), 15, 200);
        addText(panel, {.x = left, .y = -5, .anchorX = 0}, user_["title"].text(), 9, 200)->fill =
            themeManager->getDefaultTextColor();
        addBar(panel, {.x = left, .y = 16}, "playerprofile/profile_bar1", "playerprofile/profile_bar2",
            user_["levelProgress"].number(0));
        if (isMe()) return;  // nobody is his own friend
        connectionManager->loadFriendList(owned([=, this](const Value& answer) {
            answer ? addFriendButtons(panel, wide / 2, answer["friends"].items()) : uiManager->tellRefusal();
        }));
    }

    void addFriendButtons(const Ref<Group>& panel, double right, const std::vector<Value>& friends) {
        auto isThis = [this](const Value& other) { return other["_id"].text() == user_["id"].text(); };
        auto add = [&](double x, const char* picture, Callback<> onTap) {
            return panel->add<TouchGroupButton>({.x = right - x}, {.picture = picture, .onTap = onTap});
        };
        if (std::ranges::any_of(friends, isThis)) {
            add(78, "premium/btn_chat", [user = user_] {
                if (isPremiumOrOffers())
                    uiManager->showOverlay("src.view.chat.chat", Value{{"openConversationWithFriend", user}});
            });
            add(28, "premium/btn_gift", [user = user_] {
                if (isPremiumOrOffers())
                    uiManager->showOverlay("src.view.premium.gifting.gifting_overlay", Value{{"data", user}});
            });
            return;
        }
        auto ask = add(28, "premium/btn_add", {});
        ask->callback = [=, this] {
            ask->setWaiting(true);
            connectionManager->requestFriendConfirm(Value::list({user_["id"]}), owned([ask](const Value& answer) {
                ask->setWaiting(false);
                answer ? ask->removeSelf() : uiManager->tellRefusal();
            }));
        };
    }

    bool isMe() const { return user_["id"].text() == dataManager->userId; }

    // ---- likes

    void addLikes() {
        auto strip = addStrip({.y = 120}, wide_, 30);
        assetManager->getImageRectAdd(strip, "playerprofile/profile_heart_01", {.x = 18 - wide_ / 2});
        likes_ = addText(strip, {.x = 32 - wide_ / 2, .anchorX = 0}, "", 11);
        if (!isMe()) {
            heart_ = assetManager->getImageRectAdd(strip, "playerprofile/profile_heart_02", {.x = wide_ / 2 - 18});
            like_ = addText(strip, {.x = wide_ / 2 - 34, .anchorX = 1}, "", 11, wide_ / 2);
            auto area = strip->add<Shape>({.x = wide_ / 2 - 75, .alpha = 0}, {.width = 150, .height = 30});
            area->hitTestable = true;
            area->onTap = clicking([this] { like(); });
        }
        showLikes();
    }

    void showLikes() {
        likes_->text = _S("profile.likes_count", {{"count", formatNumber(user_["likes"])}});
        like_->text =
            _S(isLikeable_ ? "profile.like_player" : "profile.phrase_you_liked", {{"username", user_["name"]}});
        heart_->alpha = isLikeable_ ? 0.6 : 1;
    }

    void like() {
        if (!isLikeable_ || std::exchange(isLiking_, true)) return;
        like_->alpha = 0.5;
        connectionManager->like(user_["id"].text(), owned([this](const Value& answer) {
            isLiking_ = false;
            like_->alpha = 1;
            if (!answer) return uiManager->tellRefusal("connection.server_error_like");
            if (!answer.at("likes::success").isTrue())
                return alert(
                    _S("profile.alert_title_no_like"), _S("profile.alert_message_no_like"), {_S("div.label_ok")});
            user_.set("likes", answer["likes"]["likes"]);
            isLikeable_ = false;
            showLikes();
        }));
    }

    // ---- best results

    void addBestResults(const Value& tops) {
        addResult(0, 0, "playerprofile/profile_big_win", "profile.label_biggest_win", tops["bigwin"], "winAmount");
        addResult(0, 1, "playerprofile/profile_ratio", "profile.label_best_ratio", tops["winbet"], "winBetRatio");
        addResult(1, 0, "playerprofile/profile_big_win", "profile.label_biggest_jackpot", tops["jackpot"], "winAmount");
    }

    void addResult(int column, int row, const char* icon, const char* label, const Value& best, const char* field) {
        if (!best) return;
        double wide = (wide_ - 6) / 2, text = 52 - wide / 2;
        auto panel = addStrip({.x = (column ? 1 : -1) * (wide + 6) / 2, .y = 169. + 60 * row}, wide, 56);
        assetManager->getImageRectAdd(panel, icon, {.x = 26 - wide / 2});
        addText(panel, {.x = text, .y = -16, .anchorX = 0}, _S(label), 10, wide - 60);
        bool isRatio = field == std::string("winBetRatio");
        auto amount = addText(panel, {.x = text, .y = 1, .anchorX = 0},
            isRatio ? percentText(best[field].number(0)) : formatNumber(best[field]), 14, wide - 80);
        amount->fill = walletGold;
        if (!isRatio)
            assetManager->getImageRectAdd(
                panel, "playerprofile/profile_chip", {.x = text + amount->width() + 11, .y = 1});
        addText(
            panel, {.x = text, .y = 17, .anchorX = 0}, localizationManager->getLocaleDate(best["time"].number(0)), 8)
            ->fill = themeManager->getDefaultTextColor();
    }
};
const ViewModule<OtherProfile> module{"src.view.profile.otherprofile"};
}  // namespace
