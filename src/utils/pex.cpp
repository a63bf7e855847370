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
}  // namespace

Value loadPex(const std::string& file, const std::string& texture) {
    auto text = readFile(files->path(file, Folder::resources));
    if (!text) throw std::runtime_error(file + " not found");
    Value emitter = Value::record();
    static const std::regex tag("<([A-Za-z0-9:]+)([^>]*)>"), textureName("name=\"([^\"]*)\"");
    for (std::sregex_iterator at(text->begin(), text->end(), tag), end; at != end; ++at) {
        std::string name = (*at)[1], attributes = (*at)[2];
        std::smatch found;
        if (name == "texture" && std::regex_search(attributes, found, textureName))
            emitter.set("textureName", found[1].str());
        else if (name != "texture" && name != "particleEmitterConfig")
            readTag(name, attributes, emitter);
    }
    if (emitter["particleLifeSpan"] == 0) emitter.set("particleLifeSpan", 1);
    emitter.set("particleLifespan", emitter["particleLifeSpan"]);
    emitter.set("textureFileName", texture.empty() ? emitter["textureName"] : Value(texture));
    return emitter;
}
