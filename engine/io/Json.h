// JSON as other programs know it, for saves, settings and services. Keys keep their order.
// It has fewer kinds than a Value: what it lacks is written as its text form in quotes, every number reads
// back as a real (whole ones exact up to 2^53) and every key as a text.
#pragma once
#include "engine/core/TextForm.h"

enum class JsonLook : uint8_t { Compact, Sorted, Indented }; // Sorted: compact, keys in order of letters

std::string toJson(const Value& value, JsonLook look = JsonLook::Compact);
Value fromJson(std::string_view text, TextFault* fault = nullptr); // none if anything is wrong with it
