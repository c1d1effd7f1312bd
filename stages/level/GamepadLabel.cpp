/*
 * Rebuilds the list each frame, one name per line; without pads it is empty.
 */
#include "stages/level/GamepadLabel.h"
#include "engine/input/Input.h"

REGISTER(GamepadLabel, c) {}

void GamepadLabel::frame(double) {
    std::string names;
    for (int pad : input().pads()) names += (names.empty() ? "" : "\n") + input().padName(pad);
    setText(names);
}
