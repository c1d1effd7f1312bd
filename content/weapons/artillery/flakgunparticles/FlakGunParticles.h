// The empty cases that fly out of all machine guns of one Kolv while they fire.
//   particles->updateWeaponParticles(reloadTime, {{ejector, normal}, ...});      // each frame
#pragma once
#include "engine/render/Particles.h"
#include "systems/style/Style.h"

class FlakGunParticles : public Particles, public PaletteListener {
    NODE(FlakGunParticles, Particles)
public:
    Colour styleColor = Colour::fromHex("#70aac8");
    struct Gun {
        Vec2 position, normal; // in the world; the cases fly in the direction opposite to `normal`
    };
    void updateWeaponParticles(double reloadSpeed, const std::vector<Gun>& guns);

    void updateStyleColor() override;
    void onReady() override;
    void frame(double dt) override;

private:
    size_t count = 0; // number of guns that fired in the last frame
    double lastReload = 0;
    double untilSteady = 0; // seconds left in which more cases fly, so that the first ones appear at once
};
