// The glow by which players on one screen find each other. It is in the group "coop_light_source".
#pragma once

struct CoopLight {
    virtual ~CoopLight() = default;
    virtual void setGlow(double share) = 0;
};
