// Files that people write: fields by name, lists, numbers and texts. What stands in quotes is a text.
#pragma once
#include "engine/core/TextForm.h"

namespace YAML {
class Node;
}

Value fromYaml(std::string_view text, TextFault* fault = nullptr); // none if anything is wrong with it
Value fromYaml(const YAML::Node& node);
