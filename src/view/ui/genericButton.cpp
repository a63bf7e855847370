#include "src/view/ui/genericButton.h"

#include "src/manager/assetManager.h"
#include "src/manager/themeManager.h"

namespace {
constexpr double overlap = 3;  // of the caps and the piece between them

Ref<Group> plate(const GenericButton::Options& o, const ButtonTheme& theme) {
    auto plate = std::make_shared<Group>();
    Color color = o.color.value_or(themeManager->getDefaultButtonColor());
    Point size;  // as high as its pieces are drawn
    auto lay = [&](const std::string& art, Color tint) {
        auto piece = [&](const char* name) {
            auto image = plate->insert(assetManager->getImageRect(art + name));
            image->anchorX = 0;
            image->tint = tint;
            return image;
        };
        auto middle = piece("_mid"), right = piece("_r"), left = piece("_l");
        double cap = left->width(), length = o.width * left->height() / o.height + 2 + theme.sizeCorrection;
        middle->resize(length, middle->height());
        left->x = -length / 2 - cap / 2 + theme.leftCorrection - theme.middleCorrection;
        middle->x = -length / 2 + cap / 2 - overlap + theme.leftCorrection;
        right->x = middle->x + length - overlap + theme.middleCorrection;
        size = {length + cap + right->width(), left->height()};
    };
    lay("common/button", {(1 + 2 * color.r) / 3, (1 + 2 * color.g) / 3, (1 + 2 * color.b) / 3});  // else all look grey
    plate->add<Shape>({.x = theme.recX, .y = theme.recY},
        {.width = size.x + theme.width,
            .height = size.y + theme.height,
            .radius = theme.recRounded,
            .fill = color.withAlpha(theme.recAlpha),
            .stroke = theme.strokeColor,
            .strokeWidth = theme.strokeSize});
    if (!theme.strokeSize) lay("common/button_rim", white);
    plate->xScale = plate->yScale = o.height / size.y;
    return plate;
}

// As large as fits; beside the icon, if there is one.
void addLabel(const Ref<Group>& button, const GenericButton::Options& o, double iconWidth, double y) {
    double room = o.width - 10 - iconWidth;
    auto label = button->add<Text>({.x = 2 + iconWidth / 2, .y = y},
        {.text = o.label,
            .font = boldFont,
            .size = o.fontSize   ? o.fontSize
                    : o.twoLines ? 11
                                 : 20,
            .fit = o.twoLines ? 0 : room / 1.1,  // which lets a tenth more pass
            .width = o.twoLines ? room : 0,
            .align = Align::center,
            .shadow = 0.6});
    if (o.twoLines) label->xScale = label->yScale = std::min(1.0, 0.68 * o.height / label->height());
}
}  // namespace

GenericButton::GenericButton(const Options& o) : TouchGroupButton({.display = build(o), .onTap = o.onTap}) {}

Ref<Group> GenericButton::build(const Options& o) {
    Ref<Group> button = std::make_shared<Group>();
    auto& theme = themeManager->getButtonTheme();
    button->insert(plate(o, theme));
    if (o.content) {
        button->insert(o.content);
        return button;
    }
    double iconWidth = 0;
    if (!o.icon.empty()) {
        auto icon = assetManager->getImageRectAdd(button, o.icon);
        iconWidth = icon->width();
        icon->x = -o.width / 2 + iconWidth / 2 + 5;
    }
    addLabel(button, o, iconWidth, theme.recTextY);
    return button;
}
