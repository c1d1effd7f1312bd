/*
 * Plays a list of parts in rows: parts joined by withIt run side by side, and each later row
 * starts with the time the row before left over. The building methods append a part or change the
 * last one, so ease, delay and withIt need a part to exist. The tree calls advance with frame or
 * step time, and run moves each part of the present row.
 */
#include "engine/scene/Tween.h"

Value blend(const Value& from, const Value& to, double share) {
    using Kind = Value::Kind;
    // The kind of `from` decides the kind of the result. Whole numbers blend as reals: from 0 to 5
    // at a share of 0.5 gives 2.5.
    switch (from.kind()) {
    case Kind::Vec2:
    case Kind::Vec2i: return from.vec2().lerp(to.vec2(), share);
    case Kind::Colour: return from.colour().lerp(to.colour(), share);
    case Kind::Whole:
    case Kind::Real: return from.real() + (to.real() - from.real()) * share;
    default: return share < 1 ? from : to;
    }
}

Tween& Tween::add(Part part) {
    parts.push_back(std::move(part));
    return *this;
}

Tween& Tween::to(Object* target, std::string field, Value goal, double seconds) {
    // The raw pointer is only used while the part's weak `target` is alive, which run checks
    // before it reads or writes.
    auto read = [target, field] { return getField(*target, field); };
    auto write = [target, field](const Value& value) { setField(*target, field, value); };
    return add({.seconds = seconds, .write = write, .read = read, .goal = std::move(goal), .target = target});
}
Tween& Tween::fromTo(Object* target, std::string field, Value start, Value goal, double seconds) {
    to(target, std::move(field), std::move(goal), seconds);
    // Replaces the reader that `to` has just set, so the field's present value is ignored.
    parts.back().read = [start] { return start; };
    return *this;
}
Tween& Tween::feedValue(Value from, Value to, double seconds, std::function<void(const Value&)> taker,
                        Object* target) {
    auto read = [from] { return from; };
    return add({.seconds = seconds,
                .write = std::move(taker),
                .read = read,
                .goal = std::move(to),
                .target = target});
}
Tween& Tween::wait(double seconds) { return add({.seconds = seconds}); }
Tween& Tween::call(std::function<void()> call) { return add({.call = std::move(call)}); }

Tween& Tween::ease(Easing easing, Way way) {
    parts.back().easing = easing;
    parts.back().way = way;
    return *this;
}
Tween& Tween::delay(double seconds) {
    parts.back().delay = seconds;
    return *this;
}
Tween& Tween::withIt() {
    parts.back().withNext = true;
    return *this;
}
Tween& Tween::loop(int times) {
    rounds = times;
    return *this;
}
Tween& Tween::onSteps(bool value) {
    steps = value;
    return *this;
}
void Tween::kill() { over = true; }

// Moves a part of the tween on. Returns the time that is left after the part's end, or -1 if it goes on. If
// its target was deleted, it ends at once.
double Tween::run(Part& part, double dt) {
    // A finished part hands back all of dt, so it doesn't hold up slower parts of its row.
    if (part.over) return dt;
    part.passed += dt;
    // With a delay of 0.2 and 0.3 seconds, a `passed` of 0.6 leaves a rest of 0.1 for the next
    // row.
    double rest = part.passed - part.delay - part.seconds;
    bool orphan = part.target.gone();
    if (part.passed + 1e-9 < part.delay && !orphan) return -1;

    // The exchange comes first, so the start value is read once per round, after the delay.
    if (!std::exchange(part.begun, true) && part.read && !orphan) part.start = part.read();
    bool ends = rest > -1e-9 || orphan;
    if (ends) part.over = true;
    if (part.write && !orphan) {
        // A part of 0 seconds has ended by now and takes the share of 1, so the division isn't
        // reached.
        double share = ends ? 1 : (part.passed - part.delay) / part.seconds;
        part.write(ends ? part.goal : blend(part.start, part.goal, eased(share, part.easing, part.way)));
    }
    if (ends && part.call) part.call();
    return ends ? (orphan ? dt : std::min(dt, std::max(rest, 0.0))) : -1;
}

void Tween::advance(double dt) {
    if (paused) return;
    dt *= speed;
    time += dt;
    size_t restarts = 0; // stops a loop whose steps take no time, which would never return
    while (!over && !paused) {
        if (row >= parts.size()) {
            // loop(3) plays three rounds: `rounds` falls to 2, 1 and then 0, which ends the tween.
            // FOREVER skips the countdown.
            if (parts.empty() || (rounds != FOREVER && --rounds <= 0)) {
                over = true;
                finished();
                return;
            }
            // Clearing `begun` makes each round read its start values afresh.
            for (auto& part : parts) part.passed = 0, part.begun = part.over = false;
            row = 0;
            if (++restarts > 1) return;
        }
        size_t end = row;
        while (end + 1 < parts.size() && parts[end].withNext) ++end;
        double left = dt;
        // The slowest part decides: rests of 0.06 and 0.02 pass on 0.02, and a single -1 keeps the
        // whole row running.
        for (size_t i = row; i <= end && !over; ++i) left = std::min(left, run(parts[i], dt));
        if (left < 0) return;
        row = end + 1;
        dt = left;
    }
}
