#pragma once
#include "service/service.h"

namespace service {

// Files: the content network with its packages, texts, drawn player pictures and the pages of web views.
class Content {
public:
    explicit Content(std::string folder) : folder_(std::move(folder)) {}
    GameService::HttpAnswer answer(const std::string& method, const std::string& path);
    std::string tag() const;  // changes when any file of the content network has changed

private:
    GameService::HttpAnswer package(const std::string& method, const std::map<std::string, std::string>& files);

    std::string folder_;
    struct Package {
        std::string tag, zip;
    };
    std::map<std::string, Package> packages_;
};

GameService::HttpAnswer fileAnswer(
    const std::string& method, const std::string& type, const std::string& tag, const std::string& body);

}  // namespace service
