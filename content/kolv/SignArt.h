// A Kolv as an icon: a dome with two windows for eyes, which are closed once it has fallen.
#pragma once
#include "art/Drawing.h"

void signDome(Drawing& d, double x, double ground, double radius, bool awake = true);
