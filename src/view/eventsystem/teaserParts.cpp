#include "src/view/eventsystem/teaserParts.h"

#include "src/manager/localizationManager.h"
#include "src/manager/teaserManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

RemoteSourceImage::Options teaserPicture(const Value& teaser, const std::string& name) {
    std::string locale = teaser["multilanguage"].isTrue() ? "_" + localizationManager->getLocaleShort() : "";
    return {.art = "events2/" + teaser["slug"].text() + "/" + name + locale};
}

Callback<> teaserAction(const Value& action) {
    return [action] { teaserManager->touchOnTeaserSimple(action["action"].text(), action["param"].text()); };
}

void addTeaserButton(const Ref<Group>& to, const Value& teaser, const std::string& picture,
    const Callback<const Ref<Group>&, const Image&>& onLoaded, const Callback<>& onTap) {
    Ref<Group> face = std::make_shared<Group>();
    to->add<TouchGroupButton>({}, {.display = face, .onTap = onTap ? onTap : teaserAction(teaser)});
    auto source = teaserPicture(teaser, picture);
    source.onLoaded = [=](RemoteSourceImage& loaded) { onLoaded(face, *loaded.getImage()); };
    face->add<Group>()->add<RemoteSourceImage>({}, source);
}

TeaserClock::TeaserClock(const Options& o) : onEnd_(o.onEnd) {
    if (!o.look) return;
    text_ = add<Text>({.x = o.look["x"].number(0), .y = o.look["y"].number(0)},
        {.font = boldFont,
            .size = o.size,
            .fit = o.fit,
            .fill = hex2rgb(o.look["color"].text("FFFFFF")),
            .shadow = 0.8});
    start(o.end);
}

void TeaserClock::start(const Value& end) {
    if (!text_ || !end.number()) return;
    countdown_.start(*end.number(), [this](double left) {
        text_->text = timeLeft(left);
        if (left <= 0) onEnd_();
    });
}
