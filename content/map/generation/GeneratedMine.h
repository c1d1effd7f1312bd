// A new mine at each start, for whoever tunes the archetypes: the scene
// content/map/generation/TileDataGenerator.
#pragma once
#include "content/map/MapDataView.h"

class GeneratedMine : public MapDataView {
    NODE(GeneratedMine, MapDataView)
public:
    std::string archetype = "regular-small";
    int seed = 0; // 0: any

    void onReady() override;
};
