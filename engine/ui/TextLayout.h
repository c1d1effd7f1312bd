// A text as it stands on the screen: each script with a font that has it, in its own direction, broken into
// lines, with pictures between the letters. Worked out when it is first asked for, and kept.
#pragma once
#include "engine/render/Texture.h"
#include "engine/ui/FontSettings.h"
#include <optional>

class Canvas;
struct Face;

struct TextSpan { // a stretch of it with one look, or a picture
    std::string text;
    Shared<FontSettings> settings{};
    std::optional<Colour> colour{}; // instead of the settings' own
    Shared<Texture> picture{};
    Vec2 pictureSize{};
};

class TextLayout {
public:
    void set(std::vector<TextSpan> spans);
    const std::vector<TextSpan>& spans() const { return parts; }

    // Lines end at line breaks and, if a width is given, where the next word would not fit.
    Vec2 size(double width = 0) const;
    double widestWord() const;

    struct Place {
        Vec2 at;          // upper left
        double width = 0; // that lines are broken in; 0: only at line breaks
        double room = 0;  // that they are aligned in
        double align = 0; // 0: to the left, 1: to the right
        bool operator==(const Place&) const = default;
    };
    void draw(Canvas& canvas, const Place& place, const Colour& tint = {}) const;

    // For a caret in a text of one line.
    double caretAt(size_t character) const; // before that one
    size_t characterAt(double x) const;     // the nearest place for a caret

private:
    struct Glyph {
        const Face* face;
        uint32_t number, letter; // which of its font; of which letter
        float x, y, advance;     // from the line's start and its base line
    };
    struct Line {
        uint32_t first, last; // letters
        std::vector<Glyph> glyphs;
        float width = 0, ascent = 0, height = 0;
    };
    struct Quad {
        Shared<Texture> sheet;
        Rect to, uv;
        uint32_t span;
        enum Kind : uint8_t { Letter, Outline, Shadow, Picture } kind;
    };
    struct Shaper;
    void prepare() const;
    void breakLines(double width) const;
    void fill(const Place& place, double sharpness) const;
    const TextSpan& spanOf(uint32_t letter) const { return parts[spanNumbers[letter]]; }

    std::vector<TextSpan> parts;
    std::vector<uint32_t> spanNumbers; // of each letter
    std::u32string letters;

    // What was worked out, and for which fonts, width and sharpness.
    mutable uint32_t knownFonts = 0, knownSheets = 0;
    mutable std::vector<Line> paragraphs, lines; // as long as they are, and broken
    mutable std::vector<bool> breaks;            // may a line begin with this letter?
    mutable double brokenAt = -1, widest = 0, shownSharpness = 0;
    mutable Place shownAt;
    mutable std::vector<Quad> quads;
};
