#include <algorithm>

#include "platform/scroll.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/profile/pieces.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/messageField.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// What others wrote to the player, each with his answer.
class Guestbook : public ProfileTab {
    Value entries_;
    Ref<Text> nobody_;
    Ref<ScrollView> list_;
    double next_ = 0;       // where the next line begins
    std::string previous_;  // who wrote the last one: names are not unique

    void init() override {
        nobody_ = addEmptyNote(root(), height / 2, _S("profile.guestbook_no_entry"));
        list_ = root()->add<ScrollView>({.anchorY = 0}, {.width = width, .height = height - 4, .horizontal = false});
        auto spinner = root()->add<Spinner>({.y = height / 2});
        connectionManager->loadGuestBook(dataManager->userId, owned([=, this](const Value& answer) {
            spinner->removeSelf();
            if (!answer) return closeProfile();
            entries_ = answer["guestbook"]["entries"];
            build();
        }));
        makeRoomForKeyboard(*this);
    }

    void build() {
        list_->content()->clear();
        nobody_->visible = entries_.empty();
        next_ = 0, previous_ = "";
        auto& me = *dataManager;
        Value myself{{"_id", me.userId}, {"name", me.name}, {"avatar", me.avatar}, {"premium", me.isPremium()}};
        for (auto& entry : entries_.items()) {
            addLine(entry, entry["from"], entry["text"].text(), false);
            if (entry["answer"]) addLine(entry, myself, entry["answer"]["text"].text(), true);
        }
        list_->contentRenewed();
    }

    // Lines that one player wrote after another have one head; what is answered has its own.
    void addLine(const Value& entry, const Value& writer, const std::string& text, bool isAnswer) {
        std::string id = writer["_id"].text();
        bool isSame = id == previous_, hasHead = !isSame || (!isAnswer && entry["answer"]);
        if (!isSame) next_ += 10;
        previous_ = id;
        bool isMirrored = !isAnswer && id == dataManager->userId;

        auto row = list_->insertContent(Ref<Group>(std::make_shared<Group>()));
        double indent = isAnswer ? 30 : 10, bubbleX = isMirrored ? indent : indent + 52, head = hasHead ? 19 : 6;
        row->y = next_;
        auto ground =
            row->add<Shape>({.x = bubbleX, .anchorX = 0, .anchorY = 0}, {.radius = 4, .fill = color(isAnswer)});
        auto message = row->add<Text>(
            {.x = bubbleX + 6, .y = head, .anchorX = 0, .anchorY = 0}, {.text = unescape(text), .size = 11});
        double most = std::min({0.73 * width, 350.0, width - 146});
        if (message->width() > most) message->resize(most, 0);
        double wide = message->width();
        if (hasHead) {
            auto title = row->add<Text>({.x = bubbleX + 6, .y = 10, .anchorX = 0},
                {.text = writer["name"].text(),
                    .font = boldFont,
                    .size = 12,
                    .fit = most,
                    .fill = themeManager->getDefaultTextColor(),
                    .shadow = 0.8});
            wide = std::max(wide, title->width() + 10);
        }
        ground->resize(wide + 14, message->height() + head + 6);
        double end = bubbleX + ground->width();
        if (hasHead) addFace(row, isMirrored ? end + 32 : indent + 20, isMirrored, writer, isAnswer);
        assetManager->getImageRectAdd(row, "premium/btn_options",
            {.x = end + (isMirrored ? 70 : 18), .y = ground->height() / 2, .xScale = 0.7, .yScale = 0.7});
        row->onTap = clicking([=, this] { showOptions(entry, isAnswer); });
        next_ += ground->height() + 3;
    }

    static Color color(bool isAnswer) { return (isAnswer ? black : white).withAlpha(0.2); }

    static void addFace(const Ref<Group>& row, double x, bool isMirrored, const Value& writer, bool isAnswer) {
        std::string id = writer["_id"].text();
        bool isOther = !id.empty() && id != dataManager->userId;
        row->add<PlayerPicture>({.x = x, .y = 20},
            {.avatar = writer["avatar"].text(),
                .premium = writer["premium"].isTrue(),
                .size = 40,
                .ring = "chat/chat_player_img",
                .userId = id,
                .opener = isOther ? "guestbook" : ""});
        auto arrow =
            assetManager->getImageRectAdd(row, "chat/arrow_other", {.x = x + (isMirrored ? -28 : 28), .y = 20});
        arrow->xScale = isMirrored ? -1 : 1;
        arrow->tint = isAnswer ? black : white;
        arrow->alpha = 0.2;
    }

    // ---- what can be done with a line

    void showOptions(const Value& entry, bool isAnswer) {
        bool mayReply = !isAnswer && !entry["answer"];
        double wide = mayReply ? 210 : 140;
        auto box = openDialog({wide / 2 - 4, -51}, [this] { closeDialog(); });
        addDialogGround(box, wide, 110);
        auto add = [&](double x, const char* picture, const char* label, Callback<> action) {
            box->add<TouchGroupButton>({.x = x, .y = -10},
                {.picture = picture,
                    .label = {.text = _S(label), .font = boldFont, .size = 12, .fit = 90},
                    .labelAt = {.y = 34},
                    .onTap = action});
        };
        if (mayReply) add(-50, "premium/btn_reply", "premium.premium_btn_reply", [=, this] { askForReply(entry); });
        add(mayReply ? 50 : 0, "premium/btn_delete", "premium.premium_btn_delete",
            [=, this] { remove(entry, isAnswer); });
    }

    void remove(Value entry, bool isAnswer) {
        closeDialog();
        auto& service = *connectionManager;
        auto slug = entry["slug"].text();
        Callback<bool> done = whenDone([=, this]() mutable {
            if (isAnswer) return entry.remove("answer");
            for (size_t i = entries_.size(); i-- > 0;)
                if (entries_[i]["slug"].text() == slug) entries_.removeItem(i);
        });
        isAnswer ? service.deleteGuestbookComment(slug, done) : service.deleteGuestbookPost(slug, done);
    }

    // Shows the change once the service has made it.
    Callback<bool> whenDone(Callback<> change) {
        return awaited([=, this](bool isDone) {
            isDone ? change() : uiManager->tellRefusal();
            build();
        });
    }

    void askForReply(const Value& entry) {
        auto color = [](const char* id) { return themeManager->getDesignById(id); };
        auto box = openDialog(
            {155, -105}, [this] { closeDialog(); }, [] { keyboard->focus({}); });
        box->add<Shape>({},
            {.width = 320,
                .height = 220,
                .radius = 10,
                .fill = {color("friendlist_titlebg_gradient_color_top"), color("friendlist_bg_gradient_color_bottom")},
                .stroke = color("friendlist_bg_gradient_stroke_color"),
                .strokeWidth = 1});
        box->add<Text>({.y = -84},
            {.text = entry["from"]["name"].text() + " " + _S("premium.premium_respond"),
                .font = boldFont,
                .size = 20,
                .fit = 260,
                .fill = {color("default_gradient_title_color_top"), color("default_gradient_title_color_below")},
                .shadow = 0.8});
        auto field = addMessageField(box, -10);
        std::string slug = entry["slug"].text();
        field->text = dataManager->drafts[slug];
        field->options.onInput = [=](const InputEvent& event) { dataManager->drafts[slug] = event.text; };
        box->add<TouchGroupButton>({.y = 74},
            {.picture = "feedback/btn_next",
                .label = {.text = _S("feedback.feedbackview_btn"), .font = boldFont, .size = 14, .shadow = 0.6},
                .onTap = [=, this] {
                    std::string text = field->text;
                    closeDialog();
                    if (text.find_first_not_of(" \n") != text.npos) reply(entry, text);
                }});
    }

    void reply(Value entry, const std::string& text) {
        connectionManager->writeGuestbookComment(entry["slug"].text(), text, whenDone([=]() mutable {
            entry.set("answer", {{"text", text}});
            dataManager->drafts.erase(entry["slug"].text());
            dataManager->resetNewGuestBookPostCount();
        }));
    }
};
const ViewModule<Guestbook> module{"src.view.profile.guestbook"};
}  // namespace
