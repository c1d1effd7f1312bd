// Values as bytes that read back equal, for packets and map files. Little-endian; each value tells its own
// kind and length. In a list that holds only numbers of one kind, each takes as few bytes as the largest
// needs.
#pragma once
#include "engine/core/TextForm.h"
#include <optional>
#include <span>

void writeValue(Bytes& out, const Value& value); // appends to `out`
Bytes toBytes(const Value& value);

// Reads the first value; `taken` is its length in bytes. Damaged data, data deeper than TextForm.h allows, or
// more than `mostValues` in one, gives none and takes all remaining bytes, so that a loop over values ends.
std::optional<Value> readValue(std::span<const uint8_t> from, size_t& taken, size_t mostValues = MOST_VALUES);
Value fromBytes(std::span<const uint8_t> from); // the first value, or none

bool isFinite(const Value& value); // false if any number in it is infinite or NaN
