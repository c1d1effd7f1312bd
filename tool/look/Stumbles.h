// What a reader stumbles over in a picture: a text that leaves it, and one that lies over another.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> stumbles();
