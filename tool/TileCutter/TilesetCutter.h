// Cuts the sheet of ore borders into tiles: with space around them, with edges that are repeated outwards,
// and with lines between them.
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
