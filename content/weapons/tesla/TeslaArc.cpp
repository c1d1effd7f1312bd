/*
 * Builds a jagged line from the node's own position to a target in the world and fades it out. The
 * position and the target must both be set before forceCreateArc, which is the order strike keeps.
 */
#include "content/weapons/tesla/TeslaArc.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(TeslaArc, c) { c.field("target", &TeslaArc::target); }

namespace {
constexpr double STEP_LENGTH = 9, MOST_ASIDE = 5, FADE = 0.12; // pixels, seconds
}

void TeslaArc::strike(Vec2 from, Vec2 to) {
    setGlobalPosition(from);
    target = to;
    forceCreateArc();
}

void TeslaArc::forceCreateArc() {
    Vec2 way = toLocal(target), along = way.normalized(), aside(-along.y, along.x);
    // 45 pixels give 5 pieces; even the shortest arc gets 2, so it has a bend.
    int steps = std::max(2, int(way.length() / STEP_LENGTH));
    points = {{}};
    for (int i = 1; i < steps; ++i)
        points.push_back(way * (double(i) / steps) +
                         aside * Program::current->random.real(-MOST_ASIDE, MOST_ASIDE));
    points.push_back(way);
    width = 1;
    colour = Style->LIVE_BRIGHT;
    // An older fade would go on lowering the opacity of the new arc.
    if (fading) fading->kill();
    setOpacity(1);
    fading = &tween().to(this, "opacity", 0, FADE);
}
