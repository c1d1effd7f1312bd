/*
 * Draws a jagged line between two ends and draws it anew at short intervals, so that it seems to
 * jitter. init checks the ends, arc lays the points and branch hangs small arcs of the same class
 * on them; frame repeats this until the time is up or a monster is lost. The monsters have to be
 * set before init, which compares them.
 */
#include "content/weapons/tesla/TeslaShockArc.h"
#include "content/weapons/Battlefield.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(TeslaShockArc, c) {
    c.field("visual", &TeslaShockArc::visual)
        .field("from", &TeslaShockArc::from)
        .field("to", &TeslaShockArc::to);
}

namespace {
// A noise of 0.03 moves a point by up to 6 pixels along that axis.
constexpr double PIXELS_PER_NOISE = 200;
constexpr double SIDE_ARC_NOISE = 0.2, SIDE_ARC_WIDTH = 0.1;
Random& dice() { return Program::current->random; }
} // namespace

void TeslaShockArc::between(Vec2 from, Vec2 to, double seconds) {
    auto arc = makeScene<TeslaShockArc>("content/weapons/tesla/TeslaShockArc");
    // visual has to be set before init, which would otherwise remove an arc whose ends are the
    // same.
    arc->visual = true, arc->lifetime = seconds;
    Battlefield::addEffect(arc);
    arc->init(from, to);
    arc->arc(true);
}

void TeslaShockArc::init(Vec2 start, Vec2 end) {
    from = start, to = end;
    bool toItself = originMonster && originMonster.get() == targetMonster.get();
    if (toItself || (from == to && !visual)) return remove();
    show();
    colour = Style->LIVE_BRIGHT.lightened(0.5);
}
void TeslaShockArc::remove() {
    // Listeners are told before the arc is freed.
    removed();
    free();
}

Vec2 TeslaShockArc::jittered(Vec2 point) const {
    double x = dice().real(-arcNoiseX, arcNoiseX), y = dice().real(-arcNoiseY, arcNoiseY);
    return point + Vec2(x, y) * PIXELS_PER_NOISE;
}

void TeslaShockArc::arc(bool jitter, bool bindToMonsters) {
    if (from == to) return points.clear();
    // Follows the monsters, so the line stays attached while they move.
    if (bindToMonsters && originMonster && targetMonster)
        from = originMonster->getCenter(), to = targetMonster->getCenter();
    points = {jitter ? jittered(from) : from};
    double spacing = midPointDistance * (1 + dice().real(-midPointNoise, midPointNoise));
    // With 100 pixels and a spacing of 15 this gives 6 pieces and thus 5 points in between. Below
    // two spacings the line has none.
    int pieces = int(from.distanceTo(to) / spacing);
    for (int i = 1; i < pieces; ++i) points.push_back(jittered(from + from.directionTo(to) * (i * spacing)));
    // Runs before the end point is added, so side arcs start from the points in between. Side arcs
    // don't branch themselves, which ends the recursion.
    if (!subArc) branch(points.size());
    points.push_back(jitter ? jittered(to) : to);
}

// Draws small side arcs. They are created once, and start from other points of the line each time.
void TeslaShockArc::branch(size_t drawn) {
    if (subArcs.empty())
        for (size_t i = 1; i < drawn; ++i) {
            auto side = add(make<TeslaShockArc>());
            side->visual = side->subArc = true;
            side->arcNoiseX = arcNoiseX * SIDE_ARC_NOISE, side->arcNoiseY = arcNoiseY * SIDE_ARC_NOISE;
            // A side arc is a tenth as wide as its parent, but at least 1.
            side->width = std::max(width * SIDE_ARC_WIDTH, 1.0);
            subArcs.emplace_back(side);
        }
    // The picks below are random and may repeat, so an arc that isn't picked would keep its old
    // line.
    for (auto& side : subArcs) side->points.clear();
    for (size_t i = 1; i < drawn && !subArcs.empty(); ++i) {
        auto side = dice().pick(subArcs);
        double x = dice().real(-5, 5), y = dice().real(-7, 3);
        // The width pushes the end clear of the parent's line. With a width of 3, an x of 5
        // becomes 8 and a y of -7 becomes -24.
        side->init(points[i], points[i] + Vec2(x + sign(x) * width, y * width + sign(y) * width));
        side->arc(true);
    }
}

void TeslaShockArc::frame(double dt) {
    // The parent draws its side arcs anew, so they keep no time of their own.
    if (subArc) return;
    bool bound = !visual;
    // An arc between monsters ends once either is gone or can't be hit. An end at the zero point
    // counts as not set.
    if (bound && (!originMonster || !targetMonster || !originMonster->canBeHit() ||
                  !targetMonster->canBeHit() || from == Vec2() || to == Vec2()))
        return remove();
    if ((sinceJitter += dt) >= jitterInverval) {
        sinceJitter = 0;
        arc(true, bound);
    }
    if ((age += dt) > lifetime && lifetime != -1) remove();
}
