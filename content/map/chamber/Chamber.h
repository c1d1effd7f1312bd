// What lies buried in the rock and opens once it has been dug out: gadgets, power cores, the relic. While
// some of its cells still stand, dark rock covers that part of it.
//   class: GadgetChamber
//   groups: [chamber, saveable]
//   drop_type: gadget                       # what it puts into the hands of who uses it
//   coverCells: [[0, 0], [0, 1], [1, 1]]
//   children:
//     TileCover: { class: TilePicture, tiles: content/map/rocks/rocks }
//     Usable: ...
//     GizmoSpawn: ...                       # where that find appears
//     Synchronizer: { class: StateSynchronizer, target_connection_states: [LEVEL_STAGE_SYNC] }
// Each peer digs and opens its own copy; a use goes through the host.
#pragma once
#include "content/map/Landmark.h"
#include "content/shared/SharedUse.h"
#include "systems/data/SaveRecord.h"

class AmbienceFade;
class AnimatedSprite;
class TilePicture;

class Chamber : public Landmark, public TileDestroyedListener, public SharedUse, public Saveable {
    NODE(Chamber, Landmark)
public:
    enum State { HIDDEN, REVEALED, OPENING, OPEN, EMPTY }; // the numbers stand in saves and packets

    std::string drop_type, type = "chamber";
    std::vector<Vec2i> coverCells;

    State currentState = HIDDEN;

    virtual void setContent(const std::string& /*key*/) {}  // its key in the placements
    virtual int getTileType() const { return TILE_GADGET; } // what its cells are in the grid
    Vec2 getCenter() const { return usePoint; }             // where it is used, from its own corner
    void open();                                            // once, after it was found

    // The rock that still covers its cells, by the source of their pictures; none once it opens.
    using Cover = std::map<Vec2i, int>;
    Cover cover() const;
    void restore(const Cover& cover); // looks as its state wants it

    void place(Vec2i at) override;
    bool isRevealed() const override { return currentState != HIDDEN; }
    void tileRevealed(Vec2i cell) override;
    void tileDestroyed(Vec2i cell) override;
    bool canUse(Tarrow*, int) const override { return currentState == OPEN; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

protected:
    // ---- moments of a kind, each once and with its sounds ----
    virtual void onRevealed() {}
    virtual void onExcavated() {} // found, and the last of its cells is dug
    virtual void onOpening() {}
    virtual void onUsed() {}
    virtual void showState() {} // looks as its state wants it, at once and silently

    Map* map() const { return ancestor<Map>(); }
    bool isExcavated() const; // nothing covers it
    void playSound(const char* name);
    void stinger(const std::string& name); // in the voice of the nearest Tarrow
    static void showLastFrame(AnimatedSprite& sprite, const char* animation);
    Weak<AmbienceFade> ambience; // heard while a player of this machine is near

private:
    void takeLight();
    void showWhole(); // no rock hides any of it
    void report(const char* status) const;
    void trimCover();

    Weak<TilePicture> tileCover; // gone once it opens
    Shared<Material> look, dark; // of its own pictures and of the cover
    Vec2 usePoint;
};
