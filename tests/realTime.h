#pragma once
#include <glib.h>

#include "platform/loop.h"

// Waits for what other programs and threads do in their own time, which is long on a busy machine. The app's clock
// never runs ahead of theirs, or the app would give up.
template <class F>
bool until(F done) {
    for (gint64 end = g_get_monotonic_time() + 90 * G_USEC_PER_SEC; g_get_monotonic_time() < end; g_usleep(1000)) {
        while (g_main_context_iteration(nullptr, false)) {}
        loop->step(1ms);
        if (done()) return true;
    }
    return false;
}
