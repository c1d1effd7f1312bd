// The sheets of a tile grid by their source number (see TileLayers::Tile).
//   cell: 24
//   sources: { 0: content/map/rocks/rock0, 5: content/map/rocks/rock5 }
#pragma once
#include "engine/render/Sheet.h"
#include <map>

struct TileSet {
    double cell = 24; // side of a cell in pixels; larger tiles reach beyond it on all sides
    std::map<int, Shared<Sheet>> sources; // a source without a sheet isn't drawn

    static Shared<TileSet> load(std::string_view path);
    static Shared<TileSet> fromValue(const Value& value); // the path of a file, or its fields
};
