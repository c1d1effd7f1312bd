/*
 * Turns a stretch of letters into one measured line. `SpannedText` joins all spans into one array
 * of letters, with the number of its span beside each. `TextLine::of` then picks a font face for
 * each letter, has the letters shaped at one large size, and scales the result to the size of each
 * span. Plain Latin goes through HarfBuzz alone and the rest through Raqm; both ways return the
 * same glyph type, whose `cluster` counts from the start of the line.
 */
#include "engine/ui/TextLine.h"
#include "engine/core/Text.h"
#include "engine/ui/Fonts.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <raqm.h>
#include <unicode/uchar.h>

namespace {
constexpr int MEASURING_SIZE_PIXELS = 1024; // so large that rounding doesn't matter
constexpr int UNHINTED = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;
constexpr double MIDDLE_OF_CAPITALS = 0.35; // share of the font size; pictures are centred there

// The first font that contains the letter. Combining marks use the font of the letter before them.
Face* faceFor(char32_t letter, const FontSettings& settings, Face* before) {
    auto code = UChar32(letter);
    bool follows = u_hasBinaryProperty(code, UCHAR_GRAPHEME_EXTEND) ||
                   u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    // An accent shaped in another font than its letter couldn't combine with it. At the start of a
    // line there is no font before, so the mark is looked up like any letter.
    if (follows && before) return before;
    auto& faces = fonts().facesOf(settings.font());
    for (Face* face : faces)
        if (FT_Get_Char_Index(face->handle, FT_ULong(letter))) return face;
    return faces.empty() ? nullptr : faces.front();
}

using Shaped = std::vector<raqm_glyph_t>;

Shaped shape(std::u32string_view letters, const std::vector<Face*>& faces, bool backwards) {
    std::unique_ptr<raqm_t, void (*)(raqm_t*)> shaper(raqm_create(), raqm_destroy);
    static_assert(sizeof(char32_t) == sizeof(uint32_t));
    raqm_set_text(shaper.get(), reinterpret_cast<const uint32_t*>(letters.data()), letters.size());
    raqm_set_par_direction(shaper.get(), backwards ? RAQM_DIRECTION_RTL : RAQM_DIRECTION_LTR);
    raqm_set_freetype_load_flags(shaper.get(), UNHINTED);
    for (size_t i = 0; i < faces.size(); ++i)
        raqm_set_freetype_face_range(shaper.get(), faces[i]->handle, i, 1);
    if (!raqm_layout(shaper.get())) return {};
    size_t count = 0;
    // The array belongs to `shaper`, which is destroyed on return, hence the copy.
    raqm_glyph_t* glyphs = raqm_get_glyphs(shaper.get(), &count);
    return {glyphs, glyphs + count};
}

// True for Latin text in one font, as most lines are. Such lines skip the slow search for
// scripts and directions.
bool isPlain(std::u32string_view letters, const std::vector<Face*>& faces) {
    // Combining marks begin at 0x300, and the letters below that read from left to right.
    return std::ranges::all_of(letters, [](char32_t letter) { return letter >= ' ' && letter < 0x300; }) &&
           std::ranges::all_of(faces, [&](Face* face) { return face == faces.front(); });
}
Shaped shapePlain(std::u32string_view letters, Face& face) {
    // Made once for each face. HarfBuzz takes the scale from the face's size at this moment, so
    // `TextLine::of` has to set `MEASURING_SIZE_PIXELS` before.
    if (!face.shaper) {
        face.shaper = hb_ft_font_create(face.handle, nullptr);
        hb_ft_font_set_load_flags(face.shaper, UNHINTED);
    }
    std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(letters.data()), int(letters.size()),
                        0, int(letters.size()));
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(face.shaper, buffer.get(), nullptr, 0);
    uint32_t count = 0;
    auto info = hb_buffer_get_glyph_infos(buffer.get(), &count);
    auto place = hb_buffer_get_glyph_positions(buffer.get(), &count);
    Shaped shaped(count);
    for (uint32_t i = 0; i < count; ++i)
        shaped[i] = {.index = info[i].codepoint,
                     .x_advance = place[i].x_advance,
                     .x_offset = place[i].x_offset,
                     .y_offset = place[i].y_offset,
                     .cluster = info[i].cluster};
    return shaped;
}

void makeRoom(TextLine& line, double above, double below) {
    line.ascent = std::max(line.ascent, float(above));
    line.descent = std::max(line.descent, float(below));
}
void makeRoom(TextLine& line, const Face& face, const TextSpan& span) {
    // With 1000 units per em, an ascender of 800, a descender of -200, size 20 and outline 1, the
    // line needs 17 above and 5 below. FreeType's descender is usually negative, hence the minus
    // sign.
    double em = span.size / face.handle->units_per_EM, outline = span.settings->outline();
    makeRoom(line, face.handle->ascender * em + outline, -face.handle->descender * em + outline);
}
// The size to draw at: at least `span.size`. Pixel fonts ignore that, as other sizes would be blurred.
double sizeOf(const TextSpan& span) {
    auto& faces = fonts().facesOf(span.settings->font());
    bool isDrawnInDots = !faces.empty() && faces.front()->pixels;
    return isDrawnInDots ? span.settings->size() : std::max(span.settings->size(), span.size);
}
} // namespace

SpannedText::SpannedText(std::vector<TextSpan> given) : spans(std::move(given)) {
    for (auto& span : spans) {
        if (!span.settings) span.settings = FontSettings();
        span.size = sizeOf(span);
        letters += span.picture ? std::u32string(1, PICTURE) : characters(span.text);
        // A picture counts as one letter: the spans "ab", a picture and "c" give the numbers 0, 0,
        // 1, 2.
        spanNumbers.resize(letters.size(), uint32_t(&span - spans.data()));
    }
}

bool readsBackwards(std::u32string_view letters) {
    for (char32_t letter : letters) {
        auto direction = u_charDirection(UChar32(letter));
        // The first letter with a direction of its own decides; digits and punctuation are passed
        // over. Without such a letter, the text counts as left to right.
        if (direction == U_LEFT_TO_RIGHT) return false;
        if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) return true;
    }
    return false;
}

TextLine TextLine::of(const SpannedText& text, uint32_t first, uint32_t last, bool backwards) {
    TextLine line{.first = first, .last = last, .backwards = backwards};
    if (first == last) { // an empty line is as high as a letter
        if (text.spans.empty()) return line;
        // Uses the span of the letter before, which for a line after a break is that of the break
        // itself.
        auto& span = text.spans[first > 0 ? text.spanNumbers[first - 1] : 0];
        auto& faces = fonts().facesOf(span.settings->font());
        if (!faces.empty()) makeRoom(line, *faces.front(), span);
        return line;
    }

    std::vector<Face*> faces;
    for (uint32_t i = first; i < last; ++i) {
        auto& span = text.spanOf(i);
        Face* face = faceFor(text.letters[i], *span.settings, faces.empty() ? nullptr : faces.back());
        if (!face) return line; // no font could be loaded
        // The size is a state of the face, which other lines share, so it is set again before
        // shaping.
        if (faces.empty() || face != faces.back()) FT_Set_Pixel_Sizes(face->handle, 0, MEASURING_SIZE_PIXELS);
        faces.push_back(face);
        if (span.picture) {
            // A picture 20 high at size 20 reaches 10 + 7 = 17 above the baseline and 3 below it;
            // `glyph.y` further down is the matching -17.
            double above = span.pictureSize.y / 2 + span.size * MIDDLE_OF_CAPITALS;
            makeRoom(line, above, span.pictureSize.y - above);
        } else {
            makeRoom(line, *face, span);
            // Some fonts for other scripts leave no room between lines, so the text's own font counts, too.
            makeRoom(line, *fonts().facesOf(span.settings->font()).front(), span);
        }
    }

    auto letters = std::u32string_view(text.letters).substr(first, last - first);
    Shaped shaped = !backwards && isPlain(letters, faces) ? shapePlain(letters, *faces.front())
                                                          : shape(letters, faces, backwards);
    for (size_t i = 0; i < shaped.size(); ++i) {
        uint32_t letter = first + shaped[i].cluster;
        auto& span = text.spanOf(letter);
        // Shaped lengths are in 64ths of a pixel at the measuring size: at size 16, an advance of
        // 32768 becomes 8.
        double scale = span.size / (MEASURING_SIZE_PIXELS * 64.0);
        Glyph glyph{.face = faces[shaped[i].cluster], .number = shaped[i].index, .letter = letter};
        glyph.x = float(line.width + shaped[i].x_offset * scale);
        glyph.y = float(-shaped[i].y_offset * scale);
        glyph.advance = float(shaped[i].x_advance * scale);
        // Only the last glyph of a cluster gets the spacing, so an accent isn't parted from its
        // letter.
        if (i + 1 == shaped.size() || shaped[i + 1].cluster != shaped[i].cluster)
            glyph.advance += float(span.settings->letterSpacing());
        if (span.picture) {
            // The null face tells `TextLayout::place` that this is a picture. Its advance replaces
            // the one above, letter spacing included.
            glyph.face = nullptr;
            glyph.y = float(-span.pictureSize.y / 2 - span.size * MIDDLE_OF_CAPITALS);
            glyph.advance = span.pictureSize.x;
        }
        line.width += glyph.advance;
        line.glyphs.push_back(glyph);
    }
    return line;
}
