// In the group "coop_light_source": the glow by which players on one screen find each other.
#pragma once

struct CoopLight {
    virtual ~CoopLight() = default;
    virtual void setGlow(double share) = 0;
};
