// Loads the fonts named in gui/fonts/fonts.yaml, and paints their letters in each size that is needed.
// Labels use them through FontSettings.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Program.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

struct Face { // a font file
    FT_FaceRec_* handle = nullptr;
    double boldness = 0;         // letters are thickened by this share of their size
    int pixels = 0;              // height of a pixel font in dots; 0: smooth letters
    hb_font_t* shaper = nullptr; // measures lines of text; made when first needed
};

class Fonts : public Room {
public:
    Fonts();
    ~Fonts() override;

    // Shows all texts of `font` in the font `other` from now on. To undo it, pass the same font twice.
    void exchange(std::string_view font, std::string_view other);

    // A count that grows each time texts may have changed their size: with new fonts, settings or another
    // language.
    uint32_t changes() const { return changeCount; }
    void noteChange();

    // ---- for classes that draw text ----
    // The font, followed by those that replace it for letters it lacks. Loads them when first needed.
    const std::vector<Face*>& facesOf(std::string_view font);

    struct Glyph {
        Shared<Texture> sheet; // none for blanks
        Rect uv;
        Vec2 offset, size; // pixels, relative to the letter's start on the base line
    };
    struct GlyphKey {
        const Face* face;
        uint32_t number;
        uint16_t size;    // height of the letters in half pixels
        uint8_t fraction; // the letter starts this many quarters after a full pixel
        uint8_t outline;  // width of the outline in half pixels
        auto operator<=>(const GlyphKey&) const = default;
    };
    const Glyph& glyph(const GlyphKey& key);
    uint32_t sheetAge() const { return age; } // grows when all Glyphs became invalid

    void layout() override; // discards all painted letters once they take too much memory

private:
    struct Entry {
        std::string file;
        Face face;
        bool tried = false;
    };
    Face* load(std::string_view font);
    std::string find(const std::string& file);
    Glyph paint(const GlyphKey& key);
    Vec2i room(Vec2i size); // finds a place on the last sheet; adds a sheet if that is full

    FT_LibraryRec_* library = nullptr;
    std::map<std::string, Entry, std::less<>> fonts;
    std::vector<std::string> others;
    std::map<std::string, std::string, std::less<>> exchanged;
    std::map<std::string, std::vector<Face*>, std::less<>> chains;
    std::map<std::string, std::string, std::less<>> systemFiles; // files by name, listed when first needed

    std::map<GlyphKey, Glyph> glyphs;
    std::vector<Shared<Texture>> sheets;
    Vec2i pen;         // place for the next letter on the last sheet
    int rowHeight = 0; // height of the row of letters being filled
    uint32_t changeCount = 1, age = 0;
};

inline Fonts& fonts() { return Program::current->room<Fonts>(); }
