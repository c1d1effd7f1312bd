// Arranges a text for the screen: breaks it into lines as its language allows, and places letters and
// pictures. The result is kept until something changes.
#pragma once
#include "engine/ui/TextLine.h"

class Canvas;

class TextLayout {
public:
    void set(std::vector<TextSpan> spans);

    // The size of the text. With a width, lines are also broken between words to fit into it.
    Vec2 size(double width = 0) const;
    double widestWord() const;

    struct Place {
        Vec2 at;          // upper left corner
        double width = 0; // width to break lines at; 0: only at line breaks
        double room = 0;  // width in which lines are aligned
        double align = 0; // 0: at the side where reading begins, 1: where it ends
        bool operator==(const Place&) const = default;
    };
    void draw(Canvas& canvas, const Place& place, const Colour& tint = {}) const;

    // Places of the caret, only for texts of one line.
    double caretAt(size_t letter) const; // x before this letter
    size_t letterAt(double x) const;     // the letter before which the caret is nearest to x

private:
    struct Quad {
        enum Kind : uint8_t { Shadow, Outline, Letter, Picture } kind;
        Shared<Texture> sheet;
        Rect to, uv;
        uint32_t span;
    };
    void prepare() const;
    void breakLines(double width) const;
    void breakParagraph(const TextLine& paragraph, double width) const;
    void place(const Place& place, double sharpness) const;
    void place(const TextLine::Glyph& glyph, Vec2 line, Quad::Kind kind, double sharpness) const;

    SpannedText text;
    // Kept results, and the state for which they hold.
    mutable uint32_t knownFonts = 0, knownSheets = 0;
    mutable std::vector<TextLine> paragraphs, lines;
    mutable std::vector<bool> breaks; // tells for each letter whether a line may begin with it
    mutable double widest = 0, brokenAt = -1, shownSharpness = 0;
    mutable Place shownAt;
    mutable std::vector<Quad> quads;
};
