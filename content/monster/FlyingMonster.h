// A flying monster. It starts at a mark of its land, flies along curves, shoots at the Kolv, and leaves
// upward when the Kolv has fallen.
//   flight = Flight(Curve({{position(), {}, out}, {goal, in}}), Data->real(techId, ".speed"));
//   if (flyOn(dt)) arrive();
#pragma once
#include "content/monster/Flight.h"
#include "content/monster/Monster.h"

class DirectProjectile;

class FlyingMonster : public Monster {
    NODE(FlyingMonster, Monster)
public:
    void startLeaving() override;
    void leave(double dt) override;

protected:
    // A starting point of the kind that its property "spawnpoint" names; used on the host. None if the land
    // has no such mark.
    static Node2D* startMark(std::string_view techId, const std::string& variant, const std::string& teamId);

    // ---- moves between points beside the Kolv, at a height of their own: "", "_low" or "_high" ----
    struct Goal {
        std::string side;
        Vec2 point;
        void record(Record& r);
    };
    // The packet for a new monster, written by the host: its starting point, and its first goal on the side
    // that `goal` names. Empty if the land has no such point.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, Goal& goal, const std::string& height);
    // Reads the packet for a new monster. The goal is reserved until the monster's move ends.
    bool readStart(PackedByteStream& in, Goal& goal, const std::string& height);
    void changeSides(Goal& goal, const std::string& height); // called on the host

    bool flyOn(double dt); // true once it has arrived
    void face(double x) { setFlip(x < position().x); }
    // Fires a shot from the node "ProjectilePosition", with the properties "damage" and "shotspeed".
    DirectProjectile* shootAt(Vec2 aim, std::string_view scene);
    // `drift`: sideways speed as a share of the distance from the Kolv
    void rise(double dt, double speed, double drift);
    void record(Record& r) override;
    Flight flight;
};
