// What the pets look like, at any size: they sit at a Kolv, and on the panels where one chooses them.
#pragma once
#include "art/Album.h"

enum class Mood : uint8_t { Idle, Acts, Sleeps };
inline constexpr int PETS = 13;

// Pictures of 14 x 14 pixels times `size`; t runs through one animation.
void paintPet(Drawing& d, int number, double t, Mood mood, double size = 1);
