#include <crypt.h>
#include <glib.h>
#include <sys/random.h>

#include <stdexcept>

#include "service/world.h"

namespace service {

namespace {
// The system hashes no longer ones.
std::string phraseOf(const std::string& password) {
    return password.size() < CRYPT_MAX_PASSPHRASE_SIZE ? password : digest(password);
}
}  // namespace

std::string hashPassword(const std::string& password, unsigned long cost) {
    crypt_data work{};
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    auto* hash = crypt_gensalt_rn(nullptr, cost, nullptr, 0, salt, sizeof salt)
                     ? crypt_rn(phraseOf(password).c_str(), salt, &work, sizeof work)
                     : nullptr;
    if (!hash) throw std::runtime_error("The system cannot hash passwords");
    return hash;
}

bool isPassword(const std::string& password, const std::string& hash) {
    if (hash.empty()) return false;
    crypt_data work{};
    auto* again = crypt_rn(phraseOf(password).c_str(), hash.c_str(), &work, sizeof work);
    return again && hash == again;
}

std::string randomToken() {
    static constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-";
    unsigned char bytes[32];
    if (getrandom(bytes, sizeof bytes, 0) != sizeof bytes) throw std::runtime_error("No random numbers");
    std::string token;
    for (auto byte : bytes) token += letters[byte % 64];
    return token;
}

std::string digest(const std::string& token) {
    char* text = g_compute_checksum_for_data(G_CHECKSUM_SHA256, (const guchar*)token.data(), token.size());
    std::string result = text;
    g_free(text);
    return result;
}

}  // namespace service
