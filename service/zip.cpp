#include "service/zip.h"

#include <zip.h>

namespace service {

// Pictures are packed already, so they are only put together.
std::string makeZip(const std::map<std::string, std::string>& files) {
    auto* buffer = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(buffer);
    auto* archive = zip_open_from_source(buffer, ZIP_TRUNCATE, nullptr);
    for (auto& [name, place] : files) {
        auto entry = zip_file_add(archive, name.c_str(), zip_source_file(archive, place.c_str(), 0, -1), 0);
        if (entry >= 0) zip_set_file_compression(archive, zip_uint64_t(entry), ZIP_CM_STORE, 0);
    }
    std::string zip;
    if (zip_close(archive) == 0 && zip_source_open(buffer) == 0) {
        zip_stat_t info;
        zip_source_stat(buffer, &info);
        zip.resize(info.size);
        zip_source_read(buffer, zip.data(), zip.size());
        zip_source_close(buffer);
    }
    zip_source_free(buffer);
    return zip;
}

}  // namespace service
