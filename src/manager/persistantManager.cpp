#include "src/manager/persistantManager.h"

#include <algorithm>

#include "platform/address.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/imageSize.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

namespace {
const std::string folder = "persist", indexFile = "persist/persist.info", counter = "fileCounter";
constexpr int mostRedirects = 10;
constexpr Millis longestSilence = 15s, longestAfterSilence = 2s;

std::string lastPart(const std::string& url) {
    std::string path = withoutQuery(url);
    return path.substr(path.rfind('/') + 1);
}

std::string endingOf(const HttpReply& head, const std::string& url) {
    std::string type = head.header("Content-Type"), name = lastPart(url);
    if (type == "image/jpeg") return ".jpg";
    if (type == "image/png") return ".png";
    return name.substr(std::min(name.find('.'), name.size()));
}

// A file that has lost its end, or an error page in its place, has another size than the server names.
bool isWhole(const std::string& file, const HttpReply& about) {
    std::string size = about.header("Content-Length");
    bool isPacked = !about.header("Content-Encoding").empty();
    return fileExists(file) && (size.empty() || isPacked || size == numberText(fileSize(file)));
}

std::string fullPath(const Value& entry) { return files->path(entry["filename"].text(), Folder::temporary); }

std::string keyOf(const std::string& address, bool cdn) {
    return cdn ? cdnManager->createUrlWithoutParam(address) : address;
}

std::string requestAddress(const std::string& address, bool cdn) {
    return cdn ? cdnManager->addCDNFlagToURL(keyOf(address, cdn), address) : address;
}
}  // namespace

struct PersistantManager::Download {
    struct Waiting {
        RemoteFile wanted;
        Callback<const std::string&> done;
    };
    RemoteFile wanted;  // by who asked first
    std::string key, url = {};
    int redirects = 0;
    std::vector<Waiting> waiting = {};

    bool serves(const std::string& file) const {
        constexpr double mostPixels = 16e6;  // a few bytes can claim any number, and each one takes memory
        auto [width, height] = imageSize(file);
        return !wanted.isPicture || (width > 0 && width * height <= mostPixels);
    }
};

PersistantManager::PersistantManager() {
    listen(device->system, [this](SystemEvent event) {
        if (event == SystemEvent::suspend) suspendedAt_ = loop->sinceStart();
        if (event != SystemEvent::resume) return;
        whenAwake();
        if (loop->sinceStart() - suspendedAt_ < 1800s) return;
        confirmed_.clear();
        dataManager->firstvisit = true;
    });
}

PersistantManager::~PersistantManager() {
    if (saving_) saveTable(index_, indexFile, Folder::temporary);
}

// ---- the index

Value& PersistantManager::index() {
    if (index_) return index_;
    index_ = loadTable(indexFile, Folder::temporary);
    if (index_.isRecord())
        removeOrphans();
    else
        index_ = {{counter, 0}};
    return index_;
}

// Replaced files and halves of downloads that the app did not live to see finished.
void PersistantManager::removeOrphans() {
    std::set<std::string> known = {indexFile};
    for (auto& entry : index_.items()) known.insert(entry["filename"].text());
    for (auto& name : listFolder(files->path(folder, Folder::temporary))) {
        if (known.contains(folder + "/" + name)) continue;
        __log("PersistentFile Delete " + name);
        removeFile(files->path(folder + "/" + name, Folder::temporary));
    }
}

// A lobby full of new pictures is one change.
void PersistantManager::save() {
    if (saving_) return;
    saving_ = after(100ms, [this] {
        saving_ = 0;
        saveTable(index_, indexFile, Folder::temporary);
    });
}

std::optional<CachedFile> PersistantManager::getFileFromCacheWithoutOnlineCheck(const std::string& address, bool cdn) {
    Value entry = index()[keyOf(address, cdn)];
    if (!entry) return {};
    return CachedFile{fullPath(entry), entry["fileSize"].text(), entry["fileModified"].text(), entry["eTag"].text()};
}

std::string PersistantManager::getURLFromFile(const std::string& filename) {
    for (auto& [address, entry] : index().fields())
        if (entry["filename"].text() == filename) return address;
    return "";
}

bool PersistantManager::deletePersistFile(const std::string& address, bool cdn) {
    auto cached = getFileFromCacheWithoutOnlineCheck(address, cdn);
    if (!cached) return false;
    std::string reason = fileExists(cached->file) ? removeFile(cached->file) : "";
    if (!reason.empty()) return __log("ERROR deletePersistFile reason " + reason, LOG_ERROR), false;
    index().remove(keyOf(address, cdn));
    confirmed_.erase(keyOf(address, cdn));
    save();
    return true;
}

std::string PersistantManager::confirmedFile(const std::string& key) {
    if (!confirmed_.contains(key)) return "";
    auto cached = getFileFromCacheWithoutOnlineCheck(key);
    if (cached && fileExists(cached->file)) return cached->file;
    confirmed_.clear();  // the system has emptied the folder
    return "";
}

// ---- downloads

void PersistantManager::getPersistentFileASync(const RemoteFile& wanted, Callback<const std::string&> done) {
    std::string key = keyOf(wanted.address, wanted.cdn);
    if (wanted.useRuntimeCache)
        if (auto file = confirmedFile(key); !file.empty()) return done(file);
    auto& download = downloads_[key];
    bool isNew = !download;
    if (isNew) download = std::make_shared<Download>(Download{.wanted = wanted, .key = key});
    download->wanted.attempts = std::max(download->wanted.attempts, wanted.attempts);
    download->waiting.push_back({wanted, done});
    if (isNew) begin(download);
}

void PersistantManager::begin(const DownloadRef& download) {
    download->url = requestAddress(download->wanted.address, download->wanted.cdn);
    download->redirects = 0;
    ask(download);
}

// On a slow line one may wait long for its turn. Nobody waits any more when nothing comes to anybody.
void PersistantManager::send(HttpCall call, Callback<const HttpReply&> done) {
    auto watch = std::make_shared<long>();
    long id = network->send(std::move(call), owned([=, this](const HttpReply& reply) {
        heardAt_ = loop->now();
        cancel(*watch);
        done(reply);
    }));
    *watch = every(5s, [=, this, asked = loop->now()] {
        if (loop->now() - std::max(asked, heardAt_) < longestSilence) return;
        cancel(*watch);
        network->cancel(id);
        done({.failed = true});
    });
}

void PersistantManager::ask(const DownloadRef& download) {
    Millis timeout = download->wanted.timeout;
    if (isSilent_) timeout = std::min(timeout, longestAfterSilence);
    send({.method = "HEAD", .url = download->url, .timeout = timeout, .followRedirects = false},
        [=, this](const HttpReply& head) {
            isSilent_ = head.failed;
            answered(download, head);
        });
}

void PersistantManager::answered(const DownloadRef& download, const HttpReply& head) {
    if (head.failed || head.status == 404) return failed(download, head);
    if (head.status / 100 == 3 && !head.header("Location").empty()) {
        if (++download->redirects > mostRedirects) return failed(download, head);
        download->url = resolveUrl(download->url, head.header("Location"));
        auto file = confirmedFile(download->key);
        return file.empty() ? ask(download) : finish(download, file);
    }
    auto cached = getFileFromCacheWithoutOnlineCheck(download->key);
    if (cached && fileExists(cached->file) && !download->serves(cached->file)) {
        deletePersistFile(download->key);
        cached = {};
    }
    std::string size = head.header("Content-Length"), eTag = head.header("ETag");
    bool same = cached && head.status == 200 && size == cached->size && eTag == cached->eTag;
    if (!same || (size.empty() && eTag.empty()) || !isWhole(cached->file, head)) return fetch(download, head);
    confirmed_.insert(download->key);
    finish(download, cached->file);
}

void PersistantManager::fetch(const DownloadRef& download, const HttpReply& head) {
    makeFolder(files->path(folder, Folder::temporary));  // the system may have emptied it since the last one
    double number = index()[counter].number(0) + 1;
    index().set(counter, number);
    std::string name = folder + "/file" + numberText(number) + endingOf(head, download->url);
    std::string file = files->path(name, Folder::temporary);
    auto progress = owned([=, this](double soFar, double expected) {
        heardAt_ = loop->now();
        for (auto& who : download->waiting) who.wanted.progress(soFar, expected);
    });
    auto arrived = [=, this](const HttpReply& reply) {
        bool tellsSize = !reply.header("Content-Length").empty() || head.status != 200;
        bool hasCome = !reply.failed && reply.status == 200 && isWhole(file, tellsSize ? reply : head);
        if (hasCome && download->serves(file)) return keep(download, name, head.status == 200 ? head : reply);
        removeFile(file);
        if (hasCome) download->wanted.attempts = 1;  // it would be no picture the next time either
        failed(download, reply);
    };
    send({.url = download->url, .timeout = download->wanted.timeout, .file = file, .progress = progress}, arrived);
}

void PersistantManager::keep(const DownloadRef& download, const std::string& name, const HttpReply& about) {
    Value entry = {{"filename", name}};
    for (auto [field, header] :
        {std::pair{"fileSize", "Content-Length"}, {"fileModified", "Last-Modified"}, {"eTag", "ETag"}})
        if (auto text = about.header(header); !text.empty()) entry.set(field, text);
    index().set(download->key, entry);
    save();
    confirmed_.insert(download->key);
    finish(download, fullPath(entry));
}

void PersistantManager::failed(const DownloadRef& download, const HttpReply& reply) {
    apteligentManager->logBreadcrump("Persistent LOAD-Error Response:" + reply.body +
                                     " Http-status:" + numberText(reply.status) + " file:" + lastPart(download->url));
    bool isUnknown = reply.status == 404;
    if (isUnknown && !download->wanted.isPicture) download->wanted.attempts = 1;  // nor will it be there in a second
    if (--download->wanted.attempts > 0) return void(after(1s, [=, this] { begin(download); }));
    finish(download, "", isUnknown);
}

void PersistantManager::finish(const DownloadRef& download, const std::string& file, bool isUnknown) {
    downloads_.erase(download->key);
    for (auto& who : download->waiting) {
        if (isUnknown && who.wanted.onUnknown)
            who.wanted.onUnknown();
        else
            who.done(file);
    }
}

void PersistantManager::preload(const std::vector<std::string>& paths, Callback<> done) {
    if (paths.empty()) return done();
    auto left = std::make_shared<size_t>(paths.size());
    auto waiting = std::make_shared<Callback<>>(std::move(done));
    auto goOn = [=] { std::exchange(*waiting, {})(); };
    after(longestPictureWait, goOn);
    for (auto& path : paths)
        getPersistentFileASync({.address = path, .cdn = true, .isPicture = true}, [=](const std::string& file) {
            if (file.empty()) __w("Failed to load image " + path);
            if (--*left == 0) goOn();
        });
}

void PersistantManager::getFileHeadInfo(const std::string& address, bool cdn, Callback<const CachedFile&> done) {
    send({.method = "HEAD", .url = requestAddress(address, cdn)}, [=](const HttpReply& head) {
        if (head.failed || head.status != 200) return done({});
        done({"", head.header("Content-Length"), head.header("Last-Modified"), head.header("ETag")});
    });
}
