// One line of text: its letters in the order on the screen, each with a font that contains it.
#pragma once
#include "engine/render/Texture.h"
#include "engine/ui/FontSettings.h"
#include <optional>

struct Face;

struct TextSpan { // a part of a text with one look, or a picture
    std::string text;
    Shared<FontSettings> settings{};
    std::optional<Colour> colour{}; // replaces the colour of the settings
    Shared<Texture> picture{};
    Vec2 pictureSize{};
    double wave = 0, waveSpeed = 0; // letters move up and down: height in pixels, and radians a second
    double size = 0;                // least size of the letters; 0: as in the settings
};

struct SpannedText {
    static constexpr char32_t PICTURE = 0xFFFC; // the character that stands for a picture

    SpannedText() = default;
    explicit SpannedText(std::vector<TextSpan> spans);
    const TextSpan& spanOf(uint32_t letter) const { return spans[spanNumbers[letter]]; }

    // The constructor fills in missing `settings`, and replaces each `size` by the size to draw at.
    std::vector<TextSpan> spans;
    std::u32string letters;
    std::vector<uint32_t> spanNumbers; // the span of each letter
};

struct TextLine {
    struct Glyph {
        const Face* face;        // nullptr for a picture
        uint32_t number, letter; // index of the glyph in the font, and of its letter in the text
        float x, y, advance;     // pixels from the line's start and from its base line
        float end() const { return x + advance; }
    };
    static TextLine of(const SpannedText& text, uint32_t first, uint32_t last, bool backwards);

    uint32_t first, last; // range of letters in the text
    bool backwards;       // true if the line reads from right to left, as in Arabic
    std::vector<Glyph> glyphs{};
    float width = 0, ascent = 0, descent = 0;
    float height() const { return ascent + descent; }
};

bool readsBackwards(std::u32string_view letters); // the first letter with a direction decides
