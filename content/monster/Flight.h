// The flight of a monster along a curve. It advances in steps at the monster's pace, so stuns and pauses stop
// it. For players who join during the flight, the monster continues it from the same place.
//   flight = Flight(Curve({{position(), {}, out}, {goal, in}}), 120);
//   setPosition(flight.place());
//   if (flight.isOver()) arrive();
//   flight.step(dt * pace());
#pragma once
#include "content/monster/Record.h"
#include "engine/math/Easing.h"

struct Flight {
    Curve course;
    double duration = 0, time = 0; // seconds
    Easing easing = Easing::Quad;
    Way way = Way::InOut;

    Flight() = default;
    // With a speed of 0 the flight is over at once.
    Flight(Curve along, double speed, Easing easing = Easing::Quad, Way way = Way::InOut)
        : course(std::move(along)), duration(speed > 0 ? course.length() / speed : 0), easing(easing),
          way(way) {}

    void step(double seconds) { time += seconds; }
    bool isOver() const { return time >= duration; }
    double progress() const { // pixels along the curve
        return isOver() ? course.length() : eased(time / duration, easing, way) * course.length();
    }
    Vec2 place() const { return course.at(progress()); }
    Vec2 direction() const { return course.direction(progress()); }
    void record(Record& r) {
        r.curve(course), r.real(duration), r.real(time);
        r.choice(easing, Easing::Bounce), r.choice(way, Way::OutIn);
    }
};
