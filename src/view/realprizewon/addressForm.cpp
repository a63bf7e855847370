#include "src/view/realprizewon/addressForm.h"

#include "platform/alert.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

namespace {
struct Row {
    const char *name, *art, *placeholder, *title, *error;
    double x, y;
    const char* keyboard = "default";
};
// In the order in which they are checked.
constexpr std::array<Row, 12> rows{{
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
}};
std::string text(const std::string& key) { return _S("fortunewheel." + key); }
}  // namespace

AddressForm::AddressForm(const Options& o) : prize_(o.prize), onSent_(o.onSent) {
    for (size_t row : {0, 1, 2, 3, 4, 5, 7, 6, 8, 9, 10, 11}) addField(row);  // as a keyboard goes through them
    addLabel("e_mail", {.x = -130, .y = 4 * 28}, 10);
    addLabel("date_of_birth", {.x = 235, .y = 8}, 8);
    addSendButton();
    makeRoomForKeyboard(*this);
    activateAndroidResizeHandler();
    onEnd(deactivateAndroidResizeHandler);
}

void AddressForm::addLabel(const char* key, const Place& where, double size) {
    add<Text>(where, {.text = text(key) + ":", .size = size});
}

void AddressForm::addField(size_t i) {
    auto& row = rows[i];
    Place where{.x = row.x, .y = 28 * row.y};
    auto art = insert(assetManager->getImageRect(std::string("puzzle_wheel/w_") + row.art));
    static_cast<Place&>(*art) = where;
    fields_[i] = add<TextField>(where,
        {.width = 0.95 * art->width(),
            .height = 23,
            .text = row.name == std::string_view("country") ? text("germany") : "",
            .placeholder = text(row.placeholder),
            .align = row.art == std::string_view("day") ? Align::center : Align::left,
            .background = false,
            .keyboard = row.keyboard,
            .returnKey = "done",
            .onInput = [this](const InputEvent&) { after(300ms, androidMoveStageAboveKeyboard); }});
}

void AddressForm::addSendButton() {
    add<TouchGroupButton>({.x = 235, .y = 3 * 28},
        {.picture = "puzzle_wheel/w_send_btn",
            .label = {.text = text("send"), .font = boldFont, .size = 12, .fit = 60},
            .onTap = [this] { send(); }});
}

void AddressForm::send() {
    Value details = prize_.copy();
    for (size_t i = 0; i < rows.size(); ++i) {
        if (fields_[i]->text.empty())
            return alert(text(rows[i].title), text(std::string("form_err_") + rows[i].error), {_S("div.label_ok")});
        details.set(rows[i].name, fields_[i]->text);
    }
    if (auto blocker = uiManager->showWaitBlocker()) onEnd([blocker] { blocker->removeSelf(); });
    if (std::exchange(isUnderWay_, true)) return;  // on a bad line the answer outlasts the blocker
    Callback<> goOn = owned([this] {
        isUnderWay_ = false;
        uiManager->hideWaitBlocker();
    });
    connectionManager->sendDetailsNew(details, [goOn, thank = onSent_](bool sent) {  // also tells who has left
        goOn();
        sent ? thank() : uiManager->tellRefusal();
    });
}
