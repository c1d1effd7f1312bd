// What happens on the surface sounds dull and far to a team that is all down in the mine, the more the deeper
// it digs. One Tarrow in the Kolv is enough to hear it clearly.
#pragma once
#include "engine/scene/Path.h"

class CurveAttenuation;

class EffectHandler : public Node2D {
    NODE(EffectHandler, Node2D)
public:
    double minimumWorldVolume = -30; // decibels, deep down
    double worldVolume = 0;          // beside what the depth takes
    void updateBus(std::string_view updateForTeam);

    void onBuilt() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    CurveAttenuation* mineAttenuation = nullptr;
};

// From a depth in pixels to a share from 0 to 1, along a curve that rises from its first point to its last.
class CurveAttenuation : public Path {
    NODE(CurveAttenuation, Path)
public:
    double length = 400; // pixels of depth from one end to the other
    double attenuate(double val) const;
};
