#include "engine/ui/TextLayout.h"
#include "engine/core/Text.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Fonts.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include <raqm.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

namespace {
constexpr char32_t PICTURE = 0xFFFC; // stands for a picture in the line
constexpr int EM = 1024;             // letters are measured this large, so that no rounding shows

// Finds out where lines may end; Thai and Japanese have no blanks, so this takes a dictionary.
struct LineBreaker : Room {
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator* iterator = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    ~LineBreaker() override { ubrk_close(iterator); }

    std::vector<bool> breaksIn(std::u32string_view letters) {
        std::vector<bool> breaks(letters.size() + 1);
        std::u16string text;
        std::vector<uint32_t> letterOf;
        for (uint32_t i = 0; i < letters.size(); ++i) {
            char16_t units[2];
            int count = 0;
            U16_APPEND_UNSAFE(units, count, letters[i]);
            text.append(units, size_t(count));
            letterOf.insert(letterOf.end(), size_t(count), i);
        }
        letterOf.push_back(uint32_t(letters.size()));
        error = U_ZERO_ERROR;
        ubrk_setText(iterator, text.data(), int32_t(text.size()), &error);
        if (U_FAILURE(error)) return breaks;
        for (int32_t at = ubrk_first(iterator); at != UBRK_DONE; at = ubrk_next(iterator))
            breaks[letterOf[size_t(at)]] = true;
        return breaks;
    }
};

bool isBlank(char32_t letter) { return u_isUWhiteSpace(UChar32(letter)); }
} // namespace

// Puts the letters of one line into order with libraqm.
struct TextLayout::Shaper {
    const TextLayout& text;
    raqm_t* line = raqm_create();
    ~Shaper() { raqm_destroy(line); }

    // The font of a letter: the first that has it. Marks and joiners stay with the letter they belong to.
    Face* faceOf(uint32_t letter, Face* before) const {
        auto& faces = fonts().facesOf(text.spanOf(letter).settings->font());
        UChar32 code = UChar32(text.letters[letter]);
        bool follows = u_getCombiningClass(code) || u_hasBinaryProperty(code, UCHAR_GRAPHEME_EXTEND) ||
                       u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
        if (follows && before) return before;
        for (Face* face : faces)
            if (FT_Get_Char_Index(face->handle, FT_ULong(code))) return face;
        return faces.empty() ? nullptr : faces.front();
    }

    static raqm_direction_t directionOf(std::u32string_view letters) {
        for (char32_t letter : letters) { // of the whole paragraph: its first letter decides
            auto kind = u_charDirection(UChar32(letter));
            if (kind == U_LEFT_TO_RIGHT) return RAQM_DIRECTION_LTR;
            if (kind == U_RIGHT_TO_LEFT || kind == U_RIGHT_TO_LEFT_ARABIC) return RAQM_DIRECTION_RTL;
        }
        return RAQM_DIRECTION_LTR;
    }

    Line shape(uint32_t first, uint32_t last, raqm_direction_t direction) {
        Line made{.first = first, .last = last};
        auto grow = [&](Face* face, const FontSettings& settings) {
            double em = settings.size() / face->handle->units_per_EM;
            double ascent = face->handle->ascender * em + settings.outline();
            double below = made.height - made.ascent;
            made.ascent = std::max(made.ascent, float(ascent));
            below = std::max(below, -face->handle->descender * em + settings.outline());
            made.height = float(made.ascent + below);
        };
        if (first == last) { // an empty line is as high as a letter would be
            if (text.parts.empty()) return made;
            auto& settings = *text.parts[first > 0 ? text.spanNumbers[first - 1] : 0].settings;
            auto& faces = fonts().facesOf(settings.font());
            if (!faces.empty()) grow(faces.front(), settings);
            return made;
        }
        auto letters = reinterpret_cast<const uint32_t*>(text.letters.data()) + first;
        raqm_set_text(line, letters, last - first);
        raqm_set_par_direction(line, direction);
        std::vector<Face*> faces;
        for (uint32_t i = first; i < last; ++i) {
            Face* face = faceOf(i, faces.empty() ? nullptr : faces.back());
            if (!face) return made; // no fonts at all
            faces.push_back(face);
            if (i == first || face != faces[faces.size() - 2]) FT_Set_Pixel_Sizes(face->handle, 0, EM);
            raqm_set_freetype_face_range(line, face->handle, i - first, 1);
            if (text.letters[i] != PICTURE) grow(face, *text.spanOf(i).settings);
        }
        raqm_set_freetype_load_flags(line, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
        if (!raqm_layout(line)) return made;

        size_t count = 0;
        raqm_glyph_t* glyphs = raqm_get_glyphs(line, &count);
        for (size_t i = 0; i < count; ++i) {
            auto& glyph = glyphs[i];
            uint32_t letter = first + glyph.cluster;
            auto& span = text.spanOf(letter);
            double scale = span.settings->size() / (EM * 64.0);
            Glyph placed{.face = faces[glyph.cluster], .number = glyph.index, .letter = letter};
            placed.x = float(made.width + glyph.x_offset * scale);
            placed.y = float(-glyph.y_offset * scale);
            bool lastOfLetter = i + 1 == count || glyphs[i + 1].cluster != glyph.cluster;
            placed.advance =
                float(glyph.x_advance * scale + (lastOfLetter ? span.settings->letterSpacing() : 0));
            if (text.letters[letter] == PICTURE) {
                placed.face = nullptr;
                placed.advance = span.pictureSize.x;
            }
            made.width += placed.advance;
            made.glyphs.push_back(placed);
        }
        // Pictures stand in the middle of the capital letters and make the line higher where they must.
        for (uint32_t i = first; i < last; ++i)
            if (text.letters[i] == PICTURE) {
                auto& span = text.spanOf(i);
                double above = span.pictureSize.y / 2 + span.settings->size() * 0.35,
                       below = span.pictureSize.y - above;
                double now = made.height - made.ascent;
                made.ascent = std::max(made.ascent, float(above));
                made.height = float(made.ascent + std::max(now, below));
            }
        return made;
    }
};

void TextLayout::set(std::vector<TextSpan> spans) {
    parts = std::move(spans);
    letters.clear();
    spanNumbers.clear();
    for (auto& part : parts) {
        if (!part.settings) part.settings = FontSettings();
        letters += part.picture ? std::u32string(1, PICTURE) : characters(part.text);
        spanNumbers.resize(letters.size(), uint32_t(&part - parts.data()));
    }
    knownFonts = 0;
}

void TextLayout::prepare() const {
    if (knownFonts == fonts().changes()) return;
    knownFonts = fonts().changes();
    brokenAt = -1;
    paragraphs.clear();
    for (size_t first = 0; first <= letters.size();) {
        size_t end = std::min(letters.find(U'\n', first), letters.size());
        auto direction = Shaper::directionOf(std::u32string_view(letters).substr(first, end - first));
        paragraphs.push_back(Shaper{*this}.shape(uint32_t(first), uint32_t(end), direction));
        first = end + 1;
    }
    breaks.clear(); // asked for only if lines are to be broken
}

double TextLayout::widestWord() const {
    prepare();
    if (!breaks.empty()) return widest;
    breaks = Program::current->room<LineBreaker>().breaksIn(letters);
    std::vector<float> widths(letters.size());
    for (auto& paragraph : paragraphs)
        for (auto& glyph : paragraph.glyphs) widths[glyph.letter] += glyph.advance;
    widest = 0;
    double word = 0, blanks = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
        if (breaks[i]) word = blanks = 0;
        if (isBlank(letters[i]))
            blanks += widths[i];
        else
            word += std::exchange(blanks, 0) + widths[i];
        widest = std::max(widest, word);
    }
    return widest;
}

void TextLayout::breakLines(double width) const {
    prepare();
    if (brokenAt == width) return;
    brokenAt = width;
    shownSharpness = 0;
    lines.clear();
    for (auto& paragraph : paragraphs) {
        if (width <= 0 || paragraph.width <= width + 0.01) {
            lines.push_back(paragraph);
            continue;
        }
        widestWord();
        auto direction = Shaper::directionOf(
            std::u32string_view(letters).substr(paragraph.first, paragraph.last - paragraph.first));
        std::vector<float> widths(paragraph.last - paragraph.first);
        for (auto& glyph : paragraph.glyphs) widths[glyph.letter - paragraph.first] += glyph.advance;
        auto finish = [&](uint32_t first, uint32_t last) {
            while (last > first && isBlank(letters[last - 1])) --last; // blanks hang over the edge
            lines.push_back(Shaper{*this}.shape(first, last, direction));
        };
        uint32_t first = paragraph.first, end = first; // of the line; behind the last word that fits
        double used = 0;
        for (uint32_t i = first; i < paragraph.last; ++i) {
            if (breaks[i] && i > first) end = i;
            used += widths[i - paragraph.first];
            if (used <= width + 0.01 || isBlank(letters[i]) || i == first) continue;
            if (end == first) end = i; // a word wider than the line is cut
            finish(first, end);
            first = end;
            used = 0;
            for (uint32_t k = first; k <= i; ++k) used += widths[k - paragraph.first];
        }
        finish(first, paragraph.last);
    }
}

Vec2 TextLayout::size(double width) const {
    breakLines(width);
    double widestLine = 0, height = 0;
    for (auto& line : lines) {
        widestLine = std::max(widestLine, double(line.width));
        height += line.height;
    }
    if (!parts.empty()) height += double(lines.size() - 1) * parts.front().settings->lineSpacing();
    return Vec2(widestLine, height).ceil();
}

// ---- drawing ----

void TextLayout::draw(Canvas& canvas, const Place& place, const Colour& tint) const {
    double sharpness = canvas.sharpness();
    if (sharpness <= 0 || letters.empty()) return;
    breakLines(place.width);
    if (sharpness != shownSharpness || place != shownAt || knownSheets != fonts().sheetAge())
        fill(place, sharpness);
    for (auto& quad : quads) {
        auto& span = parts[quad.span];
        Colour colour;
        if (quad.kind == Quad::Letter) colour = span.colour.value_or(span.settings->colour);
        if (quad.kind == Quad::Outline) colour = span.settings->outlineColour;
        if (quad.kind == Quad::Shadow) colour = span.settings->shadowColour;
        canvas.quad(quad.sheet, quad.to, quad.uv, colour * tint);
    }
}

void TextLayout::fill(const Place& place, double sharpness) const {
    shownSharpness = sharpness;
    shownAt = place;
    knownSheets = fonts().sheetAge();
    quads.clear();
    double top = place.at.y;
    auto eachGlyph = [&](auto call) {
        top = place.at.y;
        for (auto& line : lines) {
            double left = place.at.x + std::max(0.0, place.room - line.width) * place.align;
            for (auto& glyph : line.glyphs) call(glyph, Vec2(left, top + line.ascent));
            top += line.height + parts.front().settings->lineSpacing();
        }
    };
    auto add = [&](const Glyph& glyph, Vec2 line, Quad::Kind kind) {
        uint32_t span = spanNumbers[glyph.letter];
        auto& settings = *parts[span].settings;
        Vec2 pen = line + Vec2(glyph.x, glyph.y);
        if (!glyph.face) {
            if (kind != Quad::Letter) return;
            Vec2 size = parts[span].pictureSize;
            Vec2 at = pen - Vec2(0, size.y / 2 + settings.size() * 0.35);
            Rect to((at * sharpness).round() / sharpness, size);
            quads.push_back({parts[span].picture, to, {0, 0, 1, 1}, span, Quad::Picture});
            return;
        }
        if (kind == Quad::Shadow) pen += settings.shadow();
        // Letters keep to whole rows of pixels and to quarters of a column.
        pen = pen * sharpness;
        int quarters = int(std::floor(pen.x * 4 + 0.5));
        if (glyph.face->pixels) quarters = int(std::floor(pen.x + 0.5)) * 4;
        auto halves = [&](double size) { return int(size * sharpness * 2 + 0.5); };
        bool thick = kind != Quad::Letter;
        auto& picture =
            fonts().glyph({.face = glyph.face,
                           .number = glyph.number,
                           .size = uint16_t(clamp(halves(settings.size()), 1, 1000)),
                           .fraction = uint8_t(quarters & 3),
                           .outline = uint8_t(thick ? clamp(halves(settings.outline()), 0, 255) : 0)});
        if (!picture.sheet) return;
        Vec2 corner = Vec2(quarters >> 2, std::floor(pen.y + 0.5)) + picture.offset;
        quads.push_back(
            {picture.sheet, {corner / sharpness, picture.size / sharpness}, picture.uv, span, kind});
    };
    // All shadows lie below all outlines, and those below the letters.
    eachGlyph([&](const Glyph& glyph, Vec2 line) {
        if (parts[spanNumbers[glyph.letter]].settings->shadow() != Vec2()) add(glyph, line, Quad::Shadow);
    });
    eachGlyph([&](const Glyph& glyph, Vec2 line) {
        if (parts[spanNumbers[glyph.letter]].settings->outline() > 0) add(glyph, line, Quad::Outline);
    });
    eachGlyph([&](const Glyph& glyph, Vec2 line) { add(glyph, line, Quad::Letter); });
}

// ---- carets ----

double TextLayout::caretAt(size_t character) const {
    breakLines(0);
    if (lines.empty()) return 0;
    double end = 0;
    for (auto& glyph : lines.front().glyphs) {
        bool backwards = Shaper::directionOf({&letters[glyph.letter], 1}) == RAQM_DIRECTION_RTL;
        if (glyph.letter == character) return backwards ? glyph.x + glyph.advance : glyph.x;
        if (glyph.letter + 1 == character) end = backwards ? glyph.x : glyph.x + glyph.advance;
    }
    return end;
}

size_t TextLayout::characterAt(double x) const {
    size_t nearest = 0;
    for (size_t i = 1; i <= letters.size(); ++i)
        if (std::abs(caretAt(i) - x) < std::abs(caretAt(nearest) - x)) nearest = i;
    return nearest;
}
