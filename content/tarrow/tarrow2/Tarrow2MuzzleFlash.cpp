/*
 * Shows a shot as a flash near the hand and casts a ray along its direction; where the ray hits,
 * it adds sparks that face back and a brief line, and after 0.4 seconds the node frees itself. It
 * has to be in the tree before it starts, since it works with global positions.
 */
#include "content/tarrow/tarrow2/Tarrow2MuzzleFlash.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(Tarrow2MuzzleFlash, c) {}

void Tarrow2MuzzleFlash::start(Vec2 direction) {
    constexpr double HAND_DISTANCE = 10, LINE_FADE_SECONDS = 0.02, LIFETIME_SECONDS = 0.4;
    Style->init(this);
    auto flash = child<AnimatedSprite>("Flash");
    flash->setPosition(direction * HAND_DISTANCE);
    flash->setRotation(direction.angle());
    flash->restart("flash");
    flash->finished.connect(flash, [flash] { flash->hide(); });

    auto ray = child<RayNode>("ShootRay");
    ray->setRotation(direction.angle());
    if (Hit hit = ray->castNow()) {
        auto sparks = child<Particles>("Sparks");
        sparks->setGlobalPosition(hit.point);
        sparks->setRotation((-direction).angle());
        sparks->restart();
        auto line = child<Line>("Line");
        line->colour = Style->getColor(StyleService::tarrowHighlight);
        // The points are local to this node, so the empty first one is its own origin.
        line->points = {{}, toLocal(hit.point)};
        tween().to(line, "opacity", 0, LINE_FADE_SECONDS);
    }
    after(LIFETIME_SECONDS, [this] { free(); });
}
