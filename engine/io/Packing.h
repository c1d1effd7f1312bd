// Compression, base64, hashes and unique ids.
#pragma once
#include "engine/core/Value.h"
#include <optional>
#include <span>

Bytes pack(std::span<const uint8_t> plain);
constexpr int64_t MOST_UNPACKED_BYTES = 64 << 20;
// `plainSize`, the number of bytes before packing, has to be stored or sent beside the packed bytes. Returns
// none if it is wrong or above `most`, before any memory is allocated, and also if the bytes are damaged.
std::optional<Bytes> unpack(std::span<const uint8_t> packed, int64_t plainSize,
                            int64_t most = MOST_UNPACKED_BYTES);

std::string toBase64(std::span<const uint8_t> bytes);
std::optional<Bytes> fromBase64(std::string_view text);

std::string md5Hex(std::string_view text); // hexadecimal digits in lower case
std::string makeUuid();                    // version 4: "0b9f3e62-8a54-4c1d-9d0e-5f6a7b8c9d01"
