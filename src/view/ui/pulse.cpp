#include "src/view/ui/pulse.h"

#include "platform/display.h"

void pulse(const Ref<Object>& object, const Target& there, const Target& back, const Pulse& how) {
    auto down = [=] {
        motions->to(object, back,
            {.time = how.down, .easing = how.easing, .onComplete = [=] { pulse(object, there, back, how); }});
    };
    motions->to(object, there, {.time = how.up, .easing = how.easing, .onComplete = down});
}
