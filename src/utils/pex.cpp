#include "src/utils/pex.h"

#include <cctype>
#include <regex>
#include <stdexcept>

#include "platform/files.h"

namespace {
// <speed value="120"/>, <gravity x="0" y="-9.8"/>, <startColor red="1" green="0.5"/>
void readTag(const std::string& tag, const std::string& attributes, Value& emitter) {
    static const std::regex word("[A-Za-z0-9.-]+");
    for (std::sregex_iterator at(attributes.begin(), attributes.end(), word), end; at != end; ++at) {
        std::string name = at->str();
        if (++at == end) return;
        if (name == "data") continue;
        if (name == "value") name = "";
        if (name != "x" && name != "y") name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
        emitter.set(tag + name, Value(at->str()).number());
    }
}

Value nameIn(const std::string& attributes) {
    constexpr std::string_view name = "name=\"";
    size_t at = attributes.find(name);
    if (at == attributes.npos) return {};
    at += name.size();
    return attributes.substr(at, attributes.find('"', at) - at);
}
}  // namespace

Value loadPex(const std::string& file, const std::string& texture) {
    auto text = readFile(files->path(file, Folder::resources));
    if (!text) throw std::runtime_error(file + " not found");
    Value emitter = Value::record();
    // By hand: a tag may hold a whole picture, and std::regex goes a level deeper for each letter.
    for (size_t end = 0, at; (at = text->find('<', end)) != text->npos;) {
        end = std::min(text->find('>', at), text->size());
        size_t space = std::min(text->find_first_of(" \t\r\n/>", at + 1), end);
        std::string name = text->substr(at + 1, space - at - 1), attributes = text->substr(space, end - space);
        if (name == "texture")
            emitter.set("textureName", nameIn(attributes));
        else if (name != "particleEmitterConfig" && !name.empty() && name[0] != '?' && name[0] != '!')
            readTag(name, attributes, emitter);
    }
    if (emitter["particleLifeSpan"] == 0) emitter.set("particleLifeSpan", 1);
    emitter.set("particleLifespan", emitter["particleLifeSpan"]);
    emitter.set("textureFileName", texture.empty() ? emitter["textureName"] : Value(texture));
    return emitter;
}
