#include "src/view/ui/popup.h"

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/utils/format.h"
#include "src/view/ui/remoteSourceImage.h"

Ref<Group> mirroredBackground(const std::string& picture) {
    Ref<Group> wall = std::make_shared<Group>();
    wall->add<Shape>({}, {.width = 570, .height = 360, .fill = black});
    double left = -layoutManager->getWidth() / 2, top = -layoutManager->getActualSize().height / 2;
    for (int right : {0, 1})
        for (int below : {0, 1}) {
            auto part = assetManager->getImageRectAdd(wall, picture);
            part->x = left + (right + 0.5) * part->width();
            part->y = top + (below + 0.5) * part->height();
            part->xScale = right ? -1 : 1;
            part->yScale = below ? -1 : 1;
        }
    return wall;
}

Ref<Object> seasonBackground() {
    std::string address = seasonEventManager->getBackground();
    if (address.empty()) return {};
    RemoteSourceImage::Options picture{
        .url = address, .cdn = true, .onLoaded = [](auto& season) { layoutManager->fillScreen(*season.getImage()); }};
    return Ref<Object>(std::make_shared<RemoteSourceImage>(picture));
}

PopupFrame::PopupFrame(const Options& o) {
    auto wall = insert(o.background ? o.background : assetManager->getImageRect("splashscreen/background"));
    if (!o.background) wall->xScale = wall->yScale = 1.5;
    wall->swallowTouches();
    addition_ = add<Group>();
    buildWallet();

    auto close = [onClose = o.onClose] {
        uiManager->hideOverlay();
        onClose();
    };
    auto [width, height] = layoutManager->getContentSize();
    closeButton_ = add<TouchGroupButton>(
        {.x = width / 2 - 12.5, .y = -height / 2 + 17.5}, {.picture = "popup/btn_close", .onTap = close});
}

void PopupFrame::buildWallet() {
    auto [width, height] = layoutManager->getContentSize();
    walletBar_ = add<Group>({.x = -width / 2 + 60, .y = -height / 2 + 16});
    assetManager->getImageRectAdd(walletBar_, "popup/bar_under");
    assetManager->getImageRectAdd(walletBar_, "popup/bar_chip", {.x = -42});
    shownWallet_ = winManager->knownChips().value_or(0);
    wallet_ = walletBar_->add<Text>({.x = 8},
        {.text = formatNumber(shownWallet_),
            .font = boldFont,
            .size = 12,
            .fit = 66,
            .fill = {themeManager->getDesignById("popup_chips_text_gradien_color_top"),
                themeManager->getDesignById("popup_chips_text_gradien_color_bottom")}});
    listen(connectionManager->updates, "popupwallet", [this](const ChangeEventVO&) { updateWallet(); });
}

void PopupFrame::updateWallet() {
    auto chips = winManager->knownChips();
    if (!chips) return;
    showScore(wallet_, *chips - shownWallet_, 300ms, shownWallet_);
    shownWallet_ = *chips;
}

void PopupFrame::addMenu(const std::vector<PopupMenuEntryVO>& entries, const std::string& background) {
    constexpr double distance = 65;
    entries_ = entries;
    menu_ = add<Group>({.x = -layoutManager->getWidth() / 2});
    menuBackground_ = assetManager->getImageRectAdd(menu_, background, {.anchorX = 0});
    menuBackground_->resize(menuBackground_->width(), layoutManager->getActualSize().height);
    walletBar_->toFront();
    for (size_t i = 0; i < entries.size(); ++i) {
        auto& entry = entries[i];
        auto button =
            menu_->add<TouchToggleButton>({.x = 28, .y = 3 + distance * (double(i) - (double(entries.size()) - 1) / 2)},
                {.displayOn = face(entry, "_on"),
                    .displayOff = face(entry, "_off"),
                    .onChange = [this, i](bool) { select(int(i)); },
                    .autoToggleOff = true});
        buttons_.push_back(button);
        badges_.push_back({});
        setBadge(int(i), entry.badge);
        if (!entry.active) continue;
        button->on();
        active_ = int(i);
    }
}

Ref<Group> PopupFrame::face(const PopupMenuEntryVO& entry, const char* state) const {
    bool own = entry.icon.find('/') != std::string::npos;
    Ref<Group> face = std::make_shared<Group>();
    assetManager->getImageRectAdd(face, (own ? "" : "popup/btn_") + entry.icon + state);
    if (!entry.labelBackground.empty()) assetManager->getImageRectAdd(face, entry.labelBackground, {.y = 26.5});
    face->add<Text>({.y = 23, .anchorY = 0},
        {.text = entry.label,
            .font = boldFont,
            .size = 6,
            .fill = entry.labelColor,
            .width = entry.labelWidth,
            .align = Align::center,
            .shadow = 1});
    return face;
}

void PopupFrame::setBadge(int entry, int count) {
    auto& badge = badges_[size_t(entry)];
    badge->removeSelf();
    if (count <= 0) return;
    badge = buttons_[size_t(entry)]->add<Group>({.x = 15, .y = -15});
    assetManager->getImageRectAdd(badge, "topbar4/generic_notification");
    badge->add<Text>({}, {.text = std::to_string(count), .size = 10, .fit = 15});
}

void PopupFrame::light(int entry) {
    if (active_ >= 0) buttons_[size_t(active_)]->off();
    buttons_[size_t(entry)]->on();
    active_ = entry;
}

void PopupFrame::select(int entry) {
    auto& [icon, label, onSelect, active, count, onBadgeSeen, color, width, background] = entries_[size_t(entry)];
    light(entry);
    onSelect();
    if (!badges_[size_t(entry)] || !onBadgeSeen) return;
    badges_[size_t(entry)]->removeSelf();
    onBadgeSeen();
}

double PopupFrame::getMenuWidth() const {
    auto [width, height] = layoutManager->getActualSize();
    return menu_ && width > height ? menuBackground_->width() : 0;
}

double PopupFrame::getInnerWidth() const { return layoutManager->getWidth() - (menu_ ? menuBackground_->width() : 0); }

double PopupFrame::getInnerHeight() const {
    return layoutManager->getActualSize().height - assetManager->getImageRect("popup/bar_top")->height() + 15;
}
