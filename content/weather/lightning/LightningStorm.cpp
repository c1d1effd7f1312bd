/*
 * Draws a bolt as a jagged line to `end` from a random point 500 pixels higher, with side branches
 * that fork recursively. Halo and branches hang under the bolt's own line and go when it is freed;
 * the flash frees itself. `strike` copies the generator once and passes it on by reference, so the
 * same state and end give the same shape.
 */
#include "content/weather/lightning/LightningStorm.h"
#include "engine/render/Line.h"
#include "engine/scene/Tween.h"
#include "systems/options/Options.h"
#include <cmath>

REGISTER(LightningStorm, c) {}

namespace {
constexpr double HEIGHT = 500, STEP_LENGTH = 32, BRANCH_STEP = 16;

// Adds a white line without points. Each bolt is drawn with a thin one and a wide, faint one.
Line* addBolt(Node* parent, double width, double opacity) {
    auto line = make<Line>();
    line->width = width, line->colour = Colour::WHITE.withAlpha(float(opacity));
    return parent->add(line);
}
} // namespace

void LightningStorm::strike(Vec2 end, Random dice, bool flashes) {
    end = toLocal(end);
    auto bolt = addBolt(this, 3, 1);
    Vec2 start{end.x + dice.real(-200, 200), end.y - HEIGHT}, way = (end - start).normalized();
    int count = int(std::ceil(start.distanceTo(end) / STEP_LENGTH));
    for (int i = 0; i < count; ++i) {
        double aside = dice.real(-STEP_LENGTH, STEP_LENGTH) * 0.5, up = dice.real(-16, 0);
        bolt->points.push_back(start + way * (i * STEP_LENGTH) + Vec2(aside, up));
        if (!dice.chance(0.5)) continue;
        double side = dice.chance(0.5) ? -1 : 1;
        branch(bolt, bolt->points.back(), side, 1, dice);
    }
    bolt->points.push_back(end);
    // Copied only after `end` was added, so that the faint halo covers the whole bolt.
    addBolt(bolt, 11, 0.22)->points = bolt->points;

    if (flashes && !Options->photosensitive) { // lights up the whole sky behind the hills
        auto light = addBolt(this, 2000, 0.2);
        light->points = {end - Vec2(2000, 0), end + Vec2(2000, 0)};
        light->tween().to(light, "tint:a", 0, 0.05).call([light] { light->free(); });
    }
    // Two fades of 0.1 seconds make the bolt flicker once before it goes.
    bolt->tween().to(bolt, "tint:a", 0, 0.1).fromTo(bolt, "tint:a", 1, 0, 0.1).call([bolt] { bolt->free(); });
}

void LightningStorm::branch(Node* parent, Vec2 at, double way, int depth, Random& dice) {
    auto line = addBolt(parent, 1.5, 0.9);
    line->points.push_back(at);
    // Deeper branches tend to be shorter: at depth 2, a draw of 6 gives 6 + 4 - 8 = 2 steps. A
    // draw of 2 gives -2, which the loop replaces by 3.
    int count = dice.whole(0, 9) + 4 - 4 * depth;
    bool forks = depth <= 2;
    for (int left = count < 0 ? 3 : count; left > 0; --left) {
        double along = dice.real(0, 6), down = dice.real(-8, 16);
        at += {way * BRANCH_STEP + along, down};
        if (at.y > 0) return;
        line->points.push_back(at);
        if (!forks || !dice.chance(0.2)) continue;
        forks = false;
        branch(line, at, way, depth + 1, dice);
    }
}
