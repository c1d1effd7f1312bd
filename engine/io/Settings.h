// Settings files, made to be read and changed by people:
//
//     [move]
//     left=["keyboard:A", "gamepadaxis:0:-1", null]
//     name=Kolv
#pragma once
#include "engine/core/TextForm.h"

// Sections by name, in them values by key. Keys before the first section stand in "".
std::string toSettings(const Dict& sections);
// Blank lines and those that begin with ';' or '#' are skipped. None if a line is neither section nor entry.
std::optional<Dict> fromSettings(std::string_view text, TextFault* fault = nullptr);
