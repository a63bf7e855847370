#pragma once
#include <array>
#include <cstdint>
#include <unordered_map>

#include "platform/display.h"

struct _TTF_Font;
struct _GMappedFile;

// A letter with its accents, or a whole emoji, in the font that has it.
struct Glyph {
    std::string letter;
    int face = 0;
    double advance = 0;  // to the next letter, at size 1
};

// Measures and draws texts with the fonts installed on this machine; needs no window.
class FontBook : public Fonts {
public:
    FontBook();  // throws when a font is not installed, telling which
    ~FontBook() override;
    Box measure(const TextLook& text) override;

    struct Letter {
        const Glyph* glyph;
        double x, y;  // where its pen stands, from the text's top left corner
    };
    struct Lines {
        std::vector<Letter> letters;
        double width = 0, height = 0;
        double size = 0;  // of its letters: as asked for, or what fits
    };
    const Lines& lines(const TextLook& text);  // stays valid until the next call

    struct Bitmap {
        int width = 0, height = 0;
        double left = 0, top = 0;      // of its corner from the pen, in pixels
        double zoom = 1;               // how much larger it must be drawn: coloured letters come in one size only
        bool coloured = false;         // has colours of its own
        std::vector<uint32_t> pixels;  // RGBA, multiplied with alpha
    };
    Bitmap draw(const Glyph& glyph, double pixels, int outline);

private:
    enum FaceName { black, regular, led, boldRest, rest, emoji, eastern, faceCount };
    struct Face {
        _GMappedFile* file = nullptr;    // in memory: each letter is gathered from many places of it
        _TTF_Font* measuring = nullptr;  // at a large size, for exact widths
        _TTF_Font* drawing = nullptr;
        double scale = 1;  // of its letters against the size asked for
    };
    using Chain = std::vector<FaceName>;
    struct Key {
        std::string text, font;
        double size, fit, width, height;
        Align align;
    };
    struct Hash {
        using is_transparent = void;
        template <class T>
        size_t operator()(const T& t) const {
            return std::hash<std::string>()(t.text) ^ std::hash<double>()(t.size * 31 + t.width * 17 + t.height);
        }
    };
    struct Same {
        using is_transparent = void;
        template <class A, class B>
        bool operator()(const A& a, const B& b) const {
            return a.text == b.text && a.size == b.size && a.fit == b.fit && a.width == b.width && a.font == b.font &&
                   a.height == b.height && a.align == b.align;
        }
    };

    Chain chainFor(const std::string& font, const std::string& text) const;
    bool has(FaceName face, unsigned code) const;
    const Glyph& glyph(const std::string& letter, const Chain& chain);
    double kerning(const Glyph& left, const Glyph& right);
    Lines layOut(const TextLook& text);

    std::array<Face, faceCount> faces_;
    std::unordered_map<std::string, Glyph> glyphs_;  // by face and letter
    std::unordered_map<Key, Lines, Hash, Same> lines_;
    std::unordered_map<uint64_t, double> kernings_;
};

// From now on texts can be measured.
FontBook& bindFonts();
