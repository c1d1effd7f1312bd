/*
 * Works in three lazy stages: `prepare` shapes each paragraph as one long line, `breakLines` cuts
 * these to a width, and `place` turns the lines into quads that `draw` shows. Each stage keeps its
 * result together with the state for which it holds, and when it runs again it invalidates the
 * next: `prepare` resets `brokenAt`, `breakLines` resets `shownSharpness`. So `set` only needs to
 * reset `knownFonts`. Carets are measured on lines made without a width.
 */
#include "engine/ui/TextLayout.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Fonts.h"
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

namespace {
constexpr double TOLERANCE_PIXELS = 0.01; // for rounding errors

bool isBlank(char32_t letter) { return u_isUWhiteSpace(UChar32(letter)); }

// Finds where lines may be broken. Thai and Japanese need a dictionary for this, which is loaded once.
struct LineBreaker : Room {
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator* iterator = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    ~LineBreaker() override { ubrk_close(iterator); }

    // ICU counts in UTF-16 units, the rest of the layout in letters. For an emoji followed by `a`,
    // `letterOf` is 0, 0, 1, and then 2 for the end, which ICU reports as a boundary too.
    std::vector<bool> breaksIn(std::u32string_view letters) {
        std::u16string units;
        std::vector<size_t> letterOf; // for each UTF-16 unit, as some letters take two
        for (size_t i = 0; i < letters.size(); ++i) {
            if (letters[i] > 0xFFFF) units += U16_LEAD(letters[i]);
            units += letters[i] > 0xFFFF ? U16_TRAIL(letters[i]) : char16_t(letters[i]);
            letterOf.resize(units.size(), i);
        }
        letterOf.push_back(letters.size());

        std::vector<bool> breaks(letters.size() + 1);
        error = U_ZERO_ERROR;
        ubrk_setText(iterator, units.data(), int32_t(units.size()), &error);
        // All flags stay false then, and `breakParagraph` cuts lines wherever the width ends.
        if (U_FAILURE(error)) return breaks;
        for (int32_t at = ubrk_first(iterator); at != UBRK_DONE; at = ubrk_next(iterator))
            breaks[letterOf[size_t(at)]] = true;
        return breaks;
    }
};

// The width that each letter adds to its line.
std::vector<float> widthsOf(const TextLine& line) {
    // Glyphs stand in screen order, so their widths are added up by letter. If one glyph stands
    // for two letters, the first gets the whole width and the second 0.
    std::vector<float> widths(line.last - line.first);
    for (auto& glyph : line.glyphs) widths[glyph.letter - line.first] += glyph.advance;
    return widths;
}
} // namespace

void TextLayout::set(std::vector<TextSpan> spans) {
    text = SpannedText(std::move(spans));
    knownFonts = 0;
}

// ---- lines ----

void TextLayout::prepare() const {
    if (std::exchange(knownFonts, fonts().changes()) == fonts().changes()) return;
    brokenAt = -1;
    breaks.clear();
    paragraphs.clear();
    // With `<=`, a text that ends with a line break gets an empty last line, and an empty text
    // gets one line: "a\n" makes 0 to 1 and 2 to 2. `caretAt` relies on there being a first line.
    for (size_t first = 0; first <= text.letters.size();) {
        size_t end = std::min(text.letters.find(U'\n', first), text.letters.size());
        bool backwards = readsBackwards(std::u32string_view(text.letters).substr(first, end - first));
        paragraphs.push_back(TextLine::of(text, uint32_t(first), uint32_t(end), backwards));
        first = end + 1;
    }
}

double TextLayout::widestWord() const {
    prepare();
    if (!breaks.empty()) return widest;
    breaks = Program::current->room<LineBreaker>().breaksIn(text.letters);
    widest = 0;
    for (auto& paragraph : paragraphs) {
        auto widths = widthsOf(paragraph);
        double word = 0, blanks = 0; // blanks at the end of a word don't count
        for (uint32_t i = paragraph.first; i < paragraph.last; ++i) {
            if (breaks[i]) word = blanks = 0;
            double width = widths[i - paragraph.first];
            // Blanks wait until a letter follows without a break in between, so a no-break space
            // counts as part of its word.
            if (isBlank(text.letters[i]))
                blanks += width;
            else
                word += std::exchange(blanks, 0) + width;
            widest = std::max(widest, word);
        }
    }
    return widest;
}

void TextLayout::breakLines(double width) const {
    prepare();
    if (std::exchange(brokenAt, width) == width) return;
    // 0 can't match in `draw`, which returns early for it, so the quads will be placed again.
    shownSharpness = 0;
    lines.clear();
    for (auto& paragraph : paragraphs)
        if (width <= 0 || paragraph.width <= width + TOLERANCE_PIXELS)
            lines.push_back(paragraph);
        else
            breakParagraph(paragraph, width);
}

void TextLayout::breakParagraph(const TextLine& paragraph, double width) const {
    widestWord(); // works out `breaks`
    auto widths = widthsOf(paragraph);
    auto finish = [&](uint32_t first, uint32_t last) {
        while (last > first && isBlank(text.letters[last - 1])) --last; // blanks may reach beyond the width
        lines.push_back(TextLine::of(text, first, last, paragraph.backwards));
    };
    uint32_t first = paragraph.first, end = first; // `end`: after the last word that fits into the line
    double used = 0, usedAtEnd = 0;
    // Take two words of two letters, each letter 10 wide, a blank of 5 between them, and a width
    // of 30. At the second word's first letter, `used` is 35 and `usedAtEnd` 25: the line ends
    // before that word, and the next one goes on with `used` at 10.
    for (uint32_t i = first; i < paragraph.last; ++i) {
        if (breaks[i]) end = i, usedAtEnd = used;
        used += widths[i - paragraph.first];
        // A line takes its first letter even if that is too wide; otherwise an empty line would
        // come before it.
        if (used <= width + TOLERANCE_PIXELS || isBlank(text.letters[i]) || i == first) continue;
        if (end == first) end = i, usedAtEnd = used - widths[i - paragraph.first]; // cuts a long word
        finish(first, end);
        first = end;
        used -= usedAtEnd;
    }
    finish(first, paragraph.last);
}

Vec2 TextLayout::size(double width) const {
    breakLines(width);
    double widestLine = 0, height = 0;
    for (auto& line : lines) {
        widestLine = std::max(widestLine, double(line.width));
        height += line.height();
    }
    if (!text.spans.empty()) height += double(lines.size() - 1) * text.spans[0].settings->lineSpacing();
    // A width of 120.004 gives 120, not 121. `breakLines` allows the same tolerance, so a text
    // still fits into its own size.
    return Vec2(widestLine - TOLERANCE_PIXELS, height - TOLERANCE_PIXELS).ceil();
}

// ---- drawing ----

void TextLayout::draw(Canvas& canvas, const Place& at, const Colour& tint) const {
    double sharpness = canvas.sharpness(), now = double(Program::current->milliseconds()) / 1000;
    if (sharpness <= 0 || text.letters.empty()) return;
    breakLines(at.width);
    if (sharpness != shownSharpness || at != shownAt || knownSheets != fonts().sheetAge())
        place(at, sharpness);
    for (auto& [kind, sheet, to, uv, number] : quads) {
        auto& span = text.spans[number];
        auto& settings = *span.settings;
        Colour colour = kind == Quad::Shadow    ? settings.shadowColour
                        : kind == Quad::Outline ? settings.outlineColour
                        : kind == Quad::Letter  ? span.colour.value_or(settings.colour)
                                                : Colour();
        Rect shown = to;
        if (span.wave != 0)
            shown.position.y += float(span.wave * std::sin(now * span.waveSpeed + to.position.x / span.size));
        canvas.quad(sheet, shown, uv, colour * tint);
    }
}

void TextLayout::place(const Place& at, double sharpness) const {
    shownSharpness = sharpness;
    shownAt = at;
    // Noted before the glyphs are fetched: if fetching changes the age, the next `draw` places
    // everything again.
    knownSheets = fonts().sheetAge();
    quads.clear();
    // Draws all shadows first, then all outlines, then the letters, as neighbours overlap.
    for (auto kind : {Quad::Shadow, Quad::Outline, Quad::Letter}) {
        double top = at.at.y;
        for (auto& line : lines) {
            // In a room of 200, a line of 150 leaves 50 free. With `align` 0 it starts at 0, or at
            // 50 if it reads backwards.
            double free = std::floor(std::max(0.0, at.room - line.width));
            Vec2 start(at.at.x + free * (line.backwards ? 1 - at.align : at.align), top + line.ascent);
            for (auto& glyph : line.glyphs) place(glyph, start, kind, sharpness);
            top += line.height() + text.spans[0].settings->lineSpacing();
        }
    }
}

void TextLayout::place(const TextLine::Glyph& glyph, Vec2 line, Quad::Kind kind, double sharpness) const {
    uint32_t number = text.spanNumbers[glyph.letter];
    auto& span = text.spans[number];
    auto& settings = *span.settings;
    Vec2 pen = line + Vec2(glyph.x, glyph.y);
    if (!glyph.face) {
        Rect to((pen * sharpness).round() / sharpness, span.pictureSize);
        if (kind == Quad::Letter) quads.push_back({Quad::Picture, span.picture, to, {0, 0, 1, 1}, number});
        return;
    }
    if (kind == Quad::Shadow && settings.shadow() == Vec2()) return;
    if (kind == Quad::Outline && settings.outline() <= 0) return;
    if (kind == Quad::Shadow) pen += settings.shadow();

    // For sharp letters: rounds y to whole pixels, and x to quarters of a pixel. Pixel fonts need whole ones.
    pen = pen * sharpness;
    // A pen at 10.3 pixels gives 41 quarters: the whole pixel 10 (`>> 2`) and the fraction 1 (`&
    // 3`). At -0.25 they are -1 and 3, so this also holds left of 0.
    int quarters = int(std::floor(pen.x * 4 + 0.5));
    if (glyph.face->pixels) quarters = int(std::floor(pen.x + 0.5)) * 4;
    // Counts in half pixels. The limit 255 keeps the outline within its uint8_t. A shadow gets the
    // outline's width as well, so it matches the outlined letter.
    auto halves = [&](double length, int most) { return clamp(int(length * sharpness * 2 + 0.5), 0, most); };
    auto& picture =
        fonts().glyph({.face = glyph.face,
                       .number = glyph.number,
                       .size = uint16_t(halves(span.size, 1000)),
                       .fraction = uint8_t(quarters & 3),
                       .outline = uint8_t(kind == Quad::Letter ? 0 : halves(settings.outline(), 255))});
    if (!picture.sheet) return;
    Vec2 corner = Vec2(quarters >> 2, std::floor(pen.y + 0.5)) + picture.offset;
    quads.push_back(
        {kind, picture.sheet, {corner / sharpness, picture.size / sharpness}, picture.uv, number});
}

// ---- carets ----

double TextLayout::caretAt(size_t letter) const {
    breakLines(0);
    double end = 0; // the x at which the letter before ends
    for (auto& glyph : lines.front().glyphs) {
        // The place before a letter that reads backwards is its right side. Behind the last letter
        // no glyph matches, so the end of the letter before it counts.
        bool backwards = readsBackwards({&text.letters[glyph.letter], 1});
        if (glyph.letter == letter) return backwards ? glyph.end() : glyph.x;
        if (glyph.letter + 1 == letter) end = backwards ? glyph.x : glyph.end();
    }
    return end;
}

size_t TextLayout::letterAt(double x) const {
    size_t nearest = 0;
    // Tries every place, because x doesn't grow steadily with the index where directions are
    // mixed. On a tie, the earlier place wins.
    for (size_t i = 1; i <= text.letters.size(); ++i)
        if (std::abs(caretAt(i) - x) < std::abs(caretAt(nearest) - x)) nearest = i;
    return nearest;
}
