// A hole that a player has punched into an open cell. At the sixth punch a goblin digs it out, and from then
// on it is the goblins' door to the mine. A vine hangs below it. It closes when nobody uses it for long, and
// when it hangs in the air.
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

// It only ever goes on: a late word changes nothing.
struct GoblinHoleState : Saveable {
    static constexpr uint8_t PUNCHED = 6, DUG = 7, CLOSING = 8; // below: so many punches
    uint32_t UID = 0;
    std::string playerId;
    Vec2 spot; // for peers
    uint8_t progress = 0;
    void keep(SaveRecord& save) override;
};

class GoblinBurrow : public Node2D, public GoblinHole, public GoblinHoleState, public PaletteListener {
    NODE(GoblinBurrow, Node2D)
public:
    static constexpr const char* SCENE = "content/tarrow/tarrow4/goblins/GoblinBurrow";
    std::string teamId; // set before it enters the tree

    void receive_punch() override;
    void pulse() override;
    void reach(uint8_t next);
    bool isClosing() const { return progress == CLOSING; }
    bool isDugOut() const { return progress == DUG; }
    Vec2i cell() const;
    int openCellsBelow() const; // where its vine hangs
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
    void lookAfter(); // on the host
    bool isStable() const;
    void closeUnfinishedNeighbours();
    void dirt(int count) const;

    double dig_delay = 0, vanish_timer = 0, structural_check_timer = 0; // seconds
    bool isDigging = false, isFilledUp = false;
    AnimatedSprite *sprite = nullptr, *digger = nullptr;
    GoblinVine* vine = nullptr;
};
