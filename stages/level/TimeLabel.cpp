/*
 * Adds up frame times and carries each full minute before writing the label.
 */
#include "stages/level/TimeLabel.h"
#include <algorithm>
#include <cmath>

REGISTER(TimeLabel, c) {}

void TimeLabel::frame(double dt) {
    seconds += dt;
    if (seconds >= 60) seconds -= 60, ++minutes;
    // 59.7 seconds round to 60, which the clamp holds at 59 until the minute is full.
    setText(std::to_string(minutes) + ":" + std::to_string(std::clamp(std::lround(seconds), 0l, 59l)));
}
