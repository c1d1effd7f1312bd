// Digits that can be told apart at a glance: four pixels wide and six high. Also '+'.
#pragma once
#include "art/Drawing.h"

void number(Drawing& d, int x, int y, char sign, Material material, int tone);
