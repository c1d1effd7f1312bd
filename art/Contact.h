// Writes a picture of all sprites on one page, with animations as film strips, so that they can be compared.
#pragma once
#include "art/Press.h"

// Shows only sheets whose path contains one of the words; without words all.
void writeContactSheet(const std::string& file, const Mood& mood, const std::vector<std::string>& words,
                       int zoom = 4);
