#include "platform/imageSize.h"

#include <array>
#include <cmath>
#include <cstring>
#include <fstream>
#include <sstream>
#include <string_view>

namespace {
struct Header {
    std::array<unsigned char, 32> bytes{};
    unsigned operator[](size_t i) const { return bytes[i]; }
    unsigned big(size_t at, int count) const {
        unsigned n = 0;
        for (int i = 0; i < count; ++i) n = n << 8 | bytes[at + size_t(i)];
        return n;
    }
    unsigned little(size_t at, int count) const {
        unsigned n = 0;
        for (int i = count; i-- > 0;) n = n << 8 | bytes[at + size_t(i)];
        return n;
    }
    bool starts(std::string_view magic) const { return !std::memcmp(bytes.data(), magic.data(), magic.size()); }
};

// The frame header lies behind any number of other segments. More 0xff may stand before each, and some marks stand
// alone.
PixelSize jpegSize(std::istream& in) {
    in.seekg(2);
    while (in.get() == 0xff) {
        int kind = 0xff;
        while (kind == 0xff) kind = in.get();
        if (kind == 1 || (kind >= 0xd0 && kind <= 0xd7)) continue;
        unsigned char segment[7];
        if (!in.read(reinterpret_cast<char*>(segment), 2)) break;
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc) {
            if (!in.read(reinterpret_cast<char*>(segment), 5)) break;
            return {double(segment[3] << 8 | segment[4]), double(segment[1] << 8 | segment[2])};
        }
        in.seekg((segment[0] << 8 | segment[1]) - 2, std::ios::cur);
    }
    return {};
}

PixelSize webpSize(const Header& head) {
    auto side = [&](size_t at, int bytes, unsigned mask) { return double(head.little(at, bytes) & mask); };
    std::string_view kind(reinterpret_cast<const char*>(head.bytes.data()) + 12, 4);
    if (kind == "VP8 ") return {side(26, 2, 0x3fff), side(28, 2, 0x3fff)};
    if (kind == "VP8L") return {side(21, 2, 0x3fff) + 1, double(head.little(21, 4) >> 14 & 0x3fff) + 1};
    constexpr unsigned isAnimated = 2;  // those cannot be drawn
    if (kind != "VP8X" || head[20] & isAnimated) return {};
    return {side(24, 3, ~0u) + 1, side(27, 3, ~0u) + 1};
}

PixelSize tiffSize(std::istream& in, const Header& head) {
    bool little = head.starts("II");
    auto number = [&](const unsigned char* at, int count) {
        unsigned n = 0;
        for (int i = 0; i < count; ++i) n = n << 8 | at[little ? count - 1 - i : i];
        return n;
    };
    in.seekg(number(head.bytes.data() + 4, 4));
    unsigned char count[2], entry[12];
    if (!in.read(reinterpret_cast<char*>(count), 2)) return {};
    PixelSize size;
    for (unsigned i = number(count, 2); i-- > 0 && in.read(reinterpret_cast<char*>(entry), 12);) {
        unsigned tag = number(entry, 2), value = number(entry + 8, number(entry + 2, 2) == 3 ? 2 : 4);
        if (tag == 256) size.width = value;
        if (tag == 257) size.height = value;
    }
    return size;
}

PixelSize measure(std::istream& in) {
    Header head;
    in.read(reinterpret_cast<char*>(head.bytes.data()), std::streamsize(head.bytes.size()));
    if (in.gcount() < 26) return {};
    in.clear();
    if (head.starts("\x89PNG\r\n\x1a\n")) return {double(head.big(16, 4)), double(head.big(20, 4))};
    if (head.starts("GIF8")) return {double(head.little(6, 2)), double(head.little(8, 2))};
    if (head.starts("RIFF") && head.big(8, 4) == 0x57454250) return webpSize(head);  // "WEBP"
    if (head.starts("BM")) return {double(head.little(18, 4)), std::abs(double(int(head.little(22, 4))))};
    if (head.starts("\xff\xd8")) return jpegSize(in);
    if (head.starts("II*") || head.starts("MM")) return tiffSize(in, head);
    return {};
}
}  // namespace

PixelSize imageSize(const std::string& path) {
    std::ifstream in(path, std::ios::binary);
    return measure(in);
}

PixelSize imageSizeOf(const std::string& picture) {
    std::istringstream in(picture);
    return measure(in);
}
