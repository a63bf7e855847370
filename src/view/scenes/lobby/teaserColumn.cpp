#include "src/view/scenes/lobby/teaserColumn.h"

#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/teaserManager.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/eventsystem/teaserView.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double width = 130, height = 141;

Ref<Object> button(const Ref<Object>& face, Callback<> onTap) {
    return Ref<TouchGroupButton>(
        std::make_shared<TouchGroupButton>(TouchGroupButton::Options{.display = face, .onTap = std::move(onTap)}));
}

// One picture for one action, or for two: then each half has its own.
Ref<Object> buildPage(const Value& teaser) {
    Value actions = teaser["actions"];
    auto picture = teaserPicture({{"slug", teaser["slug"]}, {"multilanguage", actions[0]["multilanguage"]}}, "big");
    picture.width = width, picture.height = height;
    Ref<Group> page = std::make_shared<Group>();
    page->add<RemoteSourceImage>({}, picture);
    auto addArea = [](const Ref<Group>& to, double areaHeight) {  // felt before there is a picture
        to->add<Shape>({.alpha = 0}, {.width = width, .height = areaHeight})->hitTestable = true;
    };
    Callback<> first = [teaser] { teaserManager->touchOnTeaser(teaser); };
    if (actions.size() == 1) {
        addArea(page, height);
        return button(page, first);
    }
    for (int half : {0, 1}) {
        Ref<Group> area = std::make_shared<Group>();
        area->y = (half - 0.5) * height / 2;
        addArea(area, height / 2);
        page->insert(button(area, half ? teaserAction(actions[half]) : first));
    }
    return page;
}
}  // namespace

TeaserColumn::TeaserColumn(const Options&) {
    onEnd([this] {
        for (auto& teaser : small_) teaser->close(teaser);
    });
    eventManager->resetRotation();
    listen(eventManager->updates, "mainlobby", [this] { stage->whenReleased(owned([this] { drawTeasers(); })); });
    drawTeasers();
}

void TeaserColumn::slideIn() { from(self(), {.x = x - 1200}, {.time = 500ms}); }
void TeaserColumn::slideOut() {
    cancel(turning_);
    to(self(), {.x = x - 200}, {.time = 800ms});
}

void TeaserColumn::drawTeasers() {
    drawBigTeaser();
    drawSmallTeaser();
}

void TeaserColumn::drawBigTeaser() {
    std::vector<Ref<Object>> pages;
    for (auto& teaser : eventManager->getBigTeasers()) pages.push_back(buildPage(teaser));
    big_->removeSelf();
    big_ = add<BigTeaserDisplay>({.x = 73, .y = 0.65 * layoutManager->getHeight()},
        {.boxHeight = 145,
            .position = eventManager->getCurrentBigTeaserRotation(),
            .items = pages,
            .onRotation = [this](int page) {
                eventManager->setBigRotation(page);
                turnLater();
            }});
    turnLater();
}

void TeaserColumn::turnLater(Millis time) {
    cancel(turning_);
    turning_ = after(time, [this] { stage->isTouched() ? turnLater(200ms) : big_->next(); });
}

void TeaserColumn::drawSmallTeaser() {
    for (auto& teaser : std::exchange(small_, {})) teaser->close(teaser);
    auto teasers = eventManager->getSmallTeaser();
    double height = layoutManager->getHeight();
    if (teasers.size() == 1) addSmallTeaser(teasers[0], "singlesmallteaser", 0.3 * height - 5);
    for (size_t i = 0; i < 2 && teasers.size() > 1; ++i)
        addSmallTeaser(teasers[i], "dualsmallteaser", 0.2 * height + 48 * double(i));
}

void TeaserColumn::addSmallTeaser(const Value& entry, const std::string& kind, double y) {
    auto view = makeTeaserView(entry["teaser"], kind);
    if (!view) return;
    insert(view->root())->y = y;
    view->init(entry);
    small_.push_back(view);
}
