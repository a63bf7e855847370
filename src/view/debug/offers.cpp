// For testers: every offer of the service, and whether its page can be had. Its few words are not translated.
#include "platform/scroll.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/log.h"
#include "src/view/ui/touchButtons.h"

namespace {
const Color green = hex2rgb("00a000"), red = hex2rgb("e00000");

class OfferList : public Overlay {
    // A row is drawn when it first comes into view, so its texts are kept with what they show.
    struct Row {
        Value offer;
        Ref<Text> title, status;
    };
    std::vector<Row> rows_;
    Ref<ListView> list_;
    Ref<Object> closeButton_;

    void init(const Params&) override {
        auto& area = stage->area;
        auto ground = root()->add<Shape>(
            layoutManager->getCenter(), {.width = area.actualWidth(), .height = area.actualHeight(), .fill = white});
        stopPropagation(ground);
        closeButton_ = root()->add<TouchGroupButton>({.x = area.left() + area.actualWidth() - 30, .y = area.top() + 30},
            {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
        connectionManager->adminGetOffers(awaited([this](const Value& answer) {
            if (!answer) return uiManager->hideOverlay();
            list(answer["offers"]);
        }),
            owned([](const Value&) { uiManager->hideOverlay(); }));
    }

    void list(const Value& offers) {
        for (auto& offer : offers.items())
            if (offer["layerId"]) rows_.push_back({offer});
        auto& area = stage->area;
        list_ = root()->add<ListView>(layoutManager->getCenter(),
            {.width = area.actualWidth(),
                .height = area.actualHeight(),
                .rowHeight = 40,
                .drawRow = [this](auto& at, int i) { draw(at, i); },
                .onRowTap = [this](int i) { tapped(i); }});
        list_->setRows(int(rows_.size()));
        closeButton_->toFront();
    }

    void draw(const Ref<Group>& row, int index) {
        auto& [offer, title, status] = rows_[size_t(index)];
        std::string ids = "Offer Id: " + offer["id"].text() + "      Layer Id: " + offer["layerId"].text();
        title = row->add<Text>({.x = 10, .y = 13, .anchorX = 0},
            {.text = offer["name"].text(offer["slug"].text()), .font = boldFont, .size = 14, .fill = black});
        row->add<Text>({.x = 10, .y = 29, .anchorX = 0}, {.text = ids, .size = 10, .fill = hex2rgb("444444")});
        status = row->add<Text>({.x = list_->width() - 60, .y = 20, .anchorX = 1},
            {.text = "AKTIV", .font = boldFont, .size = 11, .fill = green});
    }

    void tapped(int index) {
        auto& row = rows_[size_t(index)];
        __d(row.offer);
        auto told = owned([row](const Value& answer) {
            Value page = answer["layer"];
            row.status->text = page ? "AKTIV" : "INAKTIV";
            row.status->fill = page ? green : red;
            if (!page) return;
            webLayer->open({.address = page["url"].text(), .waitBlocker = true});
            offerManager->offerShown();
            row.title->fill = green;
        });
        connectionManager->getOfferLayerURL(row.offer["slug"].text(), told, told, true);
    }
};
const ViewModule<OfferList> module{"src.view.debug.offers"};
}  // namespace
