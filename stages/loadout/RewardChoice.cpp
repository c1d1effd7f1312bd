/*
 * Builds a path along the edge of the panel at its present size, then plays one chain of tweens
 * over glow, light and sparks.
 */
#include "stages/loadout/RewardChoice.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/scene/Path.h"
#include "engine/scene/Tween.h"

REGISTER(RewardChoice, c) {}

// The edge lights up, sparks run around it once, and the light fades slowly.
void RewardChoice::playUnlockAnimation() {
    constexpr double FLARE_SECONDS = 0.1, LIGHT_IN_SECONDS = 0.3, SPARKS_SECONDS = 0.6, COOLING_SECONDS = 2.7,
                     LIGHT_OUT_SECONDS = 0.4;
    constexpr double LIGHT_OPACITY = 0.3;
    auto path = child<Path>("Path2D");
    auto follower = path->child<PathFollower>("PathFollow2D");
    auto sparks = follower->child<Particles>("Sparks");
    auto glow = child<Line>("Glow");
    auto light = child<Control>("Panel");
    Curve& edge = path->curve.own();
    edge.clear();
    // The first corner comes again at the end, which closes the loop; without it, the left edge
    // would stay dark.
    for (Vec2 corner : {Vec2(), Vec2(size().x, 0), size(), Vec2(0, size().y), Vec2()}) edge.add({corner});
    glow->points = edge.bakedPoints();
    follower->setShare(0);
    sparks->setEmitting(true);
    // Glow and light rise together, so the sparks start after 0.3 seconds and stop at 0.9. The
    // glow then needs 2.7 seconds to fade, which ends the chain at 3.6.
    tween()
        .to(glow, "opacity", 1, FLARE_SECONDS)
        .withIt()
        .to(light, "opacity", LIGHT_OPACITY, LIGHT_IN_SECONDS)
        .ease(Easing::Expo, Way::Out)
        .feed(0, 1, SPARKS_SECONDS, [follower](double share) { follower->setShare(share); })
        .ease(Easing::Sine, Way::Out)
        .call([sparks] { sparks->setEmitting(false); })
        .to(glow, "opacity", 0, COOLING_SECONDS)
        .ease(Easing::Sine, Way::Out)
        .withIt()
        .to(light, "opacity", 0, LIGHT_OUT_SECONDS);
}
