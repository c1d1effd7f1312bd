// A fist of roots in front of the Kolv. It closes about the first that walks into it and holds that for a
// while.
#pragma once
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class Monster;

struct RootRecord {               // for saves and other peers
    int64_t UID = 0, monster = 0; // the id of its catch, 0 without one
    Vec2 position;
    double left = 0; // seconds that it holds it
    void keep(SaveRecord& save) { save("UID", UID)("position", position).forPeers(monster).forPeers(left); }
};

class OrchardRoot : public Area, public LossListener {
    NODE(OrchardRoot, Area)
public:
    std::string teamId;
    int64_t UID = 0;
    bool done = false;
    Signal<> changed; // on the host: it has caught a monster, or has ended
    RootRecord record() const;

    bool hasCatch() const { return caught; }
    void catchMonster(Monster* monster, double time);
    void dissolve();
    void onGameLost() override { dissolve(); }
    void explode(int index, double strength); // with its catch, one after the other

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void lookForCatch();
    void burst(double strength);

    Weak<Monster> caught;
    double holdsFor = 0; // seconds
    AnimatedSprite* sprite = nullptr;
};
