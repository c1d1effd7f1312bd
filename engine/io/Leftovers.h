// A writer that is killed leaves the file that it was writing, hidden from `Folder::list`.
#pragma once
#include "engine/io/Files.h"

void clearLeftovers(const Folder& folder, std::string_view path = ""); // of writers that are no more
