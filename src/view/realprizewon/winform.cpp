#include "platform/native.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
struct Row {
    const char *name, *art, *placeholder, *title, *error;
    double x, y;
    const char* keyboard = "default";
};
// In the order in which they are checked.
constexpr Row rows[] = {
    {"firstName", "name", "first_name", "first_name", "first_name", -75, 0},
    {"lastName", "name", "last_name", "last_name", "last_name", 75, 0},
    {"street", "stadt", "street", "street", "street", -50, 1},
    {"streetNumber", "plz", "number", "number", "nr", 100, 1},
    {"city", "stadt", "city", "city", "city", -50, 2},
    {"postalCode", "plz", "zip_code", "zip_code", "zip", 100, 2},
    {"country", "name", "country", "country", "country", 75, 3},
    {"state", "name", "state", "state", "state", -75, 3},
    {"email", "email", "sample_e_mail", "e_mail", "email", 35, 4, "email"},
    {"birthDay", "day", "birth_dd", "day_birth", "birth_day", 186, 1, "number"},
    {"birthMonth", "day", "birth_mm", "month_birth", "birth_month", 235, 1, "number"},
    {"birthYear", "day", "birth_yyyy", "year_birth", "birth_year", 284, 1, "number"},
};
std::string text(const std::string& key) { return _S("fortunewheel." + key); }

// Where to send a prize. The address goes to the service and is not kept.
class WinForm : public Layer {
    RealPrizeLayerParamsVO about_;
    Ref<Group> form_;
    Ref<TextField> fields_[std::size(rows)];

    void init(const Params& params) override {
        about_ = params.as<RealPrizeLayerParamsVO>();
        auto layer = root()->add<Group>(layoutManager->getCenter());
        layer->add<Darkener>({}, {.alpha = 0.94})->onTap = [] { keyboard->focus({}); };
        assetManager->getImageRectAdd(layer, "levelup/multiplier_rays", {.xScale = 2, .yScale = 2, .alpha = 0.5});
        addPrize(layer);
        form_ = layer->add<Group>({.x = -80, .y = layoutManager->getHeight() / 2 - 148});
        for (size_t i = 0; i < std::size(rows); ++i) addField(i);
        label("e_mail", {.x = -130, .y = 4 * 28}, 10);
        label("date_of_birth", {.x = 235, .y = 8}, 8);
        addSendButton();
        layer->add<TouchGroupButton>(
            {.x = layoutManager->getWidth() / 2 - 17.5, .y = 17.5 - layoutManager->getHeight() / 2},
            {.picture = "popup/btn_close", .onTap = [this] { close(); }});
        makeRoomForKeyboard(*this);
        activateAndroidResizeHandler();
        onEnd(deactivateAndroidResizeHandler);
    }

    void onBackKey() override { close(); }

    void addPrize(const Ref<Group>& layer) {
        double top = -layoutManager->getHeight() / 2;
        auto& prize = about_.prizepot;
        layer
            ->insert(createGlowText({.text = capitals(text("your_win")), .font = uiManager->getBoldFont(), .size = 15},
                Fill{Color{0.6, 0.2, 0.8}}))
            ->y = top + 16;
        layer->add<Shape>({.y = top + 80},
            {.width = 319, .height = 104, .radius = 5, .fill = {hex2rgb("fefe9c"), hex2rgb("d7a82a")}});
        layer->add<RemoteSourceImage>({.y = top + 80},
            {.url = "prizes/" + prize["slug"].text() + "/prize_won" + assetManager->getImageSuffix() + ".png",
                .cdn = true,
                .width = 315,
                .height = 100});
        layer->add<Text>({.x = -147, .y = top + 40, .anchorX = 0, .anchorY = 0},
            {.text = prize["title"].text(), .font = uiManager->getBoldFont(), .size = 12, .shadow = 0.8});
        layer->add<Text>({.x = -147, .y = top + 58, .anchorX = 0, .anchorY = 0},
            {.text = prize["description"].text(), .size = 7, .width = 140, .height = 58, .shadow = 0.8});
        layer->add<Text>({.y = top + 142}, {.text = text("sent_prize_form_needed"),
                                               .size = 9,
                                               .fit = 0.95 * layoutManager->getWidth(),
                                               .fill = Color{0.8, 0.8, 0.8}});
    }

    void label(const char* key, const Place& where, double size) {
        form_->add<Text>(where, {.text = text(key) + ":", .size = size});
    }

    void addField(size_t i) {
        auto& row = rows[i];
        Place where{.x = row.x, .y = 28 * row.y};
        auto art = assetManager->getImageRectAdd(form_, std::string("puzzle_wheel/w_") + row.art, where);
        fields_[i] = form_->add<TextField>(
            where, {.width = 0.95 * art->width(),
                       .height = 23,
                       .text = row.name == std::string_view("country") ? text("germany") : "",
                       .placeholder = text(row.placeholder),
                       .align = row.art == std::string_view("day") ? Align::center : Align::left,
                       .background = false,
                       .keyboard = row.keyboard,
                       .onInput = [this](const InputEvent&) { after(300ms, androidMoveStageAboveKeyboard); }});
    }

    void addSendButton() {
        form_->add<TouchGroupButton>({.x = 235, .y = 3 * 28},
            {.picture = "puzzle_wheel/w_send_btn",
                .label = {.text = text("send"), .font = uiManager->getBoldFont(), .size = 12, .fit = 60},
                .onTap = [this] { send(); }});
    }

    void send() {
        Value details{{"id", about_.prizepot["winningId"]}};
        for (size_t i = 0; i < std::size(rows); ++i) {
            if (fields_[i]->text.empty())
                return alert(text(rows[i].title), text(std::string("form_err_") + rows[i].error), {_S("div.label_ok")});
            details.set(rows[i].name, fields_[i]->text);
        }
        connectionManager->sendDetailsNew(details, owned([this](bool sent) {
            uiManager->hideWaitBlocker();
            sent ? thank() : uiManager->tellRefusal();
        }));
        showWaitBlocker();
    }

    void thank() {
        close();
        uiManager->showMessageLayer({.title = text("successfully_sent"),
            .desc = text("successfully_sent_desc"),
            .onButton = about_.closeCallback});
    }
};
const ViewModule<WinForm> module{"src.view.realprizewon.winform"};
}  // namespace
