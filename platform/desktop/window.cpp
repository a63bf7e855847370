#include "platform/desktop/window.h"

#include <EGL/egl.h>
#include <SDL2/SDL.h>
#include <glib.h>
#include <malloc.h>

#include <cstdlib>
#include <cstring>
#include <ctime>
#include <stdexcept>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/stage.h"
#include "platform/textField.h"
#include "platform/unicode.h"

int inputOf(SDL_Window* window);  // where the display server's messages come in; -1: nowhere

namespace {
constexpr Millis frameTime = 16ms, longestRest = 5s, shortestSleep = 10s;

// The last one that the library tries draws nowhere.
bool hasDisplay() {
    return std::getenv("SDL_VIDEODRIVER") || (std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") != 0 &&
                                                 std::strcmp(SDL_GetCurrentVideoDriver(), "dummy") != 0);
}

[[noreturn]] void fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }
}  // namespace

Window::Clock::time_point Window::Clock::now() {
    std::timespec time;
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time_point(std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
}

Window::Window(const Options& options) : isHidden_(options.hidden) {
    mallopt(M_MMAP_THRESHOLD, 4 << 20);  // a driver that draws by software needs the same memory for each frame again
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    mallopt(M_ARENA_MAX, 4);  // a new screen's pictures are read by dozens of threads, which would keep some MB each
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // a field gets Japanese words whole: the system shows them first
    if (options.hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) fail("There is no display");
    if (!options.hidden && !hasDisplay()) throw std::runtime_error("There is no display");
    if (options.hidden) SDL_GL_LoadLibrary(nullptr);  // tests open many windows: the driver stays for the next one
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    window_ = SDL_CreateWindow(options.title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
        options.height, SDL_WINDOW_OPENGL);
    if (!window_) fail("The window cannot be opened");
    context_ = SDL_GL_CreateContext(window_);
    if (!context_) fail("The graphics card cannot be used");
    SDL_GL_SetSwapInterval(options.hidden ? 0 : 1);
    keepsPicture_ = options.hidden || eglSurfaceAttrib(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW),
                                          EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED);
    screen.bind(std::make_unique<Renderer>(bindFonts()));
    loop->wake = [] { g_main_context_wakeup(nullptr); };  // for good: workers call it at any moment
}

Window::~Window() {
    screen.release();
    fonts.release();
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    if (!isHidden_) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Without a display the driver would never come back.
void Window::show() {
    GPollFD input{inputOf(window_), 0, 0};
    if (input.fd >= 0 && g_poll(&input, 1, 0) > 0) return quit();
    SDL_GL_SwapWindow(window_);
    if (!keepsPicture_) screen->drawAllNext();
}

void Window::run() {
    device->quit = [this] { quit(); };
    stepped_ = Clock::now();
    while (isOpen_) {
        readEvents();
        advance();
        auto begun = Clock::now();
        isStale_ |= loop->needsDrawing();
        bool draws = isStale_ && !isSuspended_ && screen->isDue();
        if (draws) {
            isStale_ = false;
            if (screen->draw()) show();
        }
        auto spent = std::chrono::duration_cast<Millis>(Clock::now() - begun);
        bool isMoving = draws || ((loop->hasFrames() || isStale_) && !isSuspended_);
        wait(isMoving ? std::max(0ms, frameTime - spent) : loop->untilNextTimer(longestRest));
    }
    loop->run([] { device->system(SystemEvent::exit); });
    device->quit = {};
}

// The machine may have slept, or this program alone: the app hears of it as on a phone.
void Window::advance() {
    auto passed = std::chrono::duration_cast<Millis>(Clock::now() - stepped_);
    stepped_ += passed;
    bool hasSlept = passed > shortestSleep && !isSuspended_;
    if (hasSlept) suspend(true);
    loop->step(passed);
    if (hasSlept) suspend(false);
}

// Rests until something comes in; network and pages of the web live on the same main context.
void Window::wait(Millis atMost) {
    auto* context = g_main_context_default();
    if (!g_main_context_acquire(context)) return;
    int priority, timeout;
    g_main_context_prepare(context, &priority);
    std::vector<GPollFD> sources(16);
    int count;
    while ((count = g_main_context_query(context, priority, &timeout, sources.data(), int(sources.size()))) >
           int(sources.size()))
        sources.resize(size_t(count));
    sources.resize(size_t(count));
    if (int input = inputOf(window_); input >= 0)
        sources.push_back({input, G_IO_IN, 0});
    else if (!isHidden_)
        atMost = std::min(atMost, frameTime);
    int rest = int(atMost.count());
    g_poll(sources.data(), guint(sources.size()), timeout < 0 ? rest : std::min(timeout, rest));
    if (loop->hasFrames()) readEvents();  // a finger is meant for what was to be seen, before that moves on
    advance();                            // whoever is called now must find the right time
    if (g_main_context_check(context, priority, sources.data(), count)) g_main_context_dispatch(context);
    // A page of the web takes many small steps to its next picture.
    for (auto end = Clock::now() + frameTime / 2; Clock::now() < end && g_main_context_iteration(context, false);) {}
    g_main_context_release(context);
}

void Window::readEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
}

void Window::handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return quit();
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) finger(Touch::began, event.button.x, event.button.y);
            return;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK) finger(Touch::moved, event.motion.x, event.motion.y);
            return;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) finger(Touch::ended, event.button.x, event.button.y);
            return;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return key(event);
        case SDL_TEXTINPUT:
            if (keyboard) loop->run([&] { keyboard->type(event.text.text); });
            return;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) suspend(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) suspend(false);
            if (event.window.event == SDL_WINDOWEVENT_EXPOSED) screen->drawAllNext(), loop->redraw();
    }
}

void Window::finger(Touch::Phase phase, int x, int y) {
    auto& area = stage->area;
    Point at{x / area.scale() + area.left(), y / area.scale() + area.top()};
    stage->touch(phase, at);
    // With Ctrl a second finger mirrors the first one: two of them zoom.
    if (phase == Touch::began) isPinching_ = SDL_GetModState() & KMOD_CTRL;
    if (isPinching_) stage->touch(phase, {area.contentWidth - at.x, area.contentHeight - at.y}, 1);
}

void Window::key(const SDL_Event& event) {
    if (alertIsOpen()) return;  // only its buttons leave it
    bool isUp = event.type == SDL_KEYUP;
    SDL_Keycode code = event.key.keysym.sym;
    std::string name = code == SDLK_ESCAPE     ? "back"
                       : code == SDLK_KP_ENTER ? "return"
                                               : utf8Lower(SDL_GetKeyName(code));
    if (keyboard && keyboard->focused() && name != "back") {
        if (code == SDLK_TAB && (event.key.keysym.mod & KMOD_SHIFT)) name = "shift tab";
        if (!isUp) loop->run([&] { keyboard->press(name); });
        return;
    }
    if (event.key.repeat) return;
    bool isHandled = false;
    loop->run([&] { isHandled = device->onKey && device->onKey({name, code, isUp}); });
    if (name == "back" && isUp && !isHandled) quit();
}

void Window::suspend(bool suspended) {
    if (std::exchange(isSuspended_, suspended) == suspended) return;
    if (!suspended) loop->unsuspend();
    loop->run([&] { device->system(suspended ? SystemEvent::suspend : SystemEvent::resume); });
    if (suspended) loop->suspend();
}
