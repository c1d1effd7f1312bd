/*
 * Cuts, filters and trims a text in this order, so the limit on letters counts just those that are
 * left.
 */
#include "systems/network/SentName.h"
#include "engine/core/Text.h"

std::string sentName(const std::string& text, size_t mostLetters) {
    constexpr size_t MOST_READ_BYTES = 1024;
    // Cutting before decoding bounds the work for a huge text.
    auto letters = characters(text.substr(0, MOST_READ_BYTES));
    std::erase_if(letters, [](char32_t c) {
        return c < 0x20 || (c >= 0x7f && c < 0xa0) || (c >= 0x200b && c < 0x2010) ||
               (c >= 0x2028 && c < 0x2030) || (c >= 0x2060 && c < 0x2070) || c == 0xfeff;
    });
    return firstOf(trimmed(textOf(letters)), mostLetters);
}
