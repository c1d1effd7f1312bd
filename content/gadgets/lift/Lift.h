// Carries what lies loose in the shaft up into the Kolv: by a gravity of its own, or by orbs that take some
// pieces each. Tarrows of the team rise faster in it.
// The host moves the load; all see the same orbs, as it sends them after each change and once a second.
#pragma once
#include "content/gadgets/ShaftFrame.h"

class Area;
class Carryable;
class LiftOrb;
class Particles;
class RigidBody;
class Sound;
class Sprite;

class Lift : public ShaftFrame {
    NODE(Lift, ShaftFrame)
public:
    // ---- where orbs turn, in its own frame ----
    static constexpr double TOP = -60;
    double bottom() const { return height - 10; } // on the floor

    std::vector<LiftOrb*> orbs() const;
    LiftOrb* orbOf(int uid) const;
    std::vector<RigidBody*> liftedRigids() const; // in order of entry
    void changed();                               // on the host: all others hear of it

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    void stretch() override;

private:
    void setOrbMode(bool on);
    void liftUpgraded(double speed);
    LiftOrb* addOrb(int uid, double y);
    void lift(RigidBody& body) const;
    void speedUp();

    bool withOrbs = false;
    double untilNews = 0;
    std::map<std::string, double> addedSpeedPerPlayerId; // the bonus that each player has
    Area* field = nullptr;
    Sprite *rails = nullptr, *hum = nullptr;
    Node2D* buildEffect = nullptr;
    Particles* motes = nullptr;
    Sound* buildSound = nullptr;
};
