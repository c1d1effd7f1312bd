// Writes and reads the head of a call's packet: all before the arguments.
#pragma once
#include "engine/core/Value.h"
#include <span>
#include <string>

// Writes seven bits in each byte; the highest bit says that another byte follows.
inline void putNumber(Bytes& out, uint32_t number) {
    for (; number >= 0x80; number >>= 7) out.push_back(uint8_t(number | 0x80));
    out.push_back(uint8_t(number));
}
inline void putText(Bytes& out, std::string_view text) {
    putNumber(out, uint32_t(text.size()));
    out.insert(out.end(), text.begin(), text.end());
}

class PacketReader { // after the first fault `ok` is false, and everything reads as 0
public:
    explicit PacketReader(std::span<const uint8_t> packet) : rest(packet) {}
    bool ok = true;
    std::span<const uint8_t> rest;

    uint32_t number() {
        uint64_t all = 0;
        for (int shift = 0; shift < 35 && !rest.empty(); shift += 7) {
            uint8_t part = rest.front();
            rest = rest.subspan(1);
            all |= uint64_t(part & 0x7f) << shift;
            if (part < 0x80 && all <= UINT32_MAX) return uint32_t(all);
        }
        return fail(), 0;
    }
    // Refuses control characters, as names from other peers are written to the log.
    std::string text(size_t longest) {
        size_t size = number();
        if (size > longest || size > rest.size()) return fail(), "";
        std::string text(rest.begin(), rest.begin() + long(size));
        rest = rest.subspan(size);
        for (char c : text)
            if (uint8_t(c) < 0x20) return fail(), "";
        return text;
    }

private:
    void fail() { ok = false, rest = {}; }
};
