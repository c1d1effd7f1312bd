// An open place in the rock with something that players can take, feed or use.
//   scene: content/caves/Cave
//   class: DroneCave
//   children:
//     Sprites: { size: [72, 72], ... }             # the pictures; the size gives the cave its cells
//     AlphaMap: { class: Sprite, texture: ..., visible: false } # optional: hides the mine's back wall here
//     AmbSound: { streams: [...] }                 # the ambient sound after the cave was found
#pragma once
#include "content/map/Landmark.h"
#include "systems/data/SaveRecord.h"

class Cave : public Landmark, public Saveable {
    NODE(Cave, Landmark)
public:
    enum State { HIDDEN, REVEALED };
    static std::string sceneOf(std::string_view id); // empty if the game has no such cave

    // ---- places where the cave may lie ----
    std::string biome; // "": anywhere
    int minLayer = 1, maxCount = 1;
    double minRelativeDepth = 0, maxRelativeDepth = 0.8; // as shares of the layers that hold iron
    bool fits(int layer, int layers, std::string_view biomeThere) const;
    virtual void updateUsedTileCoords(); // sets tileCoords to all cells that its picture touches
    Vec2 getPixelSize() const;
    void disableParallax(); // for a still picture without a moving camera

    // ---- in the mine ----
    State currentState = HIDDEN;
    bool isRevealed() const override { return currentState != HIDDEN; }
    void tileRevealed(Vec2i coord) override;
    virtual void onRevealed() { startVoice(); }

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onEnter() override;

protected:
    virtual void startVoice() { sound("AmbSound"); } // also called when a cave that was found is loaded
    void sound(const char* name) const;              // silent while the cave is hidden
    void changed(); // called on the host, which sends the cave's state to all others

private:
    Shared<Material> depth; // shows the cave's pictures only where the mine is open
};
