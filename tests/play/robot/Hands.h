// The keys that a player made of code presses. Those that are asked for in a step are held, all others
// released.
//   hands.hold("ui_down");                // holds the key in this step; repeat it in each step
//   hands.tap("kolv_battle");             // at most five times a second
//   hands.aim(way, *camera, from);        // with the mouse or, at a pad, with the right stick
//   hands.settle();                       // call this once a step, after all others
#pragma once
#include "engine/math/Vec2.h"
#include <map>
#include <optional>
#include <set>
#include <string>

class CameraBase;
class View;

Vec2 inWindow(const View& view, Vec2 place); // where the window shows a place of a view

class Hands {
public:
    explicit Hands(int device) : device(device) {}
    void hold(const std::string& action) { wanted.insert(action); }
    void tap(const std::string& action) {
        if (resting.try_emplace(action, STEPS_BETWEEN_TAPS).second) hold(action);
    }
    void aim(Vec2 way, const CameraBase& camera, Vec2 from);
    void settle();

private:
    void send(const std::string& action, bool pressed);
    static constexpr int STEPS_BETWEEN_TAPS = 12;
    const int device;
    std::optional<Vec2> pointer;                 // in the window, if the player aims with the mouse
    std::set<std::string> wanted, held, byMouse; // `byMouse`: those held with a mouse button
    std::map<std::string, int> resting;          // steps until a key may be tapped again
};
