// What a reader stumbles over in a picture: a text that leaves it, that lies over another, or whose letters are too
// small.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> stumbles();
