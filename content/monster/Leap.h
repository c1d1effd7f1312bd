// The jump of a monster: after a delay up to a peak, and down onto a goal. It advances in steps at the
// monster's pace, so stuns and pauses stop it. For players who join during the jump, the monster continues it
// in mid-air.
//   leap = {.from = position(), .to = goal, .peak = goal.y - 50, .delay = 0.4, .rise = 0.5, .fall = 0.5};
//   setPosition(leap.place());
//   if (leap.isOver()) land();
//   leap.step(dt * sprite->speed());
#pragma once
#include "content/monster/Record.h"
#include "engine/math/Easing.h"

struct Leap {
    Vec2 from, to;
    double peak = 0;                      // y of the highest point
    double delay = 0, rise = 1, fall = 1; // seconds
    double time = 0;                      // seconds since the beginning

    void step(double seconds) { time += seconds; }
    bool isOver() const { return time >= delay + rise + fall; }
    Vec2 place() const {
        double air = clamp(time - delay, 0, rise + fall), x = lerp(from.x, to.x, air / (rise + fall));
        if (air < rise) return {x, lerp(from.y, peak, eased(air / rise, Easing::Quad, Way::Out))};
        return {x, lerp(peak, to.y, eased((air - rise) / fall, Easing::Quad, Way::In))};
    }
    void record(Record& r) {
        r.vector(from), r.vector(to), r.real(peak), r.real(delay), r.real(rise), r.real(fall), r.real(time);
        if (rise <= 0 || fall <= 0) r.refuse();
    }
};
