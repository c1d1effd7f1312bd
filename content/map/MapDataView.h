// Maps of mines, for the tools that design them and for the remote-control cabin: each layer has its colour,
// harder rock is darker, ore and chambers are bright, open cells black.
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
    void showMap(const MapData& map); // shows the map as it is now, with cell (0, 0) at the node's position

    void draw(Canvas& canvas) const override;
    std::optional<Rect> extent() const override { return area; }

private:
    Shared<Texture> picture;
    Rect area;
};
