// A cave with several pieces of ore, to be plucked one by one. Iron and water grow back.
//   scene: content/caves/Cave
//   class: PickUpCave
//   gives: iron
//   regrowth: [0.2, 2.1]   # shortest and longest, as multiples of the time between two waves; 0: never
//   children:
//     Iron1: { scene: content/caves/PickUp, ... }
#pragma once
#include "content/caves/Cave.h"
#include "content/shared/SharedUse.h"

// A piece of ore to pick up. Its node is named after the ore, with a number: Iron1.
class PickUp : public Node2D, public UsedByTarrows {
    NODE(PickUp, Node2D)
public:
    int index = 0;
    bool taken = false;
    bool isAsked = false; // a player here has asked the host for this piece; the next press takes another one
    double regrowCooldown = 0; // seconds; on the host

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }

private:
    SharedUse* cave() const;
};

class PickUpCave : public Cave, public SharedUse {
    NODE(PickUpCave, Cave)
public:
    std::string gives;
    Vec2 regrowth;

    int uses() const override { return int(pieces.size()); }
    bool canUse(Tarrow*, int what) const override { return !pieces[size_t(what)]->taken; }
    void pressed(Tarrow* tarrow, int what) override;
    void refused(Tarrow* tarrow, int what) override;
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    bool growsBack() const { return regrowth.y > 0; }
    void showPiece(PickUp& piece) const;
    std::vector<PickUp*> pieces;
};
