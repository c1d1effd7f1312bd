// Where letters come from: the fonts that gui/fonts/fonts.yaml names, and pictures of their letters at every
// size that shows. Labels use them through their FontSettings.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Program.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

struct Face { // one font file
    FT_FaceRec_* handle = nullptr;
    double boldness = 0;         // thickened by this share of its size
    int pixels = 0;              // drawn on a grid of so many dots; 0: smooth
    hb_font_t* shaper = nullptr; // measures lines of plain letters; made when first needed
};

class Fonts : public Room {
public:
    Fonts();
    ~Fonts() override;

    // Whatever is set in `font` shows in `other`, at once and everywhere; with itself it is as before.
    void exchange(std::string_view font, std::string_view other);

    // Counts the moments at which any text may have changed its size: new fonts, settings or language.
    uint32_t changes() const { return changeCount; }
    void noteChange();

    // ---- for what draws text ----
    // The font itself, then those that stand in for it. Loaded when first asked for.
    const std::vector<Face*>& facesOf(std::string_view font);

    struct Glyph {
        Shared<Texture> sheet; // none: a blank
        Rect uv;
        Vec2 offset, size; // in pixels, from the pen on the base line
    };
    struct GlyphKey {
        const Face* face;
        uint32_t number;
        uint16_t size;    // in half pixels
        uint8_t fraction; // the pen stands so many quarters behind a whole pixel
        uint8_t outline;  // half pixels that it is thicker on each side
        auto operator<=>(const GlyphKey&) const = default;
    };
    const Glyph& glyph(const GlyphKey& key);
    uint32_t sheetAge() const { return age; } // counts how often all pictures of letters were thrown away

    void layout() override; // keeps the sheets from growing without bound

private:
    struct Entry {
        std::string file;
        Face face;
        bool tried = false;
    };
    Face* load(std::string_view font);
    std::string find(const std::string& file);
    Glyph paint(const GlyphKey& key);
    Vec2i room(Vec2i size); // on the last sheet, a new one if it is full

    FT_LibraryRec_* library = nullptr;
    std::map<std::string, Entry, std::less<>> fonts;
    std::vector<std::string> others;
    std::map<std::string, std::string, std::less<>> exchanged;
    std::map<std::string, std::vector<Face*>, std::less<>> chains;
    std::map<std::string, std::string, std::less<>> systemFiles; // by name, listed when first needed

    std::map<GlyphKey, Glyph> glyphs;
    std::vector<Shared<Texture>> sheets;
    Vec2i pen;         // where the next letter goes on the last sheet
    int rowHeight = 0; // of the row of letters there
    uint32_t changeCount = 1, age = 0;
};

inline Fonts& fonts() { return Program::current->room<Fonts>(); }
