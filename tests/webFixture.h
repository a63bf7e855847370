#pragma once
#include <gio/gio.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

#include "platform/desktop/webEngine.h"
#include "tests/platformFixture.h"

// Without the sanitizer there is nobody to tell.
extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

// Pages need a display: a virtual one, gone with this program.
struct WebTest : Platform {
    std::string heard;
    double scrolled = 0;

    static std::string startDisplay() {
        int ends[2];
        if (::pipe(ends)) return "";
        auto flags = GSubprocessFlags(G_SUBPROCESS_FLAGS_STDOUT_SILENCE | G_SUBPROCESS_FLAGS_STDERR_SILENCE);
        auto* launcher = g_subprocess_launcher_new(flags);
        g_subprocess_launcher_take_fd(launcher, ends[1], 3);
        g_subprocess_launcher_set_child_setup(
            launcher, [](gpointer) { ::prctl(PR_SET_PDEATHSIG, SIGTERM); }, nullptr, nullptr);
        auto* display = g_subprocess_launcher_spawn(launcher, nullptr, "Xvfb", "-displayfd", "3", nullptr);
        g_object_unref(launcher);
        std::string number;
        for (char c; display && ::read(ends[0], &c, 1) == 1 && c != '\n';) number += c;
        ::close(ends[0]);
        if (display) g_object_unref(display);
        return number;
    }
    void SetUp() override {
        if (__lsan_disable) __lsan_disable();
        std::string number = startDisplay();
        if (number.empty()) GTEST_SKIP() << "no virtual display here";
        setenv("DISPLAY", (":" + number).c_str(), 1);
        webEngine.bind(openWebEngine(folder + "/web"));
    }
    void TearDown() override {
        stage->root()->clear();
        webEngine.release();
        unsetenv("DISPLAY");
        if (__lsan_enable) __lsan_enable();
    }
};
