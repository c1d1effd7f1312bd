// Some languages are written in letters that the interface's two fonts lack. A font of their own then takes
// the place of both, so that a line doesn't mix two hands; sizes and all other settings stay.
#pragma once
#include "engine/scene/Node.h"

class LocaleFontRemap : public Node {
    NODE(LocaleFontRemap, Node)
public:
    void remap_fonts_to_language(std::string_view new_language_code);
};
