// The fields of a .yaml file of the project; its path is given without the ending. A missing or faulty file
// logs an error and gives no fields.
#pragma once
#include "engine/core/Value.h"

Dict fieldsIn(std::string_view path);
