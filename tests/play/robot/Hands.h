// The keys of a player made of code. It holds those that were asked for in this step, and releases all
// others.
//   hands.hold("ui_down");                // as long as it says so in each step
//   hands.tap("kolv_battle");             // again after a fifth of a second at the earliest
//   hands.settle();                       // once a step, last
#pragma once
#include <map>
#include <set>
#include <string>

class Hands {
public:
    explicit Hands(int device) : device(device) {}
    void hold(const std::string& action) { wanted.insert(action); }
    void tap(const std::string& action) {
        if (resting.try_emplace(action, STEPS_BETWEEN_TAPS).second) hold(action);
    }
    void settle();

private:
    static constexpr int STEPS_BETWEEN_TAPS = 12;
    const int device;
    std::set<std::string> wanted, held;
    std::map<std::string, int> resting; // steps until a key may be tapped again
};
