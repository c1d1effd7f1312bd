// Makes three copies of the sheet of ore borders: with space between the tiles, with the edge of each tile
// repeated outwards, and with lines between the tiles.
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
