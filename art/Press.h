// Turns recipes into files: <sheet>.png in index colours and, for what has animations or a grid,
// <sheet>.json:
//
//     { "frame": [32, 32], "columns": 5,
//       "animations": { "walk": { "first": 0, "count": 8, "fps": 12, "loop": true } } }
//
// Frame i lies at ((i % columns) * width, (i / columns) * height). A picture without a table is one frame.
#pragma once
#include "art/Album.h"
#include "art/palettes/Palettes.h"
#include <filesystem>
#include <map>

using Bytes = std::vector<uint8_t>;
using Files = std::map<std::string, Bytes>; // contents by path

// Runs the jobs 0 to count - 1 on all cores.
void inParallel(size_t count, const std::function<void(size_t)>& job);

Bytes png(const std::vector<uint8_t>& rgba, int width, int height);

// Paints all pictures into the folder. A recipe is painted only once for the same object files, its own and
// the painter's: after that the cache has its pictures, also for other working copies.
void paintAll(const std::filesystem::path& folder, const std::vector<std::filesystem::path>& objects);
