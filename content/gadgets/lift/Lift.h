// Carries loose things in the shaft up into the Kolv: by reversed gravity, or by orbs that take a few pieces
// each. Tarrows of the team rise faster in it. The host moves the load. It sends the orbs after each change
// and once a second, so that all peers show the same ones.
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
    // ---- the y at which orbs turn back, relative to the lift ----
    static constexpr double TOP = -60;
    double bottom() const { return height - 10; } // just above the shaft's floor

    std::vector<LiftOrb*> orbs() const;
    LiftOrb* orbOf(int uid) const;
    std::vector<RigidBody*> liftedRigids() const; // in the order in which they entered
    void changed();                               // on the host: sends the state to all peers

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
    std::map<std::string, double> addedSpeedPerPlayerId; // the bonus that each player has now
    Area* field = nullptr;
    Sprite *rails = nullptr, *hum = nullptr;
    Node2D* buildEffect = nullptr;
    Particles* motes = nullptr;
    Sound* buildSound = nullptr;
};
