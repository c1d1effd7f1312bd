// Comes from a mark of its land, flies along bent ways, shoots at the Kolv, and leaves upward when that has
// fallen.
//   flight = Flight(Curve({{position(), {}, out}, {goal, in}}), Data->real(techId, ".speed"));
//   if (flyOn(dt)) arrive();
#pragma once
#include "content/monster/Flight.h"
#include "content/monster/Monster.h"

class DirectProjectile;

class FlyingMonster : public Monster {
    NODE(FlyingMonster, Monster)
public:
    void onGameLost() override;
    void leave(double dt) override;

protected:
    // On the host, of the kind that its "spawnpoint" names. None if the land lacks it.
    static Node2D* startMark(std::string_view techId, const std::string& variant, const std::string& teamId);
    bool flyOn(double dt); // true: it is there
    void face(double x) { setFlip(x < position().x); }
    // From its "ProjectilePosition", as its "damage" and "shotspeed" say.
    DirectProjectile* shootAt(Vec2 aim, std::string_view scene);
    void record(Record& r) override;
    Flight flight;
};
