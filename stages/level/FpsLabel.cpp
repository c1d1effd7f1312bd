/*
 * Polls F3 even while hidden, so that one key also brings the label back.
 */
#include "stages/level/FpsLabel.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"

REGISTER(FpsLabel, c) {}

void FpsLabel::frame(double) {
    if (input().justPressed("f3")) setVisible(!isVisible());
    if (isVisible()) setText(std::to_string(Program::current->room<Window>().framesPerSecond()));
}
