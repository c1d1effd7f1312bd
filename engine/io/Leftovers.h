// Deletes the hidden files that a killed program was writing. Keeps those of programs that still run.
#pragma once
#include "engine/io/Files.h"

void clearLeftovers(const Folder& folder, std::string_view path = "");
