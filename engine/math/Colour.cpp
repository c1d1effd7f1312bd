/*
 * Converts colours to and from hex text and hue, saturation and value. Text holds whole bytes, so
 * a round trip rounds each part to a multiple of 1/255. The hue functions count the circle in
 * sixths, with red, green and blue two sixths apart.
 */
#include "engine/math/Colour.h"
#include <algorithm>
#include <charconv>

Colour Colour::fromHex(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return WHITE;
    uint32_t bits = 0;
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    if (fault != std::errc() || end != text.data() + text.size()) return WHITE;
    // Six digits get full opacity: ff8000 becomes ff8000ff.
    if (text.size() == 6) bits = bits << 8 | 255;
    return fromBytes(bits >> 24, bits >> 16 & 255, bits >> 8 & 255, bits & 255);
}

std::string Colour::toHex(bool withAlpha) const {
    constexpr char DIGITS[] = "0123456789abcdef";
    std::string text;
    for (float part : {r, g, b, a}) {
        // Tints may exceed 1; clamping keeps both digit indices within 0 to 15.
        int byte = roundHalfAway(clamp(part, 0, 1) * 255);
        text += {DIGITS[byte / 16], DIGITS[byte % 16]};
    }
    if (!withAlpha) text.resize(6);
    return text;
}

Colour Colour::fromHsv(double hue, double saturation, double value, double alpha) {
    // Around the circle of hues, each of red, green and blue is full for a third, falls for a sixth, is
    // missing for a third and rises for a sixth.
    auto part = [=](double fullAt) {
        // Sixths from the full hue, 0 to 3: at hue 1/6, red and green are 1 away and full, blue 3
        // away.
        double off = std::fabs(wrap(hue - fullAt, -0.5, 0.5)) * 6;
        return value * (1 - saturation * clamp(off - 1, 0, 1));
    };
    return {part(0), part(1 / 3.0), part(2 / 3.0), alpha};
}

double Colour::value() const { return std::max({r, g, b}); }

double Colour::saturation() const {
    double most = value(), least = std::min({r, g, b});
    return most > 0 ? (most - least) / most : 0;
}

double Colour::hue() const {
    double most = value(), span = most - std::min({r, g, b});
    if (span == 0) return 0;
    // The red case gives -1 to 1; magenta's -1 wraps to 5/6.
    double sixths = most == r ? (g - b) / span : most == g ? 2 + (b - r) / span : 4 + (r - g) / span;
    return wrap(sixths / 6, 0.0, 1.0);
}
