/*
 * Keeps one sprite per remaining sphere on a ring that turns around the Tarrow. Each frame first
 * matches the number of sprites, then moves and scales the whole ring, then lets each sprite glide
 * to its evenly spaced place. The reloading sphere comes last, as it uses the ring's new scale and
 * rotation. Places are shares of a full turn and become angles only when multiplied by TAU.
 */
#include "content/tarrow/tarrow2/AmmoPath.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/math/Easing.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(AmmoPath, c) {}

namespace {
constexpr double RING_RADIUS = 17, RELOAD_EFFECT_SECONDS = 5;
}

void AmmoPath::onBuilt() {
    tarrow = ancestor<Tarrow2>();
    home = position();
    pattern = child<AnimatedSprite>("Icon");
    reloadSphere = child<AnimatedSprite>("ReloadSphere");
}

void AmmoPath::match(int count) {
    // The oldest icon goes first; the others move up and later glide to their new places.
    while (int(icons.size()) > count) {
        icons.front().sprite->free();
        icons.erase(icons.begin());
    }
    while (int(icons.size()) < count) {
        double place = icons.empty() ? 0 : wrap(currentRotation + 1.0 / double(icons.size()), 0, 1);
        auto sprite = static_cast<AnimatedSprite*>(copyOf(pattern));
        add(sprite);
        Style->init(sprite);
        sprite->show();
        sprite->play("default");
        icons.push_back({sprite, place});
    }
}

// Places the spheres. In fast flight they fall behind the Tarrow and draw together.
void AmmoPath::frame(double dt) {
    if (!tarrow || !tarrow->initialized) return;
    match(tarrow->remainingSpheres);
    Vec2 rush = tarrow->move / std::max(tarrow->currentSpeed(), 1.0);
    // Cubes the length while keeping the direction, so slow flight hardly moves the ring: a length
    // of 0.5 becomes 0.125, which shifts the goal by 2.5 instead of 10.
    rush *= rush.lengthSquared();
    setPosition(position() + (home - rush * 20 - position()).limitLength(4) * atRate(5, dt));
    double size = lerp(scale().x, std::max(0.2, 1 - rush.length()), atRate(2, dt)), fraction = 0;
    setScale({size, size});
    double away = position().distanceTo(home);
    currentRotation = wrap(currentRotation + dt * 0.25 * std::max(0.0, 1 - away * 0.033), 0, 1);
    for (auto& icon : icons) {
        double goal = wrap(currentRotation + fraction / double(icons.size()), 0, 1);
        // The wrapped difference is never negative, so icons only move forward. From 0.9 to a goal
        // of 0.1 the way is 0.2, across the end of the ring.
        icon.place = wrap(icon.place + wrap(goal - icon.place, 0, 1) * atRate(2, dt), 0, 1);
        icon.sprite->setPosition(Vec2::fromAngle(icon.place * TAU) * RING_RADIUS);
        // Cancels the ring's scale, so that the ring shrinks but its spheres keep their size.
        icon.sprite->setScale(Vec2::ONE / size);
        ++fraction;
    }
    showReload(dt);
}

void AmmoPath::showReload(double dt) {
    double left = tarrow->setting(".tarrow2.spherereload") - std::max(1.0, tarrow->currentSphereReload);
    bool isNear = left < RELOAD_EFFECT_SECONDS &&
                  tarrow->remainingSpheres < int(tarrow->setting(".tarrow2.totalspheres"));
    // Must be set before the return below, or the sphere would stay visible after loading.
    reloadSphere->setVisible(isNear && tarrow->isPlayedHere()); // other peers don't know the reloading time
    if (!isNear) return;
    // With 3 of the 5 seconds left, share is 0.4, the size before the ring's scale is cancelled is
    // 0.7, and the spin below is 0.8 radians per second.
    double share = clamp((RELOAD_EFFECT_SECONDS - left) / RELOAD_EFFECT_SECONDS, 0, 1),
           size = (0.5 + 0.5 * share) / scale().x;
    reloadRotation = wrap(reloadRotation + std::max(3 * share - 0.4, 0.0) * dt, 0, TAU);
    double far = RING_RADIUS + 5 + 2 * std::sin(double(Program::current->milliseconds()) / 166);
    if (left < 1) far *= 0.65 + 0.35 * ease(clamp(left, 0, 1), 0.3);
    double besideLast = currentRotation - (icons.empty() ? 0 : 1 / double(icons.size()));
    reloadSphere->setPosition(Vec2::fromAngle(reloadRotation + besideLast * TAU) * far);
    reloadSphere->setScale({size, size});
    reloadSphere->setOpacity(ease(share, 0.8));
}
