#include <SDL2/SDL_image.h>
#include <gtest/gtest.h>

#include "platform/desktop/window.h"
#include "platform/files.h"
#include "platform/motion.h"
#include "platform/stage.h"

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

    Text cut = text("word word word", 20, word + 1, 50);
    EXPECT_EQ(cut.height(), 50);
    EXPECT_EQ(book.lines(cut).letters.back().y, book.lines(cut).letters[5].y) << "two lines of three";
}

TEST_F(FontsTest, AnyTextCanBeShown) {
    struct {
        const char *text, *why;
        size_t letters;
    } cases[] = {{"Jos\xc3", "a character cut in two", 3},
                 {"\xf0\x9f\x98", "nothing but half an emoji", 0},
                 {"👍🏽👨‍👩‍👧🇩🇪", "emoji of several characters", 3},
                 {"Привет Ωß", "other alphabets", 9},
                 {"\U000fffff", "a letter that no font has", 1}};
    for (auto& c : cases) {
        EXPECT_EQ(letters(c.text), c.letters) << c.why;
        EXPECT_EQ(text(c.text).width() > 0, c.letters > 0) << c.why;
        for (auto& letter : book.lines(text(c.text)).letters)
            EXPECT_GT(book.draw(*letter.glyph, 20, 1).width, 0) << c.why;
    }
}

TEST_F(FontsTest, CountersShowWordsToo) {
    auto font = [&](const char* words) {
        std::string faces;
        for (auto& letter : book.lines(Text({.text = words, .font = "LEDCalculator"})).letters)
            faces += char('0' + letter.glyph->face);
        return faces;
    };
    EXPECT_EQ(font("100 Chips"), "222222222");
    EXPECT_EQ(font("5 Drehung für"), "2000000000000") << "letters of one text look alike";
}

namespace {
// A phone of 200 x 100 units, two pixels each, whose pixels can be looked at.
struct DrawingTest : testing::Test {
    std::string folder = testing::TempDir();
    std::unique_ptr<Window> window;
    Renderer* renderer = nullptr;

    DrawingTest() {
        loop.bind(std::make_unique<Loop>());
        motions.bind(std::make_unique<Motions>());
        stage.bind(std::make_unique<Stage>(ScreenArea{200, 100, 400, 200}));
        window = std::make_unique<Window>(Window::Options{.width = 400, .height = 200, .hidden = true});
        renderer = static_cast<Renderer*>(&*screen);
    }
    ~DrawingTest() override {
        stage.release();
        window.reset();
        motions.release();
        loop.release();
    }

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
        std::string path = folder + name + ".png";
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
        {{Filter::brightness, 0.2}, "ff9933"}, {{Filter::brightness, 1}, "ffffff"},
        {{Filter::exposure, 1}, "ffcc00"},     {{Filter::saturation, 1}, "cc6600"},
        {{Filter::grayscale}, "797979"},       {{Filter::duotone, 0, blue, {1, 1, 0}}, "797986"},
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

TEST_F(DrawingTest, APictureReplacedUnderItsNameIsReadAfresh) {
    auto path = file("avatar", 8, 8, [](int, int) { return red; });
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.file = path, .width = 20, .height = 20});
    EXPECT_EQ(at(50, 50), "ff0000");
    file("avatar", 8, 8, [](int, int) { return green; });
    screen->forget(path);
    EXPECT_EQ(at(50, 50), "00ff00");
    image->file = "missing.png";
    EXPECT_EQ(at(50, 50), "000000");
}

TEST_F(DrawingTest, TexturesAreFreedWithTheirLastPicture) {
    screen->draw();
    size_t before = screen->textureBytes();
    auto path = file("large", 600, 600, [](int, int) { return red; });
    auto image = root()->add<Image>({.x = 50, .y = 50}, {.file = path, .width = 20, .height = 20});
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
    for (const char* name : {"shot.png", "shot.jpg"}) {
        EXPECT_TRUE(screen->save(folder + name, {10, 10, 30, 30}, 512, 512));
        EXPECT_EQ(imageSize(folder + name), (PixelSize{512, 512}));
    }
    EXPECT_FALSE(screen->save(folder + "missing/shot.png", {10, 10, 30, 30}, 512, 512));
}
