// Takes the sheet of ore borders apart: tiles with room around them, with edges that run on, and with lines
// between them.
#pragma once
#include "engine/render/Image.h"
#include "tool/shared/Tool.h"

class TilesetCutter : public Tool {
    NODE(TilesetCutter, Tool)
public:
    static constexpr int border = 8;
    struct Sheets {
        Image spaced, extruded, separated;
    };
    static Sheets cut(const Image& sheet);
    void onReady() override;
};
