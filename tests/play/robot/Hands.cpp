#include "tests/play/robot/Hands.h"
#include "engine/input/Input.h"

void Hands::settle() {
    for (auto& action : held)
        if (!wanted.contains(action)) input().release(action, device);
    for (auto& action : wanted)
        if (!held.contains(action)) input().press(action, device);
    held = std::exchange(wanted, {});
    for (auto tap = resting.begin(); tap != resting.end();)
        if (--tap->second <= 0)
            tap = resting.erase(tap);
        else
            ++tap;
}
