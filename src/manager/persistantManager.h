#pragma once
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/network.h"
#include "platform/scope.h"
#include "platform/value.h"

struct RemoteFile {
    std::string address;                     // with cdn a path on the content network, "prizes/tv/prize_big@2x.png"
    bool cdn = false;                        // see cdnManager
    bool useRuntimeCache = false;            // a file that was confirmed in this run is taken without asking the server
    bool isPicture = false;                  // anything else that comes, such as an error page, is a failure at once
    int attempts = 1;                        // a second apart, when there is no answer or a bad one
    Millis timeout = 0ms;                    // of each request; 0: the platform's own
    Callback<double, double> progress = {};  // bytes so far, bytes expected
    Callback<> onUnknown = {};               // instead of the failure, when the server says that it has no such file
};

// Who waits for pictures goes on without them after that.
constexpr Millis longestPictureWait = 8s;

struct CachedFile {
    std::string file;                  // full path; the system may have removed the file
    std::string size, modified, eTag;  // as the server told them
};

// Every file that comes from outside passes through here. It is downloaded once and then kept, and asked for again only
// when the server has another one.
class PersistantManager : Scope {
public:
    PersistantManager();
    ~PersistantManager();

    // Calls back once, with the full path or with "" when the file cannot be had; for a file that needs no request
    // before this returns. All who ask for an address at the same time share one download.
    void getPersistentFileASync(const RemoteFile& wanted, Callback<const std::string& /*file*/> done);
    // Pictures of the content network. Done when each has arrived or failed, and after 8 s at the latest.
    void preload(const std::vector<std::string>& paths, Callback<> done);

    // What there is without a request.
    std::optional<CachedFile> getFileFromCacheWithoutOnlineCheck(const std::string& address, bool cdn = false);
    // What the server says about its file; without a size when it cannot be had.
    void getFileHeadInfo(const std::string& address, bool cdn, Callback<const CachedFile&> done);
    std::string getURLFromFile(const std::string& filename);  // from where a stored file came
    bool deletePersistFile(const std::string& address, bool cdn = false);
    Listeners<> whenAwake;  // the system may have emptied the folder while the app slept
    // The last question about a file got no answer. Who cannot go on without a file then waits no longer than 2 s.
    bool isSilent() const { return isSilent_; }

private:
    struct Download;
    using DownloadRef = std::shared_ptr<Download>;
    void begin(const DownloadRef& download);
    void send(HttpCall call, Callback<const HttpReply&> done);
    void ask(const DownloadRef& download);
    void answered(const DownloadRef& download, const HttpReply& head);
    void fetch(const DownloadRef& download, const HttpReply& head);
    void keep(const DownloadRef& download, const std::string& name, const HttpReply& about);
    void failed(const DownloadRef& download, const HttpReply& reply);
    void finish(const DownloadRef& download, const std::string& file, bool isUnknown = false);
    std::string confirmedFile(const std::string& key);

    Value& index();
    void save();
    void removeOrphans();

    Value index_;  // address → {fileSize, fileModified, eTag, filename}, and the number of the last file
    std::set<std::string> confirmed_;
    std::map<std::string, DownloadRef> downloads_;
    Millis heardAt_{0};  // the last word of anybody
    bool isSilent_ = false;
    long saving_ = 0;
    Millis suspendedAt_{0};
};
inline Service<PersistantManager> persistantManager;
