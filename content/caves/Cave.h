// An open place in the rock with something in it: to take, to bring something to, to use.
//   class: MushroomCave
//   groups: [cave, saveable]
//   children:
//     Sprites: { class: Sprite, texture: ... }     # how large it is
//     AlphaMap: ...                                # what of the rock behind is cut out
#pragma once
#include "content/map/Landmark.h"
#include "systems/data/SaveRecord.h"

class Cave : public Landmark, public Saveable {
    NODE(Cave, Landmark)
public:
    enum State { HIDDEN, REVEALED };
    static std::string sceneOf(std::string_view id); // empty if the game has no such cave

    // ---- where it may lie ----
    std::string biome; // "": anywhere
    int minLayer = 1, maxCount = 1;
    double minRelativeDepth = 0, maxRelativeDepth = 0.8; // of all layers that hold iron
    bool fits(int layer, int layers, std::string_view biomeThere) const;
    virtual void updateUsedTileCoords(); // all cells that its picture touches
    Vec2 getPixelSize() const;

    // ---- in the mine ----
    State currentState = HIDDEN;
    bool isRevealed() const override { return currentState != HIDDEN; }
    void tileRevealed(Vec2i coord) override;
    virtual void onRevealed() {}
    virtual void showEmpty() {} // what it held was taken before

    void keep(SaveRecord& save) override;
    void onEnter() override;
};
