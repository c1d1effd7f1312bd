// Makes the surface sound dull and distant to players down in the mine, the more the deeper they are. If one
// player of a team at this machine is in the Kolv, the surface sounds clear.
#pragma once
#include "engine/scene/Path.h"

class CurveAttenuation;

class EffectHandler : public Node2D {
    NODE(EffectHandler, Node2D)
public:
    double minimumWorldVolume = -30; // decibels added deep down
    double worldVolume = 0;          // decibels added at any depth
    void updateBus(std::string_view updateForTeam);

    void onBuilt() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    CurveAttenuation* mineAttenuation = nullptr;
};

// Turns a depth into a share from 0 to 1, along a curve that rises from its first point to its last.
class CurveAttenuation : public Path {
    NODE(CurveAttenuation, Path)
public:
    double length = 400; // depth in pixels at which the curve ends
    double attenuate(double val) const;
};
