#include "platform/desktop/fonts.h"

#include <SDL2/SDL_ttf.h>
#include <glib.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <stdexcept>

#include "platform/desktop/rightToLeft.h"
#include "platform/unicode.h"

namespace {
constexpr int measuringSize = 1000;
constexpr double lineHeight = 1.2, baseline = 0.96;  // at size 1: capitals stand in the middle of their line
constexpr double ledScale = 0.74;                    // counters are as high as capitals
constexpr size_t mostLines = 4000;

std::string home() {
    const char* folder = std::getenv("HOME");
    return folder ? folder : "";
}

std::map<std::string, std::string> installedFonts() {
    std::map<std::string, std::string> paths;
    for (const std::string& folder : {home() + "/.local/share/fonts", std::string("/usr/local/share/fonts"),
             std::string("/usr/share/fonts/truetype"), std::string("/usr/share/fonts")}) {
        std::error_code failed;
        for (std::filesystem::recursive_directory_iterator file(folder, failed), end; !failed && file != end;
             file.increment(failed))
            paths.emplace(file->path().filename(), file->path());
    }
    return paths;
}

TTF_Font* open(GMappedFile* file, const std::string& path) {
    TTF_Font* font = nullptr;
    if (file) {
        auto* bytes = SDL_RWFromConstMem(g_mapped_file_get_contents(file), int(g_mapped_file_get_length(file)));
        font = TTF_OpenFontRW(bytes, true, measuringSize);
    }
    if (!font) throw std::runtime_error("The font " + path + " cannot be read: " + TTF_GetError());
    TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
    return font;
}

// Bytes that are no character are left out: names are cut by bytes.
std::vector<std::string> letters(const std::string& text) {
    auto letters = utf8Chars(text);
    std::erase_if(letters, [](auto& letter) { return utf8Code(letter) < ' ' && letter != "\n"; });
    return letters;
}

// The blank of "500 000".
bool isInNumber(const std::vector<std::string>& letters, size_t blank) {
    auto isDigit = [&](size_t i) { return i < letters.size() && letters[i] >= "0" && letters[i] <= "9"; };
    return isDigit(blank - 1) && isDigit(blank + 1) && isDigit(blank + 2) && isDigit(blank + 3);
}

// In colours on a phone: emoji, signs with a skin tone, and some of which fonts of letters have a plain shape.
bool isPicture(const std::string& letter) {
    static constexpr std::pair<unsigned, unsigned> coloured[] = {
        {0x2614, 0x2615}, {0x2648, 0x2653}, {0x267f, 0x267f}, {0x2693, 0x2693}, {0x26a1, 0x26a1}, {0x26aa, 0x26ab}};
    auto has = [&](const char* part) { return letter.find(part) != letter.npos; };
    return has("\xf0\x9f") || has("\ufe0f") || std::ranges::any_of(coloured, [code = utf8Code(letter)](auto& range) {
        return code >= range.first && code <= range.second;
    });
}

bool isLetter(unsigned code) { return code > 0xbf || (code | 32) - 'a' < 26; }

// Puts the letters of a line where a reader expects them. Each keeps its room; a blank on which the line was broken
// stays behind the others.
void arrange(std::vector<FontBook::Letter>& letters, const Turns& turns, size_t from, size_t to, double width) {
    while (to > from && letters[to - 1].x >= width) --to;
    std::vector<double> rooms;
    for (size_t i = from; i < to; ++i) rooms.push_back((i + 1 < to ? letters[i + 1].x : width) - letters[i].x);
    double x = 0;
    for (size_t i : orderSeen(turns, from, to)) {
        letters[i].x = x;
        x += rooms[i - from];
    }
}
}  // namespace

FontBook::FontBook() {
    if (TTF_Init()) throw std::runtime_error(std::string("Fonts cannot be used: ") + TTF_GetError());
    static constexpr struct {
        const char *file, *package;
    } files[faceCount] = {{"Lato-Black.ttf", "fonts-lato"}, {"Lato-Regular.ttf", "fonts-lato"},
        {"DSEG14Classic-Bold.ttf", "fonts-dseg"}, {"DejaVuSans-Bold.ttf", "fonts-dejavu-core"},
        {"DejaVuSans.ttf", "fonts-dejavu-core"}, {"NotoColorEmoji.ttf", "fonts-noto-color-emoji"},
        {"wqy-microhei.ttc", "fonts-wqy-microhei"}};
    auto installed = installedFonts();
    for (int i = 0; i < faceCount; ++i) {
        auto path = installed.find(files[i].file);
        if (path == installed.end())
            throw std::runtime_error(
                std::string("The font ") + files[i].file + " is missing: install the package " + files[i].package);
        faces_[i].file = g_mapped_file_new(path->second.c_str(), false, nullptr);
        faces_[i].measuring = open(faces_[i].file, path->second);
        faces_[i].drawing = open(faces_[i].file, path->second);
    }
    faces_[led].scale = ledScale;
}

FontBook::~FontBook() {
    for (auto& face : faces_) {
        if (face.measuring) TTF_CloseFont(face.measuring);
        if (face.drawing) TTF_CloseFont(face.drawing);
        if (face.file) g_mapped_file_unref(face.file);
    }
    TTF_Quit();
}

bool FontBook::has(FaceName face, unsigned code) const {
    // The counter's font has only blanks and odd shapes for most signs.
    if (face == led && !isLetter(code) && !(code >= '0' && code <= '9') && !strchr("+-.:", int(code))) return false;
    return TTF_GlyphIsProvided32(faces_[face].measuring, code);
}

FontBook::Chain FontBook::chainFor(const std::string& font, const std::string& text) const {
    if (font == boldFont) return {black, boldRest, emoji, rest, eastern};
    if (font != ledFont) return {regular, rest, emoji, eastern};
    // Letters of one text look alike: when the counter's font lacks one, all come from the other.
    for (auto& character : utf8Chars(text))
        if (unsigned code = utf8Code(character); isLetter(code) && !has(led, code))
            return {black, led, boldRest, emoji, eastern};
    return {led, black, boldRest, emoji, eastern};
}

const Glyph& FontBook::glyph(const std::string& letter, const Chain& chain) {
    unsigned code = utf8Code(letter);
    FaceName face = faceCount;
    bool isDigit = code >= '0' && code <= '9';
    if (isPicture(letter) && has(emoji, code)) face = emoji;
    for (FaceName other : chain)
        if (face == faceCount && has(other, code)) face = other;
    if (isDigit && std::find(chain.begin(), chain.end(), led) != chain.end()) face = led;
    constexpr unsigned adorned = 0x1d400;  // thirteen alphabets in fancy shapes, which some players write names in
    if (face == faceCount && code >= adorned && code < adorned + 13 * 52) {
        char plain = char((code - adorned) % 26 + ((code - adorned) % 52 < 26 ? 'A' : 'a'));
        return glyph({plain}, chain);
    }
    if (face == faceCount) return letter == "\ufffd" ? glyph("?", chain) : glyph("\ufffd", chain);
    auto [place, isNew] = glyphs_.try_emplace(char('0' + face) + letter);
    if (!isNew) return place->second;
    int left, right, bottom, top, advance;
    TTF_GlyphMetrics32(faces_[face].measuring, code, &left, &right, &bottom, &top, &advance);
    double unit = face == emoji ? TTF_FontHeight(faces_[emoji].measuring) : measuringSize;
    place->second = {letter, face, advance * faces_[face].scale / unit};
    return place->second;
}

double FontBook::kerning(const Glyph& left, const Glyph& right) {
    if (left.face != right.face || left.face == emoji || left.letter == " " || right.letter == " ") return 0;
    unsigned a = utf8Code(left.letter), b = utf8Code(right.letter);
    auto [place, isNew] = kernings_.try_emplace(uint64_t(left.face) << 48 | uint64_t(a) << 24 | b);
    if (isNew)
        place->second = TTF_GetFontKerningSizeGlyphs32(faces_[left.face].measuring, a, b) / double(measuringSize);
    return place->second;
}

FontBook::Lines FontBook::layOut(const TextLook& text) {
    struct Line {
        size_t first, end;
        double width;
    };
    Lines result;
    std::vector<Line> lines;
    Chain chain = chainFor(text.font, text.text);
    size_t first = 0, afterBlank = 0;
    double x = 0, beforeBlank = 0, atBreak = 0;
    auto endLine = [&](size_t end, double width) {
        lines.push_back({first, end, width});
        first = afterBlank = end;
    };
    auto said = letters(text.text);
    Turns turns = joinLetters(said);
    for (size_t at = 0; at < said.size(); ++at) {
        auto& letter = said[at];
        auto& all = result.letters;
        if (letter == "\n") {
            endLine(all.size(), x);
            x = 0;
            if (!turns.empty()) turns.erase(turns.begin() + long(all.size()));
            continue;
        }
        const Glyph& next = glyph(letter, chain);
        if (all.size() > first) x += kerning(*all.back().glyph, next) * text.size;
        double advance = next.advance * text.size;
        bool isBlank = letter == " " && !isInNumber(said, at);
        if (text.width > 0 && !isBlank && x + advance > text.width + 0.01 && all.size() > first) {
            bool atWord = afterBlank > first;
            double start = atWord ? atBreak : x;
            endLine(atWord ? afterBlank : all.size(), atWord ? beforeBlank : x);
            for (size_t i = first; i < all.size(); ++i) all[i].x -= start;
            x -= start;
        }
        if (isBlank && (all.size() == first || all.back().glyph->letter != " ")) beforeBlank = x;
        all.push_back({&next, x, 0});
        x += advance;
        if (isBlank) afterBlank = all.size(), atBreak = x;
    }
    endLine(result.letters.size(), x);
    if (!turns.empty())
        for (auto& line : lines) arrange(result.letters, turns, line.first, line.end, line.width);

    double step = lineHeight * text.size;
    if (text.height > 0) lines.resize(std::clamp<size_t>(size_t(text.height / step + 0.05), 1, lines.size()));
    result.letters.resize(lines.back().end);
    for (auto& line : lines) result.width = std::max(result.width, line.width);
    if (text.width > 0) result.width = text.width;
    for (size_t i = 0; i < lines.size(); ++i) {
        double spare = result.width - lines[i].width;
        double shift = text.align == Align::left ? 0 : text.align == Align::center ? spare / 2 : spare;
        for (size_t k = lines[i].first; k < lines[i].end; ++k) {
            result.letters[k].x += shift;
            result.letters[k].y = double(i) * step + baseline * text.size;
        }
    }
    result.height = text.height > 0 ? text.height : double(lines.size()) * step;
    result.size = text.size;
    return result;
}

const FontBook::Lines& FontBook::lines(const TextLook& text) {
    if (auto known = lines_.find(text); known != lines_.end()) return known->second;
    if (lines_.size() >= mostLines) lines_.clear();
    Key key{text.text, text.font, text.size, text.fit, text.width, text.height, text.align};
    Lines made = layOut(text);
    for (TextLook smaller = text; text.fit > 0 && made.width > 1.1 * text.fit && smaller.size > 1;) {
        smaller.size = std::max(smaller.size - 1, 1.0);
        made = layOut(smaller);
    }
    return lines_.emplace(std::move(key), std::move(made)).first->second;
}

Box FontBook::measure(const TextLook& text) {
    auto& all = lines(text);
    return {0, 0, all.width, all.height};
}

FontBook::Bitmap FontBook::draw(const Glyph& glyph, double pixels, int outline) {
    Face& face = faces_[size_t(glyph.face)];
    unsigned code = utf8Code(glyph.letter);
    bool coloured = glyph.face == emoji;
    int left = 0, right, bottom, top = 0, advance;
    // Quarters of a pixel: the library takes whole sizes, but any density.
    if (!coloured) TTF_SetFontSizeDPI(face.drawing, std::max(1, int(std::lround(pixels * face.scale * 4))), 18, 18);
    TTF_SetFontOutline(face.drawing, 0);
    TTF_GlyphMetrics32(face.drawing, code, &left, &right, &bottom, &top, &advance);
    int ascent = TTF_FontAscent(face.drawing);
    if (!coloured) TTF_SetFontOutline(face.drawing, outline);
    Bitmap result;
    result.coloured = coloured;
    // The counter's own zero is crossed out.
    const char* letter = glyph.face == led && glyph.letter == "0" ? "O" : glyph.letter.c_str();
    SDL_Surface* drawn = TTF_RenderUTF8_Blended(face.drawing, letter, {255, 255, 255, 255});
    if (!drawn) return result;
    result.width = drawn->w, result.height = drawn->h;
    result.left = std::min(0, left) - outline;
    result.top = -std::max(ascent, top) - outline;
    if (coloured) result.zoom = pixels / TTF_FontHeight(face.drawing);
    result.pixels.resize(size_t(drawn->w) * size_t(drawn->h));
    SDL_ConvertPixels(drawn->w, drawn->h, drawn->format->format, drawn->pixels, drawn->pitch, SDL_PIXELFORMAT_RGBA32,
        result.pixels.data(), drawn->w * 4);
    SDL_FreeSurface(drawn);
    if (!coloured)  // plain white
        for (uint32_t& pixel : result.pixels) pixel = (pixel >> 24) * 0x1010101u;
    return result;
}

FontBook& bindFonts() {
    auto book = std::make_unique<FontBook>();
    auto& bound = *book;
    fonts.bind(std::move(book));
    return bound;
}
