/*
 * Opens fonts through FreeType when first needed and keeps their painted letters in shared
 * textures. A caller takes faces from facesOf and asks glyph for a letter, which comes from a
 * cache or from paint, and paint gets its place on a texture from room. layout drops cache and
 * textures together and raises `age`, so a reference to a Glyph ends there. `changeCount` tells
 * texts that their measured sizes are out of date.
 */
#include "engine/ui/Fonts.h"
#include "engine/io/Yaml.h"
#include "engine/ui/Control.h"
#include "engine/ui/Interface.h"
#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

namespace {
constexpr auto FONTS_FILE = "gui/fonts/fonts.yaml";
constexpr int SHEET_SIDE_PIXELS = 1024; // of each texture that letters are painted on
constexpr size_t MOST_SHEETS = 12;      // with more, all letters are discarded and painted anew
constexpr int GAP_PIXELS = 1;           // between letters, so that none shows at the edge of another

std::vector<std::string> systemFolders() {
    std::vector<std::string> folders{"/usr/share/fonts", "/usr/local/share/fonts"};
    if (auto home = std::getenv("HOME")) folders.push_back(std::string(home) + "/.local/share/fonts");
    return folders;
}
} // namespace

Fonts::Fonts() {
    FT_Init_FreeType(&library);
    auto text = Program::current->settings.files.game.readText(FONTS_FILE);
    TextFault fault;
    Dict table = text ? fromYaml(*text, &fault).dict() : Dict();
    if (!text || fault.line)
        Program::current->log.error(std::string(FONTS_FILE) + ": " + (text ? fault.message : "is missing"));
    for (auto& [name, value] : table.get("fonts").dict()) {
        Dict fields = value.dict();
        fonts[name.text()] = {fields.get("file", ""),
                              {nullptr, fields.get("bold", 0.0), fields.get("pixels", 0)}};
    }
    others = table.get("others").as<std::vector<std::string>>();
}

Fonts::~Fonts() {
    for (auto& [name, entry] : fonts) hb_font_destroy(entry.face.shaper);
    FT_Done_FreeType(library); // also frees all faces
}

void Fonts::exchange(std::string_view font, std::string_view other) {
    auto& now = exchanged[std::string(font)];
    if (now == other) return;
    now = other;
    // The faces stay loaded, but lists returned by facesOf end here, so callers must not hold on
    // to them.
    chains.clear();
    noteChange();
}

void Fonts::noteChange() {
    ++changeCount;
    if (Program::current->hasRoom<Interface>()) ui().forgetSizes();
}

const std::vector<Face*>& Fonts::facesOf(std::string_view font) {
    auto known = chains.find(font);
    if (known != chains.end()) return known->second;
    // The order is the exchanged font, the font itself, then `others`, without repeats. With A
    // exchanged for B and others B and C, the chain is B, A, C.
    auto& chain = chains[std::string(font)];
    auto add = [&](std::string_view name) {
        Face* face = load(name);
        if (face && std::ranges::find(chain, face) == chain.end()) chain.push_back(face);
    };
    if (auto instead = exchanged.find(font); instead != exchanged.end()) add(instead->second);
    add(font);
    for (auto& other : others) add(other);
    return chain;
}

Face* Fonts::load(std::string_view font) {
    auto found = fonts.find(font);
    if (found == fonts.end()) {
        Program::current->log.error("there is no font " + std::string(font) + " in " + FONTS_FILE);
        // The unknown name gets an entry without a face, so the next call finds it and the error
        // is logged once.
        fonts[std::string(font)].tried = true;
        return nullptr;
    }
    Entry& entry = found->second;
    // `tried` is set before the file is opened, so a file that fails isn't opened again at each
    // call.
    if (!std::exchange(entry.tried, true) &&
        FT_New_Face(library, find(entry.file).c_str(), 0, &entry.face.handle) != 0)
        Program::current->log.error("the font file " + entry.file + " is not installed");
    return entry.face.handle ? &entry.face : nullptr;
}

std::string Fonts::find(const std::string& file) {
    auto& game = Program::current->settings.files.game;
    if (game.exists("gui/fonts/" + file)) return game.fullPath("gui/fonts/" + file);
    if (systemFiles.empty())
        for (auto& folder : systemFolders()) {
            std::error_code ignored; // missing folders are skipped
            auto options = std::filesystem::directory_options::skip_permission_denied;
            for (std::filesystem::recursive_directory_iterator entry(folder, options, ignored), end;
                 !ignored && entry != end; entry.increment(ignored))
                systemFiles.emplace(entry->path().filename().string(), entry->path().string());
        }
    return systemFiles[file];
}

// ---- pictures of letters ----

const Fonts::Glyph& Fonts::glyph(const GlyphKey& key) {
    auto found = glyphs.find(key);
    if (found == glyphs.end()) found = glyphs.emplace(key, paint(key)).first;
    return found->second;
}

Fonts::Glyph Fonts::paint(const GlyphKey& key) {
    FT_Face face = key.face->handle;
    // FreeType counts in 64ths of a pixel at 72 dots per inch, and key.size in half pixels: 33
    // becomes 1056, which is 16.5 pixels.
    FT_Set_Char_Size(face, 0, FT_F26Dot6(key.size) * 32, 72, 72);
    // Light hinting makes smooth letters sharp, as it aligns them with rows of pixels. Widths stay.
    if (FT_Load_Glyph(face, key.number,
                      FT_LOAD_NO_BITMAP | (key.face->pixels ? FT_LOAD_NO_HINTING : FT_LOAD_TARGET_LIGHT)))
        return {};
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    FT_Outline* outline = &face->glyph->outline;
    // Also in 64ths: a boldness of 0.05 at size 40 gives 64, one pixel. Emboldening grows the
    // outline to the right and up, so it is moved back by half of that. A fraction of 3 adds 48,
    // three quarters of a pixel.
    FT_Pos strength = FT_Pos(key.face->boldness * key.size * 32);
    FT_Outline_Embolden(outline, strength);
    FT_Outline_Translate(outline, key.fraction * 16 - strength / 2, -strength / 2);

    FT_Glyph shape;
    if (FT_Get_Glyph(face->glyph, &shape)) return {};
    if (key.outline) {
        FT_Stroker stroker;
        FT_Stroker_New(library, &stroker);
        FT_Stroker_Set(stroker, key.outline * 32, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // The outer border replaces the shape, so the picture is the whole letter made larger, not
        // a ring around it.
        FT_Glyph_StrokeBorder(&shape, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true);
    auto picture = FT_BitmapGlyph(shape);
    FT_Bitmap& bitmap = picture->bitmap;
    Vec2i size(int(bitmap.width), int(bitmap.rows));
    Glyph made{.offset = Vec2(picture->left, -picture->top), .size = Vec2(size)};
    if (size.x > 0 && size.y > 0 && size.x < SHEET_SIDE_PIXELS && size.y < SHEET_SIDE_PIXELS) {
        Image image(size.x, size.y);
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                image.setPixel(x, y, {1, 1, 1, bitmap.buffer[y * bitmap.pitch + x] / 255.0});
        // room may add a sheet, so it must run before sheets.back() is read.
        Vec2i at = room(size);
        made.sheet = sheets.back();
        made.sheet->update(image, at);
        made.uv = {Vec2(at) / SHEET_SIDE_PIXELS, made.size / SHEET_SIDE_PIXELS};
    }
    FT_Done_Glyph(shape);
    return made;
}

Vec2i Fonts::room(Vec2i size) {
    // Letters fill rows from left to right. After a letter 600 wide the pen is at 601, and one 500
    // wide would end at 1101, so it opens a row below the tallest letter of this one.
    if (pen.x + size.x > SHEET_SIDE_PIXELS) {
        pen = {0, pen.y + rowHeight + GAP_PIXELS};
        rowHeight = 0;
    }
    if (sheets.empty() || pen.y + size.y > SHEET_SIDE_PIXELS) {
        Image blank(SHEET_SIDE_PIXELS, SHEET_SIDE_PIXELS);
        // Transparent white, so that smoothing doesn't darken the edges of letters.
        blank.fill(Colour::WHITE.withAlpha(0));
        sheets.push_back(Texture::of(std::move(blank)));
        sheets.back()->useSmoothing();
        pen = {};
        rowHeight = 0;
    }
    Vec2i at = pen;
    pen.x += size.x + GAP_PIXELS;
    rowHeight = std::max(rowHeight, size.y);
    return at;
}

void Fonts::layout() {
    if (sheets.size() <= MOST_SHEETS) return;
    // Both go together, as a Glyph's uv is a place on its sheet. The pen needs no reset, since
    // room starts at the corner when there are no sheets.
    glyphs.clear();
    sheets.clear(); // textures still being drawn stay alive by their shared pointers
    ++age;
}
