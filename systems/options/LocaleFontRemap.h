// Replaces the interface's fonts "main" and "small" for languages whose letters they lack. The same font
// replaces both, so that a line never mixes two styles. Sizes and all other settings stay.
#pragma once
#include "engine/scene/Node.h"

class LocaleFontRemap : public Node {
    NODE(LocaleFontRemap, Node)
public:
    void remapFontsToLanguage(std::string_view newLanguageCode);
};
