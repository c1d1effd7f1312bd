// One picture of all sprites, animations as film strips, to judge them by.
#pragma once
#include "art/Press.h"

// Only sheets whose path holds one of the words; without words, all.
void writeContactSheet(const std::string& file, const Mood& mood, const std::vector<std::string>& words,
                       int zoom = 4);
