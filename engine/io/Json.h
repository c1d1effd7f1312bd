// Standard JSON for saves, settings and web services. Keys keep their order.
// JSON has fewer kinds than Value: the others are written as texts (see TextForm.h). All numbers are read as
// reals, exact up to 2^53 for whole ones, and all keys as texts.
#pragma once
#include "engine/core/TextForm.h"

enum class JsonLook : uint8_t { Compact, Sorted, Indented }; // Sorted: compact, keys in alphabetical order

std::string toJson(const Value& value, JsonLook look = JsonLook::Compact);
Value fromJson(std::string_view text, TextFault* fault = nullptr); // none if the text has any fault
