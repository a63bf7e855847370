#pragma once
#include "src/view/eventsystem/topTeaser.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/mainbar/barComponent.h"

// The buy button in the middle of the bar. While events have something to say there, they take turns beside it.
class ShopComponent : public BarComponent {
public:
    ShopComponent() = default;
    explicit ShopComponent(const Options&);
    void update();
    void replaceButton(const Ref<Object>& other);  // none: the buy button comes back
    bool isDual() const { return isDual_; }        // with a teaser, and so wider

private:
    void buildButton();
    void layOut();
    static std::string termsOf(const Value& entry);
    void load(const Value& entry);
    void showTeaser(const std::shared_ptr<TopTeaser>& teaser, const std::string& end);
    void removeTeaser();
    void countDown();
    void turnLater(Millis time = 5s);
    void showBadge();
    void start() override;
    void stop() override;

    Ref<Image> narrow_, wide_;
    Ref<Group> button_, badge_;
    Ref<Object> otherButton_;
    std::string event_, terms_;                 // whose teaser was asked for last, and what it said
    std::shared_ptr<TopTeaser> next_, teaser_;  // on its way, and shown
    std::optional<double> end_;                 // of what the teaser offers
    Ref<Text> timeLeft_;
    Countdown countdown_;
    long turning_ = 0;
    double multiplier_ = 1;  // of the next purchase
    bool isDual_ = false;
};
