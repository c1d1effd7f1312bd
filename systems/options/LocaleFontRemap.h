// Replaces the interface's fonts for languages whose letters they lack. One font replaces both of them, so
// that a line never mixes two styles; sizes and all other settings stay.
#pragma once
#include "engine/scene/Node.h"

class LocaleFontRemap : public Node {
    NODE(LocaleFontRemap, Node)
public:
    void remap_fonts_to_language(std::string_view new_language_code);
};
