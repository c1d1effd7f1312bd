// A fist of roots in front of the Kolv. It closes around the first monster of medium size that walks into it,
// and holds it for a while.
#pragma once
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class Monster;

struct RootRecord {               // for saves and other peers
    int64_t UID = 0, monster = 0; // monster: the UID of the caught monster, or 0
    Vec2 position;
    double left = 0; // seconds for which it still holds the monster
    void keep(SaveRecord& save) { save("UID", UID)("position", position).forPeers(monster).forPeers(left); }
};

class OrchardRoot : public Area, public LossListener {
    NODE(OrchardRoot, Area)
public:
    std::string teamId;
    int64_t UID = 0;
    bool done = false;
    Signal<> changed; // on the host: the root has caught a monster, or dissolves
    RootRecord record() const;

    bool hasCatch() const { return caught; }
    void catchMonster(Monster* monster, double time);
    void dissolve();
    void onGameLost() override { dissolve(); }
    // Roots that hold a monster explode with it, one after the other in the order of `index`.
    void explode(int index, double strength);

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void lookForCatch();
    void burst(double strength);

    Weak<Monster> caught;
    double holdsFor = 0; // seconds for which it still holds the monster
    AnimatedSprite* sprite = nullptr;
};
