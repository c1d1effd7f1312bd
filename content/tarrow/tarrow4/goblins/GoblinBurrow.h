// A hole that a player has punched into an open cell. After the sixth punch a goblin digs it out. Then
// goblins come into the mine through it, and a vine hangs below it. It closes when it hasn't been used for a
// long time, or when the ground around it is gone.
#pragma once
#include "content/map/drops/GoblinHole.h"
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"
#include "systems/style/Style.h"

class AnimatedSprite;
class GoblinVine;
class Goblins;
class Sound;

// The state of a hole. `progress` only ever increases, so outdated packets change nothing.
struct GoblinHoleState : Saveable {
    static constexpr uint8_t PUNCHED = 6, DUG = 7, CLOSING = 8; // lower values: the number of punches
    uint32_t UID = 0;
    std::string playerId;
    Vec2 spot; // position in the world; sent to peers, but not saved
    uint8_t progress = 0;
    void keep(SaveRecord& save) override;
};

class GoblinBurrow : public Node2D, public GoblinHole, public GoblinHoleState, public PaletteListener {
    NODE(GoblinBurrow, Node2D)
public:
    static constexpr const char* SCENE = "content/tarrow/tarrow4/goblins/GoblinBurrow";
    std::string teamId; // set before it enters the tree, except when a save is read

    void receivePunch() override;
    void pulse() override;
    void reach(uint8_t next);
    bool isClosing() const { return progress == CLOSING; }
    bool isDugOut() const { return progress == DUG; }
    Vec2i cell() const;
    int openCellsBelow() const; // the length of its vine, in cells
    Goblins* goblins() const;
    GoblinHoleState now() const;

    void keep(SaveRecord& save) override;
    void updateStyleColor() override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void showProgress();
    void digOut(double dt);
    void open();
    void close();
    void lookAfter(); // called on the host: closes the hole if necessary
    bool isStable() const;
    void closeUnfinishedNeighbours();
    void dirt(int count) const;

    double digDelay = 0, vanishTimer = 0, structuralCheckTimer = 0; // seconds
    bool isDigging = false, isFilledUp = false;
    AnimatedSprite *sprite = nullptr, *digger = nullptr;
    GoblinVine* vine = nullptr;
};
