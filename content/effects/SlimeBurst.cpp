/*
 * Makes one scene node for each drop, gives it colour, life, ground level and impulse, and hands
 * it to `parent`; from then on the drop steers and frees itself.
 */
#include "content/effects/SlimeBurst.h"
#include "content/effects/SlimeExplosionDebris.h"
#include "engine/math/Random.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/options/Options.h"

namespace {
const Colour DARK_SLIME = Colour::fromHex("#2000b4"), LIGHT_SLIME = Colour::fromHex("#3000b4");
}

void SlimeBurst::at(Node* parent, Vec2 place) const {
    if (Options->reducedParticles) return;
    // Clock and place both go into the seed, so that two bursts in the same millisecond at
    // different places usually look different.
    Random dice(uint64_t(Program::current->milliseconds()) ^ uint64_t(int64_t(place.x * 64 + place.y)));
    for (int i = 0; i < drops; ++i) {
        auto drop = makeScene<SlimeExplosionDebris>("content/effects/SlimeExplosionDebris");
        drop->styleColor = i < light ? LIGHT_SLIME : DARK_SLIME;
        drop->lifetime *= dice.real(0.5, 1.2);
        drop->ground = ground + dice.real(0, 4);
        Vec2 aside = Vec2::fromAngle(dice.real(0, 2 * PI)) * spread;
        drop->setPosition(place + aside);
        double lean = dice.real(from, to);
        // Up is negative y, so a lean of 0 sends the drop straight up.
        drop->impulse(Vec2(0, -dice.real(slowest, fastest)).rotated(lean));
        parent->add(drop);
    }
}
