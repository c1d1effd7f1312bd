// A key that acts repeatedly while it is held, first after a moment and then faster and faster.
//   if (pickup.isDue(dt)) tarrow->pickupHold();      // in each frame
//   if (pickup.release()) tarrow->pickupHit();       // a short press
#pragma once
#include <algorithm>
#include <utility>

class RepeatingKey {
public:
    static constexpr double ONCE = 1e9; // as `start`: the key acts only once

    // `start` is the first pause between two actions in seconds, `floor` the shortest.
    RepeatingKey(double start, double floor) : start(start), floor(floor) {}

    bool isDown() const { return down; }
    bool hasActed() const { return acted; } // since it was pressed
    void press() { down = true, acted = false, time = 0; }
    bool release() { return std::exchange(down, false) && !acted; } // true after a short press
    void clear() { down = acted = false; }
    void countAsHeld() { acted = true; } // call this if the hold has already had its effect in other code
    void hurry() { time = std::max(time, FIRST_ACTION_SECONDS); }

    // Call this once a frame. The pauses between actions start anew only after a whole frame without the key:
    // a player who releases it and presses again at once keeps the pace.
    bool isDue(double dt) {
        if (!down) {
            interval = start;
            return false;
        }
        if ((time += dt) <= FIRST_ACTION_SECONDS) return false;
        time -= interval;
        interval = std::max(floor, interval * NEXT_PAUSE_FACTOR);
        return acted = true;
    }

private:
    static constexpr double FIRST_ACTION_SECONDS = 0.3, NEXT_PAUSE_FACTOR = 0.6;
    double start, floor, interval = start, time = 0;
    bool down = false, acted = false;
};
