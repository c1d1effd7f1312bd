// A grid to look at while mines are designed: layers by colour, harder rock darker, ore and chambers bright,
// open cells black.
#pragma once
#include "engine/render/Drawn.h"
#include "game/mine/MapData.h"

struct MineLayers {
    bool ore = true, biomes = true, hardness = true;
};
Image pictureOf(const MapData& map, int pixelsPerCell = 1, MineLayers shown = {});

class MapDataView : public Drawn {
    NODE(MapDataView, Drawn)
public:
    void showMap(const MapData& map); // as it is now; cell (0, 0) begins at the node's place

    void draw(Canvas& canvas) const override;
    std::optional<Rect> extent() const override { return area; }

private:
    Shared<Texture> picture;
    Rect area;
};
