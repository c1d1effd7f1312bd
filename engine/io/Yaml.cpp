#include "engine/io/Yaml.h"
#include <yaml-cpp/yaml.h>

Value fromYaml(std::string_view text, TextFault* fault) {
    try {
        return fromYaml(YAML::Load(std::string(text)));
    } catch (const YAML::Exception& e) {
        if (fault) *fault = {1, e.mark.line + 1, e.msg};
        return {};
    }
}

Value fromYaml(const YAML::Node& node) {
    if (node.IsSequence()) {
        List list;
        for (auto entry : node) list.push(fromYaml(entry));
        return list;
    }
    if (node.IsMap()) {
        Dict dict;
        for (auto entry : node) dict.set(fromYaml(entry.first), fromYaml(entry.second));
        return dict;
    }
    if (!node.IsScalar()) return {};
    const std::string& text = node.Scalar();
    if (node.Tag() == "!") return text; // in quotes
    if (text == "true" || text == "false") return text == "true";
    if (auto number = fromText(text); number && number->isNumber()) return *number;
    return text;
}
