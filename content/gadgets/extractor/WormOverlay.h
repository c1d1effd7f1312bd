// Worms that an extractor has set on a tile. While they work they pass through it and peek out by turns.
#pragma once
#include "content/map/tile/TileOverlay.h"
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"

class AnimatedSprite;

class WormOverlay : public Node2D, public TileOverlay {
    NODE(WormOverlay, Node2D)
public:
    bool playing = false;
    void play() override;
    void stop() { playing = false; } // once the present turn is over
    void removeFromTile() override;
    void keep(SaveRecord& save) override;
    void onReady() override;

private:
    void turnOver(size_t slot);
    void perform(size_t slot, std::string_view turn);
    double pace() const;

    Random dice;
    std::vector<AnimatedSprite*> worms; // by the way that each takes through the tile
};
