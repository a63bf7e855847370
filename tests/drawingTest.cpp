#include <SDL2/SDL_image.h>
#include <gtest/gtest.h>

#include <ctime>
#include <thread>

#include "platform/alert.h"
#include "platform/desktop/window.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/imageSize.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "platform/scroll.h"
#include "platform/textField.h"
#include "tests/build.h"
#include "tests/platformFixture.h"

namespace {
struct FontsTest : testing::Test {
    FontBook& book = bindFonts();
    ~FontsTest() override { fonts.release(); }

    static Text text(const std::string& words, double size = 20, double wrap = 0, double height = 0) {
        return Text({.text = words, .size = size, .width = wrap, .height = height});
    }
    size_t letters(const std::string& words) { return book.lines(text(words)).letters.size(); }
};
}  // namespace

TEST_F(FontsTest, SizesAreExactAndGrowWithTheLetters) {
    EXPECT_EQ(text("").width(), 0);
    EXPECT_NEAR(text("Hello ").width(), text("Hello").width() + text(" ").width(), 0.01);
    EXPECT_NEAR(text("Hello", 13.5).width(), text("Hello", 27).width() / 2, 0.01);
    EXPECT_LT(text("AVAV").width(), 2 * (text("A").width() + text("V").width()) - 1) << "kerning";
    EXPECT_EQ(text("one line").height(), 24);
    EXPECT_EQ(text("two\nlines").height(), 48);
}

TEST_F(FontsTest, LinesAreWrappedAtBlanksAlignedAndCutAtTheHeight) {
    double word = text("word").width(), two = text("word word").width();
    Text wrapped = text("word word word", 20, two + 1);
    EXPECT_EQ(wrapped.height(), 48);
    EXPECT_EQ(wrapped.width(), two + 1);
    wrapped.align = Align::right;
    EXPECT_NEAR(book.lines(wrapped).letters.back().x + text("d").width(), two + 1, 0.01);
    EXPECT_NEAR(book.lines(wrapped).letters[10].x, two + 1 - word, 0.01)
        << "a blank at the end of a line counts nothing";
    EXPECT_GT(text("Donaudampfschifffahrt", 20, 60).height(), 60) << "a word that is too long is broken";
    auto& number = book.lines(text("below 500 000", 20, text("below 500").width() + 1)).letters;
    EXPECT_EQ(number[6].y, number.back().y) << "a number is not";

    Text cut = text("word word word", 20, word + 1, 50);
    EXPECT_EQ(cut.height(), 50);
    EXPECT_EQ(book.lines(cut).letters.back().y, book.lines(cut).letters[5].y) << "two lines of three";
}

TEST_F(FontsTest, AnyTextCanBeShown) {
    struct {
        const char *text, *why;
        size_t letters;
    } cases[] = {{"Jos\xc3", "a character cut in two", 3}, {"\xf0\x9f\x98", "nothing but half an emoji", 0},
        {"👍🏽👨‍👩‍👧🇩🇪", "emoji of several characters", 3}, {"Привет Ωß", "other alphabets", 9},
        {"\U000fffff", "a letter that no font has", 1}, {"a\u200d\u200bb", "signs that nobody sees", 2}};
    for (auto& c : cases) {
        EXPECT_EQ(letters(c.text), c.letters) << c.why;
        EXPECT_EQ(text(c.text).width() > 0, c.letters > 0) << c.why;
        for (auto& letter : book.lines(text(c.text)).letters)
            EXPECT_GT(book.draw(*letter.glyph, 20, 1).width, 0) << c.why;
    }
}

TEST_F(FontsTest, WhatAPhoneWritesInColoursKeepsThem) {
    for (auto* picture : {"👍", "✌🏽", "❤️", "☕"}) {
        auto written = book.lines(Text({.text = picture})).letters;
        ASSERT_EQ(written.size(), 1u);
        EXPECT_TRUE(book.draw(*written[0].glyph, 20, 0).coloured) << picture;
    }
}

TEST_F(FontsTest, NamesKeepTheirLetters) {
    for (auto name : {"Żółć", "Ελένη", "Привет", "李雷", "さくら", "김민지", "𝕷𝖚𝖈𝖐𝖞"})
        for (auto& letter : book.lines(text(name)).letters) EXPECT_NE(letter.glyph->letter, "\ufffd") << name;
}

TEST_F(FontsTest, HebrewAndArabicRunToTheLeftAndAreJoined) {
    // The letters as they are seen, from the left.
    auto seen = [&](const std::string& words, double wrap = 0) {
        auto letters = book.lines(text(words, 20, wrap)).letters;
        std::ranges::stable_sort(letters, {}, [](auto& letter) { return std::pair(letter.y, letter.x); });
        std::string all;
        for (auto& letter : letters) all += letter.glyph->letter;
        return all;
    };
    EXPECT_EQ(seen("דוד writes to you"), "דוד writes to you");
    EXPECT_EQ(seen("שלום חברה, Anna 12!"), "!Anna 12 ,הרבח םולש");
    EXPECT_EQ(seen("Hi שלום"), "Hi םולש");
    EXPECT_EQ(seen("\u200eשלום דוד likes!"), "\u200eדוד םולש likes!") << "told to begin at the left";
    EXPECT_EQ(seen("שלום דוד", text("שלום ").width()), "םולש דוד");
    EXPECT_EQ(seen("محمد"), "ﺪﻤﺤﻣ");
}

TEST_F(FontsTest, CountersShowWordsToo) {
    auto font = [&](const char* words) {
        std::string faces;
        for (auto& letter : book.lines(Text({.text = words, .font = ledFont})).letters)
            faces += char('0' + letter.glyph->face);
        return faces;
    };
    EXPECT_EQ(font("100 Chips"), "222022222");
    EXPECT_EQ(font("5 Drehung für"), "2000000000000") << "letters of one text look alike";
}

namespace {
// A phone of 200 x 100 units, two pixels each, whose pixels can be looked at.
struct DrawingTest : Platform {
    Renderer* renderer = static_cast<Renderer*>(&*screen);

    explicit DrawingTest(const ScreenArea& area = {200, 100, 400, 200}) : Platform({.area = area, .drawn = true}) {}

    const Ref<Group>& root() { return stage->root(); }
    // The colour in the middle of a unit, as six hex digits.
    std::string at(double x, double y) {
        uint32_t pixel = renderer->pixels({x - 0.5, y - 0.5, 1, 1}, 1, 1)[0];
        char text[8];
        snprintf(text, sizeof text, "%02x%02x%02x", pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255);
        return text;
    }
    // A picture file of that size; the colour of each pixel is asked for.
    std::string file(const std::string& name, int width, int height, std::function<Color(int, int)> color) {
        auto* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                Color c = color(x, y);
                auto* pixel = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch + x * 4;
                int i = 0;
                for (double part : {c.r, c.g, c.b, c.a}) pixel[i++] = uint8_t(std::lround(part * 255));
            }
        std::string path = folder + "/" + name + ".png";
        IMG_SavePNG(surface, path.c_str());
        SDL_FreeSurface(surface);
        return path;
    }
};
constexpr Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};
}  // namespace

TEST_F(DrawingTest, ObjectsStandWhereTheirPlaceSays) {
    auto group = root()->add<Group>({.x = 100, .y = 50, .rotation = 90, .xScale = 2});
    group->add<Shape>({.x = 10, .anchorX = 0}, {.width = 10, .height = 10, .fill = red});
    // Turned by 90 degrees, 20 to 40 units along the group's way right are below its origin.
    EXPECT_EQ(at(100, 69), "000000");
    EXPECT_EQ(at(100, 71), "ff0000");
    EXPECT_EQ(at(100, 89), "ff0000");
    EXPECT_EQ(at(104, 80), "ff0000");
    EXPECT_EQ(at(106, 80), "000000");

    auto above = root()->add<Shape>({.x = 100, .y = 80, .alpha = 0.5}, {.width = 4, .height = 4, .fill = blue});
    EXPECT_EQ(at(100, 80), "7f0080");
    above->toBack();
    EXPECT_EQ(at(100, 80), "ff0000");
}

TEST_F(DrawingTest, ClipsAndMasksCutWhatTheyHoldAlsoInsideEachOther) {
    auto clip = root()->add<Clip>({.x = 50, .y = 50}, {.width = 40, .height = 40});
    auto inner = clip->add<Clip>({.x = 20, .rotation = 45}, {.width = 20, .height = 20});
    inner->add<Shape>({}, {.width = 200, .height = 200, .fill = red});
    EXPECT_EQ(at(60, 50), "ff0000");
    EXPECT_EQ(at(69, 50), "ff0000");
    EXPECT_EQ(at(71, 50), "000000") << "outside the outer clip";
    EXPECT_EQ(at(60, 42), "000000") << "outside the turned one";
    clip->resize(0, 40);
    EXPECT_EQ(at(50, 50), "000000");

    auto left = file("left", 16, 16, [](int x, int) { return x < 8 ? white : black; });
    auto top = file("top", 16, 16, [](int, int y) { return y < 8 ? white : black; });
    auto outer = root()->add<Group>({.x = 150, .y = 50});
    outer->setMask({.xScale = 2, .yScale = 2}, left);
    auto masked = outer->add<Group>();
    masked->add<Shape>({}, {.width = 100, .height = 100, .fill = green});
    masked->setMask({.xScale = 2, .yScale = 2}, top);
    EXPECT_EQ(at(142, 42), "00ff00");
    EXPECT_EQ(at(158, 42), "000000");
    EXPECT_EQ(at(142, 58), "000000");
    EXPECT_EQ(at(130, 42), "000000") << "all outside a mask is hidden";
    outer->mask()->xScale = -2;
    EXPECT_EQ(at(158, 42), "00ff00") << "a negative scale mirrors";
}

TEST_F(DrawingTest, HalfTransparentEdgesHaveNoDarkRim) {
    // Transparent pixels are black in many files; that must not shine through where a picture is stretched.
    auto dot = file("dot", 4, 4, [](int x, int) { return x < 2 ? white : Color{0, 0, 0, 0}; });
    root()->add<Shape>({.x = 100, .y = 50}, {.width = 200, .height = 100});
    root()->add<Image>({.x = 100, .y = 50}, {.file = dot, .width = 80, .height = 80});
    for (double x = 61; x < 140; x += 5) EXPECT_EQ(at(x, 50), "ffffff") << x;
}

TEST_F(DrawingTest, FiltersChangeColours) {
    auto orange = file("orange", 8, 8, [](int, int) { return Color{0.8, 0.4, 0}; });
    struct {
        Filter filter;
        const char* color;
    } cases[] = {
        {{Filter::brightness, 0.2}, "ff9933"},
        {{Filter::brightness, 1}, "ffffff"},
        {{Filter::exposure, 1}, "ffcc00"},
        {{Filter::saturation, 1}, "cc6600"},
        {{Filter::grayscale}, "797979"},
        {{Filter::duotone, 0, blue, {1, 1, 0}}, "797986"},
        {{Filter::blur, 2}, "ca6600"},
    };
    auto group = root()->add<Group>({.x = 30, .y = 50});
    auto single = root()->add<Image>({.x = 80, .y = 50}, {.file = orange, .width = 40, .height = 40});
    group->add<Image>({}, {.file = orange, .width = 40, .height = 40});
    for (auto& c : cases) {
        group->filter = single->filter = c.filter;
        EXPECT_EQ(at(30, 50), c.color) << "a group, filter " << c.filter.kind;
        EXPECT_EQ(at(80, 50), c.color) << "a picture, filter " << c.filter.kind;
    }
    EXPECT_EQ(at(30, 80), "000000");
}

TEST_F(DrawingTest, TextIsFilledFromTopToBottom) {
    root()->add<Text>({.x = 100, .y = 50}, {.text = "\u2588", .size = 80, .fill = {red, blue}});
    auto column = renderer->pixels({100, 0, 1, 100}, 1, 100);
    EXPECT_GT(column[25] & 255, 150u);
    EXPECT_GT(column[75] >> 16 & 255, 150u);
    EXPECT_LT(column[75] & 255, 100u);
}

TEST_F(DrawingTest, LettersThatGrowLeaveNoLargerOnesToTextsAtRest) {
    auto height = [&](const char* letter, double scale) {
        auto text = root()->add<Text>(
            {.x = 100, .y = 50, .xScale = scale, .yScale = scale}, {.text = letter, .font = boldFont, .size = 8.875});
        auto column = renderer->pixels({99.5, 40, 1, 20}, 1, 40);
        text->removeSelf();
        return std::count_if(column.begin(), column.end(), [](uint32_t pixel) { return (pixel & 255) > 30; });
    };
    height("T", 1.01);
    EXPECT_EQ(height("T", 1), height("I", 1));
}

TEST_F(DrawingTest, APictureFileMayComeLaterAndBeReplacedUnderItsName) {
    removeFile(folder + "/avatar.png");
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.file = folder + "/avatar.png", .width = 20, .height = 20});
    EXPECT_EQ(at(50, 50), "000000");
    auto path = file("avatar", 8, 8, [](int, int) { return red; });
    EXPECT_EQ(at(50, 50), "ff0000");
    file("avatar", 8, 8, [](int, int) { return green; });
    screen->forget(path);
    EXPECT_EQ(at(50, 50), "00ff00");
    image->file = "missing.png";
    EXPECT_EQ(at(50, 50), "000000");
}

TEST_F(DrawingTest, LargePicturesShownSmallKeepAllTheirPoints) {
    // Fine stripes become an even grey instead of a pattern of their own.
    auto stripes = file("stripes", 256, 256, [](int x, int) { return x % 4 < 2 ? white : black; });
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.file = stripes, .width = 16, .height = 16});
    screen->draw();
    auto pixels = renderer->pixels({44, 44, 12, 12}, 24, 24);
    for (uint32_t pixel : pixels) EXPECT_NEAR(pixel & 255, 128, 2);
    image->resize(256, 256);
    EXPECT_EQ(at(50.5, 50), "ffffff") << "sharp again when it grows";
}

TEST_F(DrawingTest, AWallHidesWhatLiesBehindItUntilItFades) {
    root()->add<Shape>({.x = 100, .y = 50}, {.width = 200, .height = 100, .fill = red});
    auto wall = root()->add<Image>(
        {.x = 100, .y = 50}, {.file = file("wall", 600, 100, [](int x, int) { return x < 300 ? green : blue; })});
    EXPECT_EQ(at(99.5, 50.5), "00ff00");
    EXPECT_EQ(at(100.5, 50.5), "0000ff");
    wall->alpha = 0.5;
    EXPECT_EQ(at(99.5, 50.5), "7f8000");
}

TEST_F(DrawingTest, TexturesAreFreedWithTheirLastPicture) {
    screen->draw();
    size_t before = screen->textureBytes();
    auto path = file("large", 600, 600, [](int, int) { return red; });
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.file = path, .width = 190, .height = 190});
    screen->draw();
    screen->freeUnused();
    EXPECT_GT(screen->textureBytes(), before) << "still shown";
    image->removeSelf();
    image = {};
    screen->freeUnused();
    EXPECT_EQ(screen->textureBytes(), before);
}

TEST_F(DrawingTest, PaintedPicturesShowWhatWasDrawnOnce) {
    auto shape = root()->add<Shape>({.x = 170, .y = 10, .anchorX = 0}, {.width = 20, .height = 20, .fill = red});
    auto picture = screen->paint(shape, 10, 40);
    shape->removeSelf();
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.picture = picture});
    EXPECT_EQ(image->width(), 10);
    EXPECT_EQ(at(50, 50), "ff0000");
    EXPECT_EQ(at(46, 41), "ff0000");
    EXPECT_EQ(at(44, 50), "000000") << "cut at the canvas";
    EXPECT_EQ(at(50, 39), "000000") << "transparent where nothing was drawn";
    image->filter = {Filter::brightness, 1};
    root()->add<Image>({.x = 150, .y = 50}, {.picture = screen->paint(image, 10, 40)});
    EXPECT_EQ(at(150, 50), "ffffff");
    EXPECT_EQ(at(150, 39), "000000");
}

TEST_F(DrawingTest, SavesPicturesOfExactlyTheSizeAskedFor) {
    root()->add<Shape>({.x = 100, .y = 50}, {.width = 200, .height = 100, .fill = green});
    for (const char* name : {"/shot.png", "/shot.jpg"}) {
        EXPECT_TRUE(screen->save(folder + name, {10, 10, 30, 30}, 512, 512));
        EXPECT_EQ(imageSize(folder + name), (PixelSize{512, 512}));
    }
    EXPECT_FALSE(screen->save(folder + "/missing/shot.png", {10, 10, 30, 30}, 512, 512));
}

// The window is drawn in parts. It must show what it would if all had been drawn.
TEST_F(DrawingTest, OnlyWhatHasChangedIsDrawnAndNothingOldStaysBehind) {
    auto stripes = file("striped", 40, 40, [](int x, int) { return x % 8 < 4 ? green : white; });
    for (double x = 10; x < 200; x += 20) root()->add<Image>({.x = x, .y = 20, .rotation = x}, {.file = stripes});
    auto shape = root()->add<Shape>({.x = 40, .y = 50}, {.width = 30, .height = 30, .radius = 9, .fill = red});
    auto clip = root()->add<Clip>({.x = 100, .y = 50}, {.width = 40, .height = 40});
    auto inClip = clip->add<Image>({.x = 15, .rotation = 20}, {.file = stripes});
    auto group = root()->add<Group>({.x = 150, .y = 60, .alpha = 0.7});
    auto text = group->add<Text>({}, {.text = "25 000", .size = 20, .outline = 2, .shadow = 0.7});
    group->add<Shape>({.y = 15}, {.width = 60, .height = 10, .fill = {red, blue}});
    auto mask = file("hole", 8, 8, [](int x, int) { return x < 4 ? white : black; });
    auto pixels = std::make_shared<PixelPicture>();
    pixels->columns = pixels->rows = 1, pixels->pixels = {0xff00ff00};
    root()->add<Image>({.x = 20, .y = 85}, {.width = 10, .height = 10, .picture = pixels});

    const std::pair<const char*, Callback<>> changes[] = {
        {"the first time", [] {}},
        {"moved", [&] { shape->x += 7.3; }},
        {"faded", [&] { shape->alpha = 0.4; }},
        {"painted",
            [&] {
                shape->fill = {green, blue};
            }},
        {"written", [&] { text->text = "25 001"; }},
        {"brighter",
            [&] {
                group->filter = {Filter::brightness, 0.4};
            }},
        {"masked", [&] { group->setMask({.xScale = 10, .yScale = 10}, mask); }},
        {"mask moved", [&] { group->mask()->x += 5; }},
        {"turned inside its window", [&] { inClip->rotation = 70; }},
        {"a smaller window", [&] { clip->resize(20, 40); }},
        {"another one on top", [&] { clip->toBack(); }},
        {"a page of the web", [&] { pixels->pixels = {0xffff0000}, ++pixels->version; }},
        {"blurred",
            [&] {
                shape->filter = {Filter::blur, 3};
            }},
        {"sharp again", [&] { shape->filter = {}; }},
        {"hidden", [&] { group->visible = false; }},
        {"gone", [&] { shape->removeSelf(); }},
    };
    for (auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(screen->draw()) << what;
        std::vector<uint32_t> shown(400 * 200), row(400);
        glReadPixels(0, 0, 400, 200, GL_RGBA, GL_UNSIGNED_BYTE, shown.data());
        auto whole = renderer->pixels({0, 0, 200, 100}, 400, 200);
        int wrong = 0;
        for (size_t y = 0; y < 200; ++y)  // a window begins with its lowest row
            for (size_t x = 0; x < 400; ++x) wrong += shown[(199 - y) * 400 + x] != whole[y * 400 + x];
        EXPECT_EQ(wrong, 0) << what;
        screen->draw();  // pictures that are new are looked at twice
        EXPECT_FALSE(screen->draw()) << "nothing new: " << what;
    }
}

TEST_F(DrawingTest, OnlyWhatMovesFarNeedsSixtyPicturesASecond) {
    auto shape = root()->add<Shape>({.x = 50, .y = 50}, {.width = 30, .height = 30, .fill = red});
    auto drawnInASecond = [&] {
        int drawn = 0;
        for (int i = 0; i < 60; ++i) {
            loop->step(i % 3 ? 17ms : 16ms);
            drawn += screen->isDue() && loop->needsDrawing() && screen->draw();
        }
        motions->cancel(shape);
        return drawn;
    };
    const std::tuple<const char*, Target, int> cases[] = {
        {"nothing", {}, 0},
        {"breathes", {.xScale = 1.1, .yScale = 1.1}, 30},
        {"fades", {.alpha = 0.2}, 30},
        {"rocks", {.rotation = 20}, 30},
        {"slides in", {.x = 150}, 60},
        {"grows", {.width = 190}, 60},
        {"spins", {.rotation = 720}, 60},
    };
    drawnInASecond();
    for (auto& [what, goal, pictures] : cases) {
        motions->to(shape, goal, {.time = 1s});
        EXPECT_NEAR(drawnInASecond(), pictures, 1) << what;
    }
    loop->step(5ms);
    EXPECT_FALSE(screen->isDue());
    stage->touch(Touch::began, {50, 50});
    EXPECT_TRUE(screen->isDue()) << "a finger waits for nothing";
}

namespace {
void push(SDL_EventType type, int x, int y) {
    SDL_Event event{.type = type};
    if (type == SDL_MOUSEBUTTONDOWN || type == SDL_MOUSEBUTTONUP)
        event.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y};
    else if (type == SDL_WINDOWEVENT)
        event.window.event = uint8_t(x);
    else
        event.key.keysym.sym = SDLK_ESCAPE;
    SDL_PushEvent(&event);
}
}  // namespace

TEST_F(DrawingTest, TheWindowBringsFingersAndKeysAndRestsWhenNothingMoves) {
    std::string heard;
    device->onKey = [&](const KeyEvent& key) {
        heard += key.name + (key.up ? " up " : " down ");
        return heard.size() < 45;  // the second time it is not handled, which leaves the app
    };
    device->system.add([&](SystemEvent event) {
        heard += event == SystemEvent::exit ? "exit" : event == SystemEvent::suspend ? "suspend " : "resume ";
    });
    root()->add<Shape>({.x = 50, .y = 50}, {.width = 20, .height = 20})->onTap = [&] { heard += "tap "; };
    long drawn = 0;
    std::clock_t processor = 0;
    loop->after(10ms, [&] {
        push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED, 0);
        push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED, 0);
        push(SDL_MOUSEBUTTONDOWN, 100, 100);
        push(SDL_MOUSEBUTTONUP, 100, 100);
        push(SDL_KEYDOWN, 0, 0);
        push(SDL_KEYUP, 0, 0);
    });
    loop->after(100ms, [&] {
        renderer->draw();  // the first time that nothing has changed it makes its programs
        drawn = renderer->drawCalls(), processor = std::clock();
    });
    loop->after(300ms, [&] {
        EXPECT_LE(renderer->drawCalls() - drawn, 1);
        EXPECT_LT(std::clock() - processor, CLOCKS_PER_SEC / 20);
        push(SDL_KEYDOWN, 0, 0);
        push(SDL_KEYUP, 0, 0);
    });
    phone->window->run();
    EXPECT_EQ(heard, "suspend resume tap back down back up back down back up exit");
}

TEST_F(DrawingTest, AFingerHitsWhatItsPictureShowsHoweverLongTheNextOneTakes) {
    int taps = 0, hits = 0;
    auto shape = root()->add<Shape>({.x = 20, .y = 50}, {.width = 20, .height = 20});
    shape->onTap = [&] { ++hits; };
    motions->to(shape, {.x = 220}, {.time = 1s});
    loop->eachFrame([&](double) {
        if (taps == 4) return phone->window->quit();
        ++taps;
        for (auto phase : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) push(phase, int(2 * shape->x), 100);
        std::this_thread::sleep_for(100ms);
    });
    phone->window->run();
    EXPECT_EQ(hits, taps);
}

namespace {
// Everything that can be drawn, side by side, for a person to look at.
struct Demonstration : DrawingTest {
    int cells = 0;

    Demonstration() : DrawingTest(ScreenArea{}) {
        root()->add<Shape>(
            {.x = 284, .y = 160}, {.width = 568, .height = 320, .fill = {{0.3, 0.1, 0.4}, {0.08, 0, 0.12}}});
    }
    std::string art(const std::string& name) { return buildFolder + "/content/art/" + name + "@2x.png"; }
    Ref<Group> cell(const std::string& name) {
        double x = 36 + 71 * (cells % 8), y = 28 + 64 * (cells / 8);
        ++cells;
        root()->add<Text>({.x = x, .y = y + 30}, {.text = name, .size = 5.5, .fill = white.withAlpha(0.7)});
        return root()->add<Group>({.x = x, .y = y});
    }
    Ref<Image> badge(const Ref<Group>& in, const Place& where = {}, double size = 44) {
        return in->add<Image>(where, {.file = art("lobby/premium_badge"), .width = size, .height = size});
    }
    void filtered(const std::string& name, const Filter& filter) { badge(cell(name))->filter = filter; }
    void pictures();
    void shapes();
    void texts();
    void filters();
    void cuts();
    void phone();
};

void Demonstration::pictures() {
    badge(cell("picture"));
    auto turned = cell("turned, mirrored, tinted");
    badge(turned, {.x = -12, .rotation = 30}, 30);
    badge(turned, {.x = 14, .xScale = -1}, 30)->tint = {1, 0.5, 0.5};
    auto stretched = cell("parts of a picture");
    auto part = [&](double x, double width, const Box& piece) {
        stretched->add<Image>(
            {.x = x, .anchorX = 0}, {.file = art("topbar4/topbar_badge"), .width = width, .height = 20, .part = piece});
    };
    PixelSize size = imageSize(art("topbar4/topbar_badge"));
    part(-30, 10, {0, 0, 20, size.height});
    part(-20, 40, {20, 0, 4, size.height});
    part(20, 10, {size.width - 20, 0, 20, size.height});
    auto faded = cell("half transparent group");
    faded->alpha = 0.5;
    badge(faded, {.x = -8}, 36);
    badge(faded, {.x = 8}, 36);
}

void Demonstration::shapes() {
    cell("gradients")
        ->add<Shape>({}, {.width = 56, .height = 40, .fill = {{1, 0.8, 0.2}, {0.8, 0.1, 0.5}, Side::right}});
    cell("round corners, stroke")
        ->add<Shape>({},
            {.width = 56,
                .height = 40,
                .radius = 10,
                .fill = {{0.3, 0.9, 0.3}, {0, 0.4, 0.1}},
                .stroke = {1, 0.9, 0.5},
                .strokeWidth = 2});
    auto circles = cell("circles, turned box");
    circles->add<Shape>({.x = -12},
        {.width = 34, .height = 34, .radius = 17, .fill = Color{0.2, 0.5, 1}, .stroke = white, .strokeWidth = 0.5});
    circles->add<Shape>({.x = 18, .rotation = 20},
        {.width = 20, .height = 20, .fill = white.withAlpha(0.1), .stroke = white, .strokeWidth = 1});
    Fill radial({1, 0.9, 0.6}, {0.7, 0.1, 0.5});
    radial.kind = Fill::Kind::radial, radial.inner = 0.1, radial.outer = 0.4, radial.base = {0.1, 0, 0.2};
    cell("radial gradient")->add<Shape>({}, {.width = 56, .height = 40, .radius = 6, .fill = radial});
    Fill rays({1, 1, 1}, {0.5, 0.5, 0.5});
    rays.kind = Fill::Kind::rays;
    auto beams = cell("sunbeams in two tones")->add<Shape>({}, {.width = 56, .height = 56, .fill = rays});
    beams->filter = {Filter::duotone, 0, {0.9, 0.3, 0}, {1, 1, 0.6}};
}

void Demonstration::texts() {
    Fill gold({1, 1, 0.7}, {0.85, 0.6, 0.1});
    auto sizes = cell("sizes");
    double y = -20;
    for (double size : {5.0, 7.5, 10.0, 13.5})
        sizes->add<Text>({.y = y += size * 0.95}, {.text = "AV Big Win 123", .size = size * 0.75});
    cell("gradient")->add<Text>({}, {.text = "1 500", .font = boldFont, .size = 22, .fill = gold});
    auto lines = cell("outlines of 1 and 3");
    lines->add<Text>({.y = -12}, {.text = "BONUS", .font = boldFont, .size = 15, .outline = 1});
    lines->add<Text>({.y = 10}, {.text = "BONUS", .font = boldFont, .size = 15, .fill = gold, .outline = 3});
    cell("embossed")->add<Text>({}, {.text = "7 days", .font = boldFont, .size = 18, .fill = gold, .embossed = true});
    auto counters = cell("counters");
    counters->add<Text>({.y = -12}, {.text = "1 234 567", .font = ledFont, .size = 11, .fill = gold});
    counters->add<Text>({.y = 2}, {.text = "100 Chips", .font = ledFont, .size = 9, .fill = gold});
    counters->add<Text>({.y = 15}, {.text = "5 für dich", .font = ledFont, .size = 9, .fill = gold});
    auto box = cell("wrapped, cut at its height");
    box->add<Shape>({}, {.width = 60, .height = 32, .fill = black.withAlpha(0.3)});
    box->add<Text>({}, {.text = "Spin the wheel once a day and win chips, keys and more",
                           .size = 8,
                           .width = 58,
                           .height = 30,
                           .align = Align::center});
    auto any = cell("any letter");
    any->add<Text>({.y = -8}, {.text = "😀 Żółć ♥ 👍🏽", .size = 9});
    any->add<Text>({.y = 8}, {.text = "Привет 🇩🇪 Ωß 李雷", .size = 9});
}

void Demonstration::filters() {
    filtered("grayscale", {Filter::grayscale});
    filtered("brightness 0.4", {Filter::brightness, 0.4});
    filtered("brightness 1", {Filter::brightness, 1});
    filtered("exposure 1", {Filter::exposure, 1});
    filtered("saturation 3", {Filter::saturation, 3});
    filtered("duotone", {Filter::duotone, 0, {0.1, 0, 0.5}, {1, 0.8, 0.9}});
    filtered("blur 3", {Filter::blur, 3});
    auto glow = cell("blurred text behind text");
    glow->add<Text>({}, {.text = "JACKPOT",
                            .font = boldFont,
                            .size = 13,
                            .fill = Color{1, 0.2, 0.8},
                            .outline = 1,
                            .outlineColor = {1, 0.2, 0.8}})
        ->filter = {Filter::blur, 3};
    glow->add<Text>({}, {.text = "JACKPOT", .font = boldFont, .size = 13});
    auto group = cell("group as one picture");
    badge(group, {.x = -8}, 36);
    badge(group, {.x = 8}, 36);
    group->filter = {Filter::grayscale};
    group->alpha = 0.5;
}

void Demonstration::cuts() {
    auto disc = file("disc", 64, 64, [](int x, int y) {
        double far = std::hypot(x - 31.5, y - 31.5), shade = std::clamp(29 - far, 0.0, 1.0);
        return Color{shade, shade, shade};
    });
    auto avatar = cell("mask");
    badge(avatar, {}, 56)->setMask({.xScale = 0.7, .yScale = 0.7}, disc);
    auto outer = cell("mask in a mask");
    outer->setMask({.x = -8, .xScale = 0.7, .yScale = 0.7}, disc);
    auto inner = outer->add<Group>();
    inner->setMask({.x = 8, .xScale = 0.7, .yScale = 0.7}, disc);
    badge(inner, {}, 56);
    auto bar = cell("clipped bar");
    bar->add<Shape>({}, {.width = 60, .height = 12, .radius = 6, .fill = black.withAlpha(0.5)});
    auto filled = bar->add<Clip>({.x = -30}, {.width = 2 * 60 * 0.6, .height = 12});
    filled->add<Shape>({.x = 30}, {.width = 60, .height = 12, .radius = 6, .fill = {{1, 0.5, 1}, {0.6, 0, 0.6}}});
    badge(cell("turned clip")->add<Clip>({.rotation = 30}, {.width = 30, .height = 30}), {.rotation = -30}, 56);
    auto painted = cell("painted, shown twice");
    auto group = painted->add<Group>();
    badge(group, {}, 30);
    group->add<Text>({.y = 8}, {.text = "twice", .font = boldFont, .size = 9, .outline = 1});
    auto picture = screen->paint(group, 30, 30);
    group->removeSelf();
    painted->add<Image>({.x = -14}, {.picture = picture});
    painted->add<Image>({.x = 16, .rotation = 15}, {.picture = picture});
}

void Demonstration::phone() {
    auto list = cell("scroll view")->add<ScrollView>({.anchorX = 0.5}, {.width = 60, .height = 44});
    for (int i = 0; i < 6; ++i) badge(list->content(), {.x = 15 + 30.0 * (i % 2), .y = 15 + 30.0 * (i / 2)}, 28);
    list->scrollToPosition({}, -20);
    auto field =
        cell("text fields")->add<TextField>({.y = -10}, {.width = 60, .height = 16, .text = "Anna", .size = 9});
    field->focus();
    field->parent()->add<TextField>({.y = 10}, {.width = 60, .height = 16, .placeholder = "Password", .size = 9});
    auto page = std::make_shared<PixelPicture>();
    page->columns = page->rows = 64, page->unitWidth = page->unitHeight = 48;
    for (uint32_t i = 0; i < 64 * 64; ++i) page->pixels.push_back(0xff000000 | (i % 64) * 4 << 8 | i / 64 * 4);
    cell("pixels from elsewhere")->add<Image>({}, {.picture = page});

    auto sparks = cell("particles");
    particles->newType("spark",
        {.picture = art("particle/sparcleorange"),
            .width = 9,
            .height = 9,
            .speed = {20, 20},
            .directionSpread = 360,
            .lifeTime = 900ms});
    sparks->insert(particles->newEmitter("sparks", {}));
    particles->attach("sparks", "spark", 60, 2s);
    particles->start("sparks");
    for (int i = 0; i < 30; ++i) particles->step(1);
}
}  // namespace

TEST_F(Demonstration, ShowsAllThatCanBeDrawn) {
    makeFolder(buildFolder + "/pictures");
    pictures();
    shapes();
    texts();
    filters();
    cuts();
    phone();
    EXPECT_TRUE(screen->save(buildFolder + "/pictures/drawing.png", {0, 0, 568, 320}, 1136, 640));
    alert("Connection lost", "The casino cannot be reached. Try again?", {"Later", "Try again"});
    wait(500ms);
    EXPECT_TRUE(screen->save(buildFolder + "/pictures/alert.png", {0, 0, 568, 320}, 1136, 640));
}
