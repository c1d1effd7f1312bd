// A flying monster. It flies along curves, attacks the Kolv, and flies off upward when the Kolv has fallen.
// Most kinds start at a point that the scene of their land marks.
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
    // Finds the point in the land's scene at which this kind of monster starts. The monster's property
    // "spawnpoint" names it. Called on the host. Null, with an error in the log, if the land has no such
    // point.
    static Node2D* startMark(std::string_view techId, const std::string& variant, const std::string& teamId);

    // ---- moves between points beside the Kolv. `height` is "", "_low" or "_high". ----
    struct Goal {
        std::string side;
        Vec2 point;
        void record(Record& r);
    };
    // Writes the packet for a new monster, on the host. It contains the starting point, and a first goal on
    // the side `goal.side`. Empty if the land has no point for one of them.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, Goal& goal, const std::string& height);
    // Reads the packet for a new monster. Other monsters avoid its goal until its move ends.
    bool readStart(PackedByteStream& in, Goal& goal, const std::string& height);
    void changeSides(Goal& goal, const std::string& height); // chooses a new goal; called on the host

    bool flyOn(double dt); // moves it along `flight`; true once it has arrived
    void face(double x) { setFlip(x < position().x); }
    // Fires a shot from the node "ProjectilePosition", with the properties "damage" and "shotspeed".
    DirectProjectile* shootAt(Vec2 aim, std::string_view scene);
    // Moves the monster up. It also drifts away from the Kolv, each second by the share `drift` of its
    // distance.
    void rise(double dt, double speed, double drift);
    void record(Record& r) override;
    Flight flight;
};
