// Which painted sheet each source of a tile grid shows, its tiles by column and row.
//   cell: 24
//   sources: { 0: content/map/rock/soft, 5: content/map/rock/border }
#pragma once
#include "engine/render/Sheet.h"
#include <map>

struct TileSet {
    double cell = 24;                     // the side of a cell; larger tiles stick out evenly
    std::map<int, Shared<Sheet>> sources; // one without a picture is mere data

    static Shared<TileSet> load(std::string_view path);
    static Shared<TileSet> fromValue(const Value& value); // a path, or the fields themselves
};
