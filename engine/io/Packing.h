// Bytes made smaller, made text, and made into names.
#pragma once
#include "engine/core/Value.h"
#include <optional>
#include <span>

Bytes pack(std::span<const uint8_t> plain);
// The plain size travels beside the packed bytes. None unless it is exact and within `most`, which is
// checked before any memory is taken.
constexpr int64_t MOST_UNPACKED = 64 << 20;
std::optional<Bytes> unpack(std::span<const uint8_t> packed, int64_t plainSize, int64_t most = MOST_UNPACKED);

std::string toBase64(std::span<const uint8_t> bytes);
std::optional<Bytes> fromBase64(std::string_view text);

std::string md5Hex(std::string_view text); // small letters
std::string makeUuid();                    // version 4: "0b9f3e62-8a54-4c1d-9d0e-5f6a7b8c9d01"
