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
    void startLeaving() override;
    void leave(double dt) override;

protected:
    // On the host, of the kind that its "spawnpoint" names. None if the land lacks it.
    static Node2D* startMark(std::string_view techId, const std::string& variant, const std::string& teamId);

    // ---- from point to point beside the Kolv, at a height of its own: "", "_low" or "_high" ----
    struct Goal {
        std::string side;
        Vec2 point;
        void record(Record& r);
    };
    // On the host: where it comes from, and its first point on the side that the goal names. Empty if the
    // land lacks one.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, Goal& goal, const std::string& height);
    // Until its move ends, the point is taken.
    bool readStart(PackedByteStream& in, Goal& goal, const std::string& height);
    void changeSides(Goal& goal, const std::string& height); // on the host

    bool flyOn(double dt); // true: it is there
    void face(double x) { setFlip(x < position().x); }
    // From its "ProjectilePosition", as its "damage" and "shotspeed" say.
    DirectProjectile* shootAt(Vec2 aim, std::string_view scene);
    void rise(double dt, double speed, double drift); // drift: a share of how far aside it is
    void record(Record& r) override;
    Flight flight;
};
