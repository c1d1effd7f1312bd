// The fields of a .yaml file of the project, by its path without ending. What is missing or wrong logs a
// line.
#pragma once
#include "engine/core/Value.h"

Dict fieldsIn(std::string_view path);
