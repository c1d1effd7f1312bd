// Settings files, made to be read and changed by people:
//
//     [move]
//     left=["keyboard:A", "gamepadaxis:0:-1", null]
//     name=Kolv
#pragma once
#include "engine/core/TextForm.h"

// A dictionary of sections, each with its values by key. Keys before the first section are in section "".
std::string toSettings(const Dict& sections);
// Skips blank lines and comments, which begin with ';' or '#'. None if another line is neither a section nor
// an entry.
std::optional<Dict> fromSettings(std::string_view text, TextFault* fault = nullptr);
