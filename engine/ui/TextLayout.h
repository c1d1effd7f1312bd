// A text as it stands on the screen: broken into lines where its language allows it, with pictures between
// the letters. Worked out when it is first asked for, and kept.
#pragma once
#include "engine/ui/TextLine.h"

class Canvas;

class TextLayout {
public:
    void set(std::vector<TextSpan> spans);

    // Lines end at line breaks and, if a width is given, where the next word would not fit.
    Vec2 size(double width = 0) const;
    double widestWord() const;

    struct Place {
        Vec2 at;          // upper left
        double width = 0; // that lines are broken in; 0: only at line breaks
        double room = 0;  // that they are aligned in
        double align = 0; // 0: where reading begins, 1: where it ends
        bool operator==(const Place&) const = default;
    };
    void draw(Canvas& canvas, const Place& place, const Colour& tint = {}) const;

    // For a caret in a text of one line.
    double caretAt(size_t letter) const; // before that one
    size_t letterAt(double x) const;     // the nearest place for a caret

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
    // What was worked out, and for what.
    mutable uint32_t knownFonts = 0, knownSheets = 0;
    mutable std::vector<TextLine> paragraphs, lines;
    mutable std::vector<bool> breaks; // may a line begin with this letter?
    mutable double widest = 0, brokenAt = -1, shownSharpness = 0;
    mutable Place shownAt;
    mutable std::vector<Quad> quads;
};
