// A chamber in the rock, for a gadget, a power core, the relic, one of its switches or a gift. It can open
// once it has been dug out. Until then, dark rock covers its cells.
//   class: GadgetChamber
//   groups: [chamber, saveable]
//   drop_type: gadget                       # the drop for the player who uses it
//   coverCells: [[0, 0], [0, 1], [1, 1]]
//   children:
//     TileCover: { class: TilePicture, tiles: content/map/rocks/rocks }
//     Usable: ...
//     GizmoSpawn: ...                       # where that drop appears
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
    enum State { HIDDEN, REVEALED, OPENING, OPEN, EMPTY }; // saves and packets contain these numbers

    std::string dropType, type = "chamber";
    std::vector<Vec2i> coverCells;

    State currentState = HIDDEN;

    virtual void setContent(const std::string& /*key*/) {}  // `key` is its key in Map::chamberPlacements
    virtual int getTileType() const { return TILE_GADGET; } // the type of its cells in the grid
    Vec2 getCenter() const { return usePoint; } // the place where it is used, relative to the chamber
    void open();                                // opens it once; only after it was found

    // The cells that rock still covers, each with the number of its picture. Empty once the chamber opens.
    using Cover = std::map<Vec2i, int>;
    Cover cover() const;
    void restore(const Cover& cover); // sets the cover, and shows the chamber in its present state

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
    // ---- events for derived classes, which may play sounds ----
    virtual void onRevealed() {}
    virtual void onExcavated() {} // the chamber was found, and its last cell has been dug out
    virtual void onOpening() {}
    virtual void onUsed() {}
    virtual void showState() {} // shows the present state at once, without sounds

    Map* map() const { return ancestor<Map>(); }
    bool isExcavated() const; // true if no rock covers it any more
    void playSound(const char* name);
    void stinger(const std::string& name); // plays a melody; its version depends on the nearest Tarrow
    static void showLastFrame(AnimatedSprite& sprite, const char* animation);
    Weak<AmbienceFade> ambience; // audible while a player of this machine is near

private:
    void takeLight();
    void showWhole(); // shows all parts, also behind cells that were not dug out
    void report(const char* status) const;
    void trimCover();

    Weak<TilePicture> tileCover; // removed when the chamber opens
    Shared<Material> look, dark; // `look`: for its own pictures; `dark`: for the rock over them
    Vec2 usePoint;
};
