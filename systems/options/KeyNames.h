// What players read on a key, in their language: "Leertaste" instead of "Space".
#pragma once
#include "engine/input/InputEvent.h"
#include <string>

std::string nameOfKey(Key key);
