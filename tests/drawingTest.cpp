#include <gtest/gtest.h>

#include "platform/desktop/fonts.h"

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
