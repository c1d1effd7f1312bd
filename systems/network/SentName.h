// A name that another machine sent, cleaned for the screen: one line of at most so many letters, without
// invisible characters or changes of writing direction.
#pragma once
#include <string>

std::string sentName(const std::string& text, size_t mostLetters);
