// Writes bytes as text, five characters for four bytes, for services that only store texts.
#pragma once
#include "engine/core/Value.h"
#include <array>
#include <span>

struct Base85 {
    static constexpr std::string_view ASCII85_CHARS =
        "!\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ"
        "[\\]^_`abcdefghijklmnopqrstu";
    static constexpr std::array<uint32_t, 5> POW85 = {52200625, 614125, 7225, 85, 1};

    static std::string encode(std::span<const uint8_t> bytes);
    // Logs an error and returns nothing if the text has a character that Base85 doesn't use.
    static Bytes decode(std::string_view text);
};
