/*
 * Turns bytes into base-85 text and back, one group at a time: up to four bytes form a big-endian
 * 32-bit number, which is written as base-85 digits, highest first. A last group of n bytes takes
 * n + 1 characters, so the text's length alone tells `decode` how many bytes to return.
 */
#include "systems/network/Base85.h"
#include "engine/core/Text.h"
#include "engine/scene/Program.h"
#include <algorithm>

std::string Base85::encode(std::span<const uint8_t> bytes) {
    std::string text;
    for (; !bytes.empty(); bytes = bytes.subspan(std::min<size_t>(4, bytes.size()))) {
        uint32_t group = 0;
        for (size_t i = 0; i < 4; ++i) group = group << 8 | (i < bytes.size() ? bytes[i] : 0);
        for (size_t i = 0; i < std::min<size_t>(5, bytes.size() + 1); ++i)
            text += ASCII85_CHARS[group / POW85[i] % 85];
    }
    return text;
}

Bytes Base85::decode(std::string_view text) {
    if (size_t wrong = text.find_first_not_of(ASCII85_CHARS); wrong != text.npos) {
        Program::current->log.error("Invalid base85 character: " + firstOf(text.substr(wrong), 1));
        return {};
    }
    Bytes bytes;
    for (; !text.empty(); text.remove_prefix(std::min<size_t>(5, text.size()))) {
        size_t length = std::min<size_t>(5, text.size());
        uint32_t group = 0; // missing last digits count as 85: with 0 the last byte would be too low
        for (size_t i = 0; i < 5; ++i)
            group += i < length ? uint32_t(text[i] - ASCII85_CHARS[0]) * POW85[i] : POW85[i - 1];
        for (size_t i = 0; i + 1 < length; ++i) bytes.push_back(uint8_t(group >> (24 - 8 * i)));
    }
    return bytes;
}
