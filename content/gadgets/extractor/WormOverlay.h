// Worms that an extractor has sent into a tile. While they work, they crawl through it and peek out in turn.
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
    void stop() { playing = false; } // the worms finish their present turn
    void removeFromTile() override;
    void keep(SaveRecord& save) override;
    void onReady() override;

private:
    void turnOver(size_t slot);
    void perform(size_t slot, std::string_view turn);
    double pace() const;

    Random dice;
    std::vector<AnimatedSprite*> worms; // each crawls along a way of its own
};
