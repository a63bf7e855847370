// Draws the same small pictures by our own renderer and by SDL's, both through the same driver, and prints how they
// compare. A ratio below 1 means that ours is faster.
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

#include <cstdio>
#include <ctime>
#include <functional>

#include "benchmark/lobby.h"
#include "platform/desktop/window.h"
#include "platform/motion.h"
#include "platform/screen.h"
#include "tests/phone.h"

namespace {
constexpr int width = 960, height = 640, frames = 30;

// One picture in motion: where it is, how it turns and fades.
struct Flight {
    double x, y, xSpeed, ySpeed, turn, angle = 0, time = 0;
    void step() {
        x += xSpeed, y += ySpeed, angle += turn, time += 0.05;
        if (x < 0 || x > width) xSpeed = -xSpeed;
        if (y < 0 || y > height) ySpeed = -ySpeed;
    }
    double alpha() const { return 0.6 + 0.4 * std::sin(time); }
};

std::vector<Flight> flights(int count) {
    srand(7);
    auto some = [](double from, double to) { return from + (to - from) * rand() / RAND_MAX; };
    std::vector<Flight> result;
    for (int i = 0; i < count; ++i)
        result.push_back({some(0, width), some(0, height), some(-3, 3), some(-3, 3), some(-5, 5)});
    return result;
}

// Eight round pictures of 24 pixels.
std::string pictureFile(int index) {
    std::string path = "/tmp/benchmark-" + std::to_string(index) + ".png";
    auto* surface = SDL_CreateRGBSurfaceWithFormat(0, 24, 24, 32, SDL_PIXELFORMAT_RGBA32);
    for (int y = 0; y < 24; ++y)
        for (int x = 0; x < 24; ++x) {
            bool inside = std::hypot(x - 11.5, y - 11.5) < 11;
            static_cast<uint32_t*>(surface->pixels)[y * surface->pitch / 4 + x] =
                inside ? 0xff000000u | uint32_t(index * 30 + 40) * 0x10203u : 0;
        }
    IMG_SavePNG(surface, path.c_str());
    SDL_FreeSurface(surface);
    return path;
}

// The processor time of a frame in milliseconds, which other programs disturb little; the best of several runs counts.
double measure(const std::function<void()>& frame) {
    double best = 1e9;
    for (int run = 0; run < 7; ++run) {
        auto start = std::clock();
        for (int i = 0; i < frames; ++i) {
            frame();
            glFinish();
        }
        best = std::min(best, double(std::clock() - start) * 1000 / CLOCKS_PER_SEC / frames);
    }
    return best;
}

double bySdl(int count) {
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    auto* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
    auto* renderer = SDL_CreateRenderer(window, -1, 0);
    // All in one texture, which is the best that can be done for it.
    auto* sheet = SDL_CreateRGBSurfaceWithFormat(0, 24 * 8, 24, 32, SDL_PIXELFORMAT_RGBA32);
    for (int i = 0; i < 8; ++i) {
        auto* picture = IMG_Load(pictureFile(i).c_str());
        SDL_SetSurfaceBlendMode(picture, SDL_BLENDMODE_NONE);
        SDL_Rect place{24 * i, 0, 24, 24};
        SDL_BlitSurface(picture, nullptr, sheet, &place);
        SDL_FreeSurface(picture);
    }
    auto* texture = SDL_CreateTextureFromSurface(renderer, sheet);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    auto all = flights(count);
    double time = measure([&] {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        int index = 0;
        for (auto& flight : all) {
            flight.step();
            SDL_Rect part{24 * (index++ % 8), 0, 24, 24};
            SDL_FRect place{float(flight.x - 12), float(flight.y - 12), 24, 24};
            SDL_SetTextureAlphaMod(texture, uint8_t(flight.alpha() * 255));
            SDL_RenderCopyExF(renderer, texture, &part, &place, flight.angle, nullptr, SDL_FLIP_NONE);
        }
        SDL_RenderPresent(renderer);
    });
    SDL_FreeSurface(sheet);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    return time;
}

struct DrawingPhone : TemporaryFolder, TestPhone {
    DrawingPhone() : TestPhone(path, {.area = {width, height, width, height}, .drawn = true}) {}
};

std::vector<Ref<Image>> pictures(int count) {
    std::vector<Ref<Image>> result;
    std::vector<std::string> files;
    for (int i = 0; i < 8; ++i) files.push_back(pictureFile(i));
    for (auto& flight : flights(count))
        result.push_back(stage->root()->add<Image>({.x = flight.x, .y = flight.y}, {.file = files[result.size() % 8]}));
    return result;
}

double byHand(int count) {
    DrawingPhone phone;
    auto all = flights(count);
    auto images = pictures(count);
    double time = measure([&] {
        for (size_t i = 0; i < all.size(); ++i) {
            Flight& flight = all[i];
            flight.step();
            Image& image = *images[i];
            image.x = flight.x, image.y = flight.y, image.rotation = flight.angle, image.alpha = flight.alpha();
        }
        screen->draw();
        phone.window->show();
    });
    return time;
}

double byMotions(int count) {
    DrawingPhone phone;
    auto images = pictures(count);
    auto all = flights(count);
    Scope scope;
    for (size_t i = 0; i < all.size(); ++i)
        scope.to(images[i], {.x = width - all[i].x, .y = height - all[i].y, .rotation = 360, .alpha = 0.2},
            {.time = 10s, .easing = outQuad});
    double time = measure([&] {
        loop->step(16ms);
        screen->draw();
        phone.window->show();
    });
    return time;
}

int framesAtRest() {
    DrawingPhone phone;
    pictures(100);
    int drawn = 0;
    loop->step(16ms);
    for (int i = 0; i < 600; ++i) {
        loop->step(16ms);
        if (!loop->needsDrawing()) continue;
        screen->draw();
        phone.window->show();
        ++drawn;
    }
    return drawn;
}
}  // namespace

int main() {
    double hand = 0;
    std::printf("pictures   ours      SDL       ours / SDL\n");
    for (int count : {500, 2000, 10000}) {
        hand = byHand(count);
        double sdl = bySdl(count);
        std::printf("%8d   %5.2f ms  %5.2f ms  %.2f\n", count, hand, sdl, hand / sdl);
    }
    std::printf("10000 moved by transitions / by hand: %.2f\n", byMotions(10000) / hand);
    std::printf("frames drawn in 10 s at rest: %d\n", framesAtRest());
    measureLobby();
}
