// Mycelium on a tile: it makes the rock tough, heals it after each wave, and lets mushrooms grow into the
// open cells beside it. A player who eats one digs and moves faster for a while.
#pragma once
#include "content/map/tile/TileOverlay.h"
#include "content/shared/SharedUse.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Task.h"

class Body;

class MyzelOverlay : public Node2D, public TileOverlay, public SharedUse {
    NODE(MyzelOverlay, Node2D)
public:
    bool hasMushroom = false;
    Vec2i direction;     // from the tile to the cell in which the mushroom stands
    double cooldown = 0; // seconds until the next mushroom

    bool canUse(Tarrow*, int) const override { return hasMushroom; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setMushroomAutoPickup(bool on);
    void waveChanged(bool isPresent, bool wasPresent);
    void grow();
    void showMushroom();
    void appear();
    Task puff();
    void touched(Body* body);
    void feed(Tarrow& tarrow) const;
    double value(std::string_view key) const;

    int crop = 0; // number of the present mushroom; tasks of older mushrooms end
};
