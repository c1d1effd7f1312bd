// A killed program leaves hidden files that it was writing. Deletes them, except those of running programs.
#pragma once
#include "engine/io/Files.h"

void clearLeftovers(const Folder& folder, std::string_view path = "");
