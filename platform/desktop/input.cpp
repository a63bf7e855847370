// Apart from the window: the display server's header takes names such as Window and Screen for itself.
#include <SDL2/SDL_syswm.h>
#include <X11/Xlib.h>

int inputOf(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    bool isX = SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11;
    return isX ? ConnectionNumber(info.info.x11.display) : -1;
}
