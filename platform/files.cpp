#include "platform/files.h"

#include <fcntl.h>
#include <unistd.h>
#include <zip.h>

#include <array>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unordered_map>

#include "platform/loop.h"

namespace fs = std::filesystem;

namespace {
fs::path native(const std::string& path) { return fs::path(std::u8string(path.begin(), path.end())); }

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

// The frame header lies behind any number of other segments.
PixelSize jpegSize(std::istream& in) {
    in.seekg(2);
    unsigned char segment[9];
    while (in.read(reinterpret_cast<char*>(segment), 4) && segment[0] == 0xff) {
        int kind = segment[1], length = segment[2] << 8 | segment[3];
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc) {
            if (!in.read(reinterpret_cast<char*>(segment), 5)) break;
            return {double(segment[3] << 8 | segment[4]), double(segment[1] << 8 | segment[2])};
        }
        in.seekg(length - 2, std::ios::cur);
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
    std::ifstream in(native(path), std::ios::binary);
    return measure(in);
}

PixelSize imageSizeOf(const std::string& picture) {
    std::istringstream in(picture);
    return measure(in);
}

Files::Files(Places places) : places_(std::move(places)) {
    for (auto* writable : {&places_.documents, &places_.temporary, &places_.caches}) makeFolder(*writable);
}

std::string Files::path(const std::string& name, Folder folder) const {
    const std::string* places[] = {&places_.resources, &places_.documents, &places_.temporary, &places_.caches};
    std::string full = *places[int(folder)] + "/" + name;
    return folder == Folder::resources && !fileExists(full) ? "" : full;
}

std::optional<std::string> readFile(const std::string& path) {
    std::error_code error;
    if (!fs::is_regular_file(native(path), error)) return {};
    std::ifstream in(native(path), std::ios::binary);
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

namespace {
bool putInPlace(const std::string& half, const std::string& path) {
    std::error_code error;
    fs::rename(native(half), native(path), error);
    return !error;
}

bool write(const std::string& path, std::string_view bytes, mode_t rights) {
    std::string half = path + ".part";
    removeFile(half);
    ::close(::open(half.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rights));
    {
        std::ofstream out(native(half), std::ios::binary);
        out.write(bytes.data(), std::streamsize(bytes.size()));
        if (!out.flush()) return removeFile(half), false;
    }
    return putInPlace(half, path);
}
}  // namespace

bool writeFile(const std::string& path, std::string_view bytes) { return write(path, bytes, 0666); }
bool writePrivateFile(const std::string& path, std::string_view bytes) { return write(path, bytes, 0600); }

bool fileExists(const std::string& path) {
    std::error_code error;
    return !path.empty() && fs::exists(native(path), error);
}

double fileSize(const std::string& path) {
    std::error_code error;
    auto size = fs::file_size(native(path), error);
    return error ? 0 : double(size);
}

std::vector<std::string> listFolder(const std::string& path) {
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(native(path), error)) names.push_back(entry.path().filename().string());
    return names;
}

bool makeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(native(path), error);
    return fs::is_directory(native(path), error);
}

std::string removeFile(const std::string& path) {
    std::error_code error;
    if (!fs::remove(native(path), error) && !error) return path + ": No such file or directory";
    return error ? path + ": " + error.message() : "";
}

std::string removeFolderTree(const std::string& path) {
    std::error_code error;
    fs::remove_all(native(path), error);
    return error ? path + ": " + error.message() : "";
}

Value loadTable(const std::string& name, Folder folder) {
    auto text = readFile(files->path(name, folder));
    return text ? Value::parse(*text) : Value();
}

bool saveTable(const Value& table, const std::string& name, Folder folder) {
    return writeFile(files->path(name, folder), table.json());
}

namespace {
bool isSafeEntry(zip_t* archive, zip_uint64_t index, const std::string& name) {
    if (name.empty() || name.starts_with('/') || name.find('\\') != name.npos) return false;
    for (auto& part : fs::path(name))
        if (part == "..") return false;
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
    bool isLink = system == ZIP_OPSYS_UNIX && (attributes >> 16 & 0170000) == 0120000;
    return !isLink;
}

bool unpackEntry(zip_t* archive, zip_uint64_t index, const std::string& target) {
    makeFolder(fs::path(target).parent_path());
    zip_file_t* entry = zip_fopen_index(archive, index, 0);
    if (!entry) return false;
    std::string half = target + ".part";
    std::ofstream out(native(half), std::ios::binary);
    std::array<char, 65536> buffer;
    zip_int64_t read = 0;
    while ((read = zip_fread(entry, buffer.data(), buffer.size())) > 0) out.write(buffer.data(), read);
    bool checked = zip_fclose(entry) == 0;
    out.close();
    return read == 0 && checked && out ? putInPlace(half, target) : (removeFile(half), false);
}

Unzipped unpack(const std::string& file, const std::string& destination,
    const std::optional<std::vector<std::string>>& wanted, const std::function<bool()>& isOver) {
    zip_t* archive = zip_open(file.c_str(), ZIP_RDONLY, nullptr);
    if (!archive) return {.failed = true};
    Unzipped result;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
        if (isOver()) {
            result.failed = true;
            break;
        }
        const char* raw = zip_get_name(archive, zip_uint64_t(i), 0);
        std::string name = raw ? raw : "";
        if (wanted && std::find(wanted->begin(), wanted->end(), name) == wanted->end()) continue;
        if (!isSafeEntry(archive, zip_uint64_t(i), name)) continue;
        std::string target = destination + "/" + name;
        bool done = name.ends_with('/') ? makeFolder(target) : unpackEntry(archive, zip_uint64_t(i), target);
        if (!done) result.failed = true;
        result.entries.push_back(name);
    }
    zip_discard(archive);
    return result;
}
}  // namespace

void unzip(const std::string& archive, const std::string& destination, Callback<const Unzipped&> done,
    std::optional<std::vector<std::string>> entries) {
    loop->employ([=](const std::function<bool()>& isOver) {
        auto result = unpack(archive, destination, entries, isOver);
        return Callback<>([=] { done(result); });
    });
}
