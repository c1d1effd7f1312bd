// The cases that fly out of the machine guns while they fire, of all turrets of one Kolv.
//   particles->update_weapon_particles(reloadTime, {{ejector, normal}, ...});    // each frame
#pragma once
#include "engine/render/Particles.h"
#include "systems/style/Style.h"

class FlakGunParticles : public Particles, public PaletteListener {
    NODE(FlakGunParticles, Particles)
public:
    Colour styleColor = Colour::fromHex("#70aac8");
    struct Gun {
        Vec2 position, normal; // in the world; the cases fly the other way
    };
    void update_weapon_particles(double reloadSpeed, const std::vector<Gun>& guns);

    void updateStyleColor() override;
    void onReady() override;
    void frame(double dt) override;

private:
    size_t count = 0; // of the guns that fired in the last frame
    double lastReload = 0;
    double untilSteady = 0; // the first cases come at once, the others at the pace of the guns
};
