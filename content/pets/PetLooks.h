// The pictures of the pets, in any size: for the Kolv, and for the panels where players choose one.
#pragma once
#include "art/Album.h"

enum class Mood : uint8_t { Idle, Acts, Sleeps };
inline constexpr int PETS = 13;

// Pictures of 14 x 14 pixels times `size`; `t` runs from 0 to 1 through the animation.
void paintPet(Drawing& d, int number, double t, Mood mood, double size = 1);
