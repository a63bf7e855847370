#pragma once
#include <string>

#include "platform/callback.h"
#include "platform/scope.h"
#include "platform/value.h"

// Where the files of the content network are. A file that changes there gets another tag and thereby another address.
class CdnManager : Scope {
public:
    CdnManager();

    std::string createUrlWithoutParam(const std::string& path) const;  // the same as long as the network stays
    std::string addCDNFlagToURL(const std::string& address, const std::string& path) const;

    std::string createUrlWithParamFromRelativePath(const std::string& path) const {
        return addCDNFlagToURL(createUrlWithoutParam(path), path);
    }

    // Takes over what an answer of the service says in `cv`. Done when the tags have been read, or those held serve on.
    void onSuccessCDNInformation(const Value& answer, Callback<> done = {});

private:
    void readTags(const std::string& file);

    std::string base_, startTime_, checksum_;
    Value tags_;        // path with the network's folder → tag
    size_t print_ = 0;  // of the file that was read last
};
inline Service<CdnManager> cdnManager;
