#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

enum class Folder {
    resources,  // what the app was shipped with, read only
    documents,  // kept
    temporary,  // survives restarts, but the system may empty it
    caches,
};

class Files {
public:
    struct Places {
        std::string resources, documents, temporary, caches;
    };
    explicit Files(Places places);
    // The full path; of a resource that is missing: nothing.
    std::string path(const std::string& name, Folder folder) const;

private:
    Places places_;
};
inline Service<Files> files;

std::optional<std::string> readFile(const std::string& path);
// Written under a temporary name first, then renamed: a reader finds the old file or the new one, never half a file.
bool writeFile(const std::string& path, std::string_view bytes);
bool writePrivateFile(const std::string& path, std::string_view bytes);  // that nobody else of this machine can read
// Makes room where the old file can't be read: it stays beside the new one, for who can still save something of it.
// Gives its new name.
std::string setAside(const std::string& path);
bool fileExists(const std::string& path);
double fileSize(const std::string& path);  // in bytes, 0 when there is none
std::vector<std::string> listFolder(const std::string& path);
bool makeFolder(const std::string& path);         // with all above it
std::string removeFile(const std::string& path);  // also an empty folder; gives the reason of a failure, or ""
std::string removeFolderTree(const std::string& path);

// Tables are kept as JSON. Missing or unreadable loads as absent. An unreadable document is set aside when it is saved
// anew.
Value loadTable(const std::string& name, Folder folder);
bool saveTable(const Value& table, const std::string& name, Folder folder);

struct Unzipped {
    bool failed = false;
    std::vector<std::string> entries;  // as stored, folders end in "/"
};
// Unpacks in a worker and answers in the loop. Without a list everything, with an empty one nothing. Files there are
// overwritten; absolute names, names with "..", and links are left out.
void unzip(const std::string& archive, const std::string& destination, Callback<const Unzipped&> done,
    std::optional<std::vector<std::string>> entries = {});

// Passwords and tokens, kept where only this app and this user can read them.
class Secrets {
public:
    virtual ~Secrets() = default;
    virtual void set(const std::string& name, const std::string& secret) = 0;
    virtual std::optional<std::string> get(const std::string& name) = 0;
    virtual void remove(const std::string& name) = 0;
};
inline Service<Secrets> secrets;

// Gone with the app: for tests.
class MemorySecrets : public Secrets {
    std::map<std::string, std::string> known_;

public:
    void set(const std::string& name, const std::string& secret) override { known_[name] = secret; }
    std::optional<std::string> get(const std::string& name) override {
        auto found = known_.find(name);
        return found == known_.end() ? std::nullopt : std::optional(found->second);
    }
    void remove(const std::string& name) override { known_.erase(name); }
};
