#include "platform/files.h"

#include <fcntl.h>
#include <unistd.h>
#include <zip.h>

#include <cstring>
#include <filesystem>
#include <fstream>

#include "platform/loop.h"

namespace fs = std::filesystem;

namespace {
fs::path native(const std::string& path) { return fs::path(std::u8string(path.begin(), path.end())); }
}  // namespace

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

std::string setAside(const std::string& path) {
    std::string aside = path + ".damaged";
    for (int i = 2; fileExists(aside); ++i) aside = path + ".damaged" + std::to_string(i);
    return putInPlace(path, aside) ? aside : "";
}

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
    auto path = files->path(name, folder);
    if (folder == Folder::documents && fileSize(path) > 0 && !loadTable(name, folder)) setAside(path);
    return writeFile(path, table.json());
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
