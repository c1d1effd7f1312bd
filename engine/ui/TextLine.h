// The letters of one line in the order in which they show, each with a font that has it.
#pragma once
#include "engine/render/Texture.h"
#include "engine/ui/FontSettings.h"
#include <optional>

struct Face;

struct TextSpan { // a stretch of text with one look, or a picture
    std::string text;
    Shared<FontSettings> settings{};
    std::optional<Colour> colour{}; // instead of the settings' own
    Shared<Texture> picture{};
    Vec2 pictureSize{};
    double wave = 0, waveSpeed = 0; // its letters go up and down: pixels, and radians a second
    double size = 0;                // of its letters, if the settings have smaller ones
};

struct SpannedText {
    static constexpr char32_t PICTURE = 0xFFFC; // stands for one among the letters

    SpannedText() = default;
    explicit SpannedText(std::vector<TextSpan> spans);
    const TextSpan& spanOf(uint32_t letter) const { return spans[spanNumbers[letter]]; }

    std::vector<TextSpan> spans; // all have settings
    std::u32string letters;
    std::vector<uint32_t> spanNumbers; // of each letter
};

struct TextLine {
    struct Glyph {
        const Face* face;        // none: a picture
        uint32_t number, letter; // which of its font, and of which letter
        float x, y, advance;     // from the line's start and its base line
        float end() const { return x + advance; }
    };
    static TextLine of(const SpannedText& text, uint32_t first, uint32_t last, bool backwards);

    uint32_t first, last; // letters
    bool backwards;       // begins at the right, as Arabic does
    std::vector<Glyph> glyphs{};
    float width = 0, ascent = 0, descent = 0;
    float height() const { return ascent + descent; }
};

bool readsBackwards(std::u32string_view letters); // the first that has a direction decides
