/*
 * Moves a blade in straight pieces and decides at each wall whether it sticks or bounces. advance
 * sweeps the way ahead, takes the used part off the caller's pixels and asks glancesOff what the
 * touch means. After a bounce, place and velocity already describe the new piece, so the caller
 * can call again with what is left. The state that lasts between calls is place, velocity and the
 * count of bounces.
 */
#include "content/tarrow/tarrow3/BladeFlight.h"
#include "content/map/Map.h"
#include "engine/physics/Physics.h"
#include "game/Level.h"

namespace {
constexpr int KUNAI_BOUNCE_MAX_COUNT = 3;
// A blade bounces off a wall that it hits at this angle to the wall's normal, or at a larger one.
constexpr double KUNAI_BOUNCE_MIN_ANGLE = 55 * DEGREE;
constexpr double KUNAI_BOUNCE_DAMPING = 0.85, KUNAI_MIN_BOUNCE_SPEED = 40;
constexpr double KUNAI_BOUNCE_SEPARATION = BladeFlight::KUNAI_COLLISION_RADIUS + 0.6; // pixels off the wall
constexpr double KUNAI_BOUNCE_FORWARD_OFFSET = 0.5; // pixels in the new direction
} // namespace

// Casts a ray along each side of the body's way, and returns the nearer hit. A ray meets one side of a tile,
// where the body itself might touch a corner.
HighPrecisionCollision::Sweep HighPrecisionCollision::sweep(double radius, Vec2 from, Vec2 to, uint32_t mask,
                                                            const Exceptions& exclude) {
    double length = from.distanceTo(to);
    if (radius <= 0 || length <= 0) return {};
    // aside is the way turned by 90 degrees and scaled to the radius, so the two rays run along
    // the body's edges.
    Vec2 way = (to - from) / length, aside = Vec2(-way.y, way.x) * radius;
    Sweep nearest;
    for (Vec2 side : {aside, -aside}) {
        Hit hit = physics().cast(
            {.from = from + side, .to = to + side, .mask = mask, .fromInside = true, .except = exclude});
        double distance = hit ? hit.share * length : 0;
        if (!hit || (nearest.collided && distance >= nearest.distance)) continue;
        nearest = {true, hit.point, hit.normal, hit.object, distance, from + way * distance};
    }
    return nearest;
}

HighPrecisionCollision::Sweep HighPrecisionCollision::sweepAndSnap(double radius, Vec2 from, Vec2 to,
                                                                   uint32_t mask, const Exceptions& exclude) {
    constexpr double OVERSHOOT_FACTOR = 1.2, PROBE_RADIUS = 2;
    Sweep found = sweep(radius, from, to, mask, exclude);
    Map* map = Level->map;
    // The second cast runs only if the first found nothing although the tile data give the end
    // cell a resource of 0 or more.
    if (found.collided || radius <= 0 || from == to || !map ||
        map->getTileData().getResourcev(map->getTileCoord(to)) < 0)
        return found;
    Vec2 way = (to - from) * OVERSHOOT_FACTOR;
    Hit hit = physics().cast({.from = from,
                              .to = from + way,
                              .radius = PROBE_RADIUS,
                              .mask = SOLID,
                              .fromInside = true,
                              .except = exclude});
    if (!hit) return {};
    // The ray is 1.2 times as long as the move, so a hit can lie beyond the move's end. For a move
    // of 10, a hit at 10.8 is cut to 10.
    double distance = std::min<double>(hit.share * way.length(), from.distanceTo(to));
    return {true, hit.point, hit.normal, hit.object, distance, from + way.normalized() * distance};
}

bool BladeFlight::glancesOff(Vec2 normal) const {
    if (!mayGlance || bounces >= KUNAI_BOUNCE_MAX_COUNT || normal == Vec2() ||
        velocity.length() <= KUNAI_MIN_BOUNCE_SPEED)
        return false;
    // A blade that flies straight at the wall gives a dot product of 1 and an angle of 0, so it
    // sticks; 0.5 gives 60 degrees, and it bounces. The clamp keeps rounding from pushing the
    // value out of the range of acos.
    return std::acos(clamp(-velocity.normalized().dot(normal), -1, 1)) >= KUNAI_BOUNCE_MIN_ANGLE;
}

std::optional<BladeFlight::Touch> BladeFlight::advance(double& pixels) {
    if (pixels <= 0 || velocity == Vec2()) return {};
    Vec2 way = velocity.normalized();
    auto met = HighPrecisionCollision::sweep(KUNAI_COLLISION_RADIUS, place, place + way * pixels);
    if (!met.collided) {
        place += way * std::exchange(pixels, 0);
        return {};
    }
    pixels -= met.distance;
    Touch touch{met.point, met.normal, met.collider, glancesOff(met.normal)};
    if (!touch.glances) {
        place = met.snapPosition;
        pixels = 0;
        return touch;
    }
    ++bounces;
    velocity = velocity.bounce(met.normal) * KUNAI_BOUNCE_DAMPING;
    // A speed of 100 falls to 85 and stays there, but 45 would fall to 38.25 and is raised to 40.
    if (velocity.length() < KUNAI_MIN_BOUNCE_SPEED) velocity = velocity.normalized() * KUNAI_MIN_BOUNCE_SPEED;
    // The new piece starts 1.6 pixels off the wall, so that the next sweep doesn't meet the same
    // wall at once.
    place = met.point + met.normal * KUNAI_BOUNCE_SEPARATION +
            velocity.normalized() * KUNAI_BOUNCE_FORWARD_OFFSET;
    return touch;
}
