// Reads .yaml files, the form of scenes and game data. A value in quotes is always a text.
#pragma once
#include "engine/core/TextForm.h"

namespace YAML {
class Node;
}

Value fromYaml(std::string_view text, TextFault* fault = nullptr); // none if the text has any fault
Value fromYaml(const YAML::Node& node);
std::string toYaml(const Value& value); // a text of one line
