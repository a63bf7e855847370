#include <EGL/egl.h>

#include "platform/alert.h"
#include "platform/desktop/window.h"
#include "platform/device.h"
#include "service/server.h"
#include "tests/realTime.h"
#include "tests/webFixture.h"

// The system's libraries leave a little behind.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:libdbus"; }

TEST_F(WebTest, APageIsDrawnFeltAndHeard) {
    const std::string page =
        "data:text/html,<body style='margin:0;background:rgb(0,128,255)' onclick='appMessage(`tapped`)'>"
        "<button style='width:100px;height:50px'>x</button>"
        "<div style='position:absolute;top:110px;width:300px;height:90px;overflow:auto' "
        "onscroll='appMessage(scrollTop)'>"
        "<p style='height:1000px'></div><script>function coins() { appMessage(`coins`) }</script>"
        "<iframe style='width:20px;height:20px' srcdoc='<script>try { webkit.messageHandlers.app.postMessage(`framed`) "
        "} catch (e) {}</script>'>";
    Window window({.hidden = true});
    EGLContext drawing = eglGetCurrentContext();
    stage->touch(Touch::began, {150, 150});  // the page comes under a finger
    auto view = stage->root()->add<WebView>({.anchorX = 0, .anchorY = 0},
        {.width = 300,
            .height = 200,
            .onLoaded = [&](const std::string& url,
                            int error) { heard += "loaded " + url.substr(0, 9) + std::to_string(error) + " "; },
            .onMessage =
                [&](const std::string& text, const std::string& from) {
                    scrolled = std::atof(text.c_str());
                    heard += text + " from " + from.substr(0, 5) + " ";
                }});
    view->load(page);
    EXPECT_EQ(eglGetCurrentContext(), drawing) << "the app cannot draw any more";
    for (bool shown : {false, true}) view->show(shown);  // a question has closed while it loads
    ASSERT_TRUE(until([&] { return !heard.empty(); }));
    Millis loaded = loop->sinceStart();
    EXPECT_EQ(std::exchange(heard, ""), "loaded data:text0 ");
    stage->touch(Touch::moved, {150, 140});
    stage->touch(Touch::ended, {150, 140});

    struct Eye : Painter {
        uint32_t pixel = 0;
        int columns = 0;
        void draw(const Group&) override {}
        void draw(const Clip&) override {}
        void draw(const Shape&) override {}
        void draw(const Text&) override {}
        void show(Object&) override {}
        void draw(const Image& image) override {
            auto& picture = static_cast<PixelPicture&>(*image.picture);
            columns = picture.columns;
            pixel = picture.pixels[size_t(picture.columns * 10 - 10)];
        }
    } eye;
    EXPECT_TRUE(until([&] {
        view->draw(eye);
        return eye.pixel == 0xffff8000;
    })) << std::hex
        << eye.pixel;
    EXPECT_LT(loop->sinceStart() - loaded, 3s) << "it stays blank";
    EXPECT_EQ(eye.columns, 600);

    view->show(false);
    until([ticks = 0]() mutable { return ++ticks > 300; });
    view->show(true);
    bool isSteady = true;
    until([&, ticks = 0]() mutable {
        view->draw(eye);
        isSteady &= eye.pixel == 0xffff8000;
        return ++ticks > 300;
    });
    EXPECT_TRUE(isSteady) << "it flickers when it is shown again";

    auto next = stage->root()->add<WebView>({}, {.width = 300, .height = 200});
    next->load(page);
    eye.pixel = 0;
    EXPECT_TRUE(until([&] {
        next->draw(eye);
        return eye.pixel != 0;
    }));
    EXPECT_EQ(eye.pixel, 0xffff8000) << "a new page begins with a flash";
    next->removeSelf();

    stage->touch(Touch::began, {30, 25});  // a hasty finger slides, and taps all the same
    stage->touch(Touch::moved, {50, 25});
    stage->touch(Touch::ended, {50, 25});
    EXPECT_TRUE(until([&] { return heard == "tapped from data: "; })) << heard;
    heard.clear();
    view->call("coins");
    view->call("alert(1);coins");
    EXPECT_TRUE(until([&] { return heard == "coins from data: "; })) << heard;
    heard.clear();

    stage->touch(Touch::began, {150, 150});  // on a list, and beyond its upper edge
    for (int y = 150; y >= 50; y -= 10) {
        stage->touch(Touch::moved, {150, double(y)});
        until([ticks = 0]() mutable { return ++ticks > 20; });
    }
    stage->touch(Touch::ended, {150, 50});
    EXPECT_TRUE(until([&] { return scrolled > 70; })) << scrolled;
    until([ticks = 0]() mutable { return ++ticks > 100; });
    EXPECT_LT(scrolled, 105) << "it runs away from the finger";
    EXPECT_EQ(heard.find("tapped"), heard.npos) << "a finger that scrolls taps nothing";
    heard.clear();

    view->load("http://127.0.0.1:59999/");
    EXPECT_TRUE(until([&] { return heard.find("loaded http://12-1004 ") != heard.npos; })) << heard;
}

TEST_F(WebTest, AHiddenPageIsToldSoAndRests) {
    const std::string page =
        "data:text/html,<script>let frames = 0; const draw = () => { frames++; requestAnimationFrame(draw) }; draw();"
        "function tell() { appMessage(frames) }"
        "document.onvisibilitychange = () => appMessage(document.visibilityState)</script>";
    Window window({.hidden = true});
    auto view = stage->root()->add<WebView>({},
        {.width = 300,
            .height = 200,
            .onLoaded = [&](auto&, int) { heard = "loaded"; },
            .onMessage = [&](auto& text, auto&) { heard = text; }});
    view->load(page);
    ASSERT_TRUE(until([&] { return heard == "loaded"; }));
    auto frames = [&] {
        heard.clear();
        view->call("tell");
        EXPECT_TRUE(until([&] { return !heard.empty(); }));
        return std::atoi(heard.c_str());
    };
    EXPECT_TRUE(until([&] { return frames() > 3; }));

    view->show(false);
    EXPECT_TRUE(until([&] { return heard == "hidden"; })) << heard;
    int before = frames();
    until([ticks = 0]() mutable { return ++ticks > 300; });
    EXPECT_EQ(frames(), before);
    device->system(SystemEvent::suspend);
    device->system(SystemEvent::resume);
    EXPECT_EQ(frames(), before) << "what was hidden before the app went away stays so";

    view->show(true);
    EXPECT_TRUE(until([&] { return heard == "visible"; })) << heard;
    EXPECT_TRUE(until([&] { return frames() > before + 3; }));
    view->removeSelf();
}

TEST_F(WebTest, TellsHowAPageFails) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    Window window({.hidden = true});
    auto view = stage->root()->add<WebView>({},
        {.width = 300,
            .height = 200,
            .onLoaded = [&](const std::string&, int error) { heard += std::to_string(error) + " "; },
            .onArrived = [&] { heard += "arrived "; }});
    using Fault = GameService::Fault;
    struct {
        Fault fault;
        const char* told;
    } cases[] = {{{Fault::http, 502}, "502 "}, {{Fault::noConnection}, "-1004 "}, {{Fault::late, 3600}, "-1001 "},
        {{}, "arrived 0 "}};
    for (auto& [fault, told] : cases) {
        service.fail("/pages/page.js", fault);
        size_t before = service.received("/pages/page.js").size();
        view->load("http://127.0.0.1:" + std::to_string(server.port()) + "/pages/page.js");
        if (fault.kind == Fault::late) {
            ASSERT_TRUE(until([&] { return service.received("/pages/page.js").size() > before; }));
            loop->step(20s);
        }
        ASSERT_TRUE(until([&] { return !heard.empty() && heard != "arrived "; })) << told;
        until([ticks = 0]() mutable { return ++ticks > 100; });  // a stop could be told as well
        EXPECT_EQ(std::exchange(heard, ""), told);
    }
}

TEST_F(WebTest, APageOfTheServiceCanBeLeftAlsoWhenItsScriptWasLostOnItsWay) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    Window window({.hidden = true});
    service.fail("/pages/page.js", {GameService::Fault::noConnection});
    auto view = stage->root()->add<WebView>({.anchorX = 0, .anchorY = 0},
        {.width = 568, .height = 320, .onMessage = [&](auto& text, auto&) { heard = text; }});
    view->load("http://127.0.0.1:" + std::to_string(server.port()) + "/pages/help?locale=en");
    EXPECT_TRUE(until([&, ticks = 0]() mutable {
        if (++ticks % 500 == 0) tap(518, 42);  // its X
        return heard == "close";
    }));
}

TEST_F(WebTest, APageOfTheServiceAsksAgainWhenAnAnswerNeverComes) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    Window window({.hidden = true});
    for (auto* asked : {"news", "/pages/texts.tsv"}) service.fail(asked, {GameService::Fault::silent});
    auto view = stage->root()->add<WebView>(
        {}, {.width = 568, .height = 320, .onMessage = [&](auto& text, auto&) { heard = text; }});
    view->load("http://127.0.0.1:" + std::to_string(server.port()) + "/pages/news?locale=en");
    EXPECT_TRUE(until([&] { return heard == "close"; })) << "there are none";
}

TEST_F(WebTest, APageOfTheServiceThatAsksForSomethingTakesItAtOnce) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    Window window({.hidden = true});
    service.fail("/pages/texts.tsv", {GameService::Fault::late, 1});
    auto view = stage->root()->add<WebView>(
        {}, {.width = 568, .height = 320, .onLoaded = [&](auto& url, int) { heard = url; }});
    view->load("http://127.0.0.1:" + std::to_string(server.port()) + "/pages/code?locale=en");
    EXPECT_TRUE(until([&] {
        view->call("document.activeElement.form.submit");  // only a field has a form, which then loads the page anew
        return heard.ends_with("code?");
    })) << "what is typed goes nowhere";
}

TEST_F(WebTest, TheButtonsOfAPageOfTheServiceSayWhatTheyPromise) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    Window window({.hidden = true});
    auto view = stage->root()->add<WebView>(
        {}, {.width = 568, .height = 320, .onMessage = [&](auto& text, auto&) { heard = text; }});
    const std::string offer = "offer?slug=welcome-offer", help = "bailout?chips=20000",
                      last = "document.body.firstElementChild.lastElementChild.lastElementChild.lastElementChild.";
    for (auto& [page, button, says] : {std::array<std::string, 3>{offer, "buy.", "purchase::welcome-offer::499_2"},
             {offer, "later.", "close-timed::501::86400"}, {help, last, "shop"},
             {help, last + "previousElementSibling.firstElementChild.", "bailout::f"}}) {
        view->load("http://127.0.0.1:" + std::to_string(server.port()) + "/pages/" + page + "&locale=en");
        EXPECT_TRUE(until([&, ticks = 0]() mutable {
            if (++ticks % 100 == 0) view->call(button + "click");
            return heard == says;
        })) << heard;
    }
}

TEST_F(WebTest, TellsWhenTheSystemEndsThePagesProgramAndCanLoadItAgain) {
    Window window({.hidden = true});
    auto view = stage->root()->add<WebView>(
        {}, {.width = 300, .height = 200, .onLoaded = [&](auto&, int error) { heard += std::to_string(error) + " "; }});
    for (int times = 1; times <= 2; ++times) {
        view->load("data:text/html,x");
        EXPECT_TRUE(until([&] { return heard == "0 "; })) << heard;
        ASSERT_EQ(std::system(("pkill -KILL -P " + std::to_string(::getpid()) + " WebKitWebProces").c_str()), 0);
        EXPECT_TRUE(until([&] { return heard == "0 -1000 "; })) << heard;
        heard.clear();
    }
}

TEST_F(WebTest, WhatAPageSaysInABoxHoldsNobodyUp) {
    Window window({.hidden = true});
    auto view = stage->root()->add<WebView>(
        {}, {.width = 300, .height = 200, .onMessage = [&](auto& text, auto&) { heard = text; }});
    view->load("data:text/html,<script>alert('Hello'); appMessage(confirm('Sure?') + ' ' + prompt('Who?'))</script>");
    EXPECT_TRUE(until([&] { return !heard.empty() && alertIsOpen(); }));
    EXPECT_EQ(heard, "false null");
    closeAlerts();
}

TEST_F(WebTest, APageFindsAgainWhatItKeptBeforeTheAppWasClosed) {
    writeFile(folder + "/page.html",
        "<script>localStorage.opened = Number(localStorage.opened || 0) + 1; appMessage(localStorage.opened)</script>");
    Window window({.hidden = true});
    for (std::string opened : {"1", "2"}) {
        auto view = stage->root()->add<WebView>(
            {}, {.width = 300, .height = 200, .onMessage = [&](auto& text, auto&) { heard = text; }});
        view->load("file://" + folder + "/page.html");
        EXPECT_TRUE(until([&] { return heard == opened; })) << heard;
        until([ticks = 0]() mutable { return ++ticks > 1000; });  // it is written a moment later
        view->removeSelf();
        webEngine.release();
        webEngine.bind(openWebEngine(folder + "/web"));
    }
}
