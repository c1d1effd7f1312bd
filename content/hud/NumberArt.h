// Draws a digit or '+', four pixels wide and six high.
#pragma once
#include "art/Drawing.h"

void number(Drawing& d, int x, int y, char sign, Material material, int tone);
