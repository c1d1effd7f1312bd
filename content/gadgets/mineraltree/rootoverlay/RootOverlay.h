// A root of the mineral tree that runs through a tile.
#pragma once
#include "content/map/tile/TileOverlay.h"
#include "engine/scene/Node2D.h"

class RootOverlay : public Node2D, public TileOverlay {
    NODE(RootOverlay, Node2D)
public:
    void onReady() override;
};
