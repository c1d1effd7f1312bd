// The glow of a Kolv that can't be damaged for a while: during the shield's ability, or after an upgrade has
// saved the Kolv from destruction.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Tween;

class Invulnerable : public Node2D {
    NODE(Invulnerable, Node2D)
public:
    void activate() { glow(byAbility, true); }
    void deactivate() { glow(byAbility, false); }
    void onReady() override;

private:
    void protect(double seconds) { glow(byTime, seconds > 0); }
    void glow(bool& reason, bool isGiven);
    bool byAbility = false, byTime = false;
    Weak<Tween> fading;
};
