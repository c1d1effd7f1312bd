// Finds texts in a picture that are hard to read: they leave the picture, cover another text, or have too
// small letters.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> stumbles();
