#pragma once
#include <memory>

#include "platform/desktop/renderer.h"

struct SDL_Window;
union SDL_Event;

// The window that is the phone's screen. The mouse is the finger, Escape the back key; minimised means suspended.
class Window {
public:
    struct Options {
        int width = 1136, height = 640;  // pixels
        const char* title = "";
        bool hidden = false;  // draws without any display
    };
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    void run();  // until the app quits or the window is closed
    void quit() { isOpen_ = false; }
    void show();  // what has been drawn

private:
    struct Clock {  // goes on while the machine sleeps
        using duration = std::chrono::nanoseconds;
        using time_point = std::chrono::time_point<Clock, duration>;
        static time_point now();
    };
    void readEvents();
    void handle(const SDL_Event& event);
    void finger(Touch::Phase phase, int x, int y);
    void key(const SDL_Event& event);
    void suspend(bool suspended);
    void advance();
    void wait(Millis atMost);

    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool isHidden_, isOpen_ = true, isSuspended_ = false, isPinching_ = false, isStale_ = true, keepsPicture_;
    Clock::time_point stepped_;
};
