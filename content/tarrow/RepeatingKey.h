// A key that acts again and again while it is held: at first after a moment, then faster and faster.
//   if (pickup.isDue(dt)) tarrow->pickupHold();      // in each frame
//   if (pickup.release()) tarrow->pickupHit();       // a short press
#pragma once
#include <algorithm>
#include <utility>

class RepeatingKey {
public:
    static constexpr double ONCE = 1e9; // as the pause: it acts a single time

    // The first pause between two acts, in seconds, and the shortest.
    RepeatingKey(double start, double floor) : start(start), floor(floor) {}

    bool isDown() const { return down; }
    bool hasActed() const { return acted; } // since it was pressed
    void press() { down = true, acted = false, time = 0; }
    bool release() { return std::exchange(down, false) && !acted; } // was that a short press?
    void clear() { down = acted = false; }
    void countAsHeld() { acted = true; } // somebody saw to it that a hold has had its effect
    void hurry() { time = std::max(time, FIRST); }

    // Once a frame. The pause begins anew in a frame without the key alone: who lets go and presses again at
    // once keeps the pace.
    bool isDue(double dt) {
        if (!down) {
            interval = start;
            return false;
        }
        if ((time += dt) <= FIRST) return false;
        time -= interval;
        interval = std::max(floor, interval * FASTER);
        return acted = true;
    }

private:
    static constexpr double FIRST = 0.3, FASTER = 0.6;
    double start, floor, interval = start, time = 0;
    bool down = false, acted = false;
};
