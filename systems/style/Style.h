// All art is drawn in index colours: red picks the column of the palette and blue its row. Style holds the
// world's palette, hands it to the materials, and maps single colours; a change recolours the whole game.
//   Style->init(this);          // once for each scene that is shown
//   lamp->setTint(Style->mapColor(GLOW));
#pragma once
#include "engine/math/Gradient.h"
#include "engine/render/Material.h"
#include "engine/scene/Service.h"

class Drawn;
class Particles;

// A node of the group "customStyle" sets its own colours whenever the palette changes.
struct PaletteListener {
    virtual ~PaletteListener() = default;
    virtual void updateStyleColor() = 0;
};

class StyleService : public Node {
    NODE(StyleService, Node)
public:
    std::string paletteId = "palette_1_1";
    Shared<Texture> palette;

    void setPalette(const std::string& paletteId, bool forceReload = false);
    void setPaletteToImg(Shared<Texture> image);
    void init(Node* node, const std::string& customPaletteId = ""); // and all below it
    void applyPaletteToAllNodes();
    void applyPaletteToFontSettings(); // also after a change of language

    // ---- single colours ----
    Colour mapColor(const Colour& index) const; // as it is, if the palette has no such cell
    Colour getColor(Vec2i cell) const;          // white if there is none
    // Of the node's first colour, so that mapping again does not map what is mapped.
    Colour mapColorCached(Node* node, const Colour& index);
    Colour get_cached_source_color_or(Node* node, const Colour& colour);
    void updateGradientCached(Node* node, Gradient& gradient);
    static std::string getPalettePath(const std::string& id) { return "systems/style/palettes/" + id; }

    Shared<Material> spriteMaterial, controlMaterial;
    Shared<Material> styled_tilebreak_mat, styled_unmodulated_mat, styled_control_mat, styled_grayscale_mat;
    std::map<std::string, Shared<Texture>> additionalPalettes;
    std::map<std::string, Shared<Material>> additionalPaletteShaders;

    // ---- colours that code uses ----
    Colour FOCUS_MODULATE{1.8, 1.8, 1.4}; // of what can be used just now
    const Colour TILE_COVER_MODULATE{0.3, 0.3, 0.3};
    const Colour STRUCT_DARK = Colour::fromHex("544E68"), STRUCT_BRIGHT = Colour::fromHex("8D697A");
    const Colour LIVE = Colour::fromHex("FFAA5E"), LIVE_BRIGHT = Colour::fromHex("FFD4A3");
    const Colour OVERLAY_COLOR_IN = Colour::fromHex("12121ABB"), OVERLAY_COLOR_OUT = Colour::CLEAR;
    const Colour FONT_COLOR_WARNING = Colour::fromHex("CB4548"),
                 FONT_COLOR_HIGHLIGHT = Colour::fromHex("FFD4A3");
    static constexpr Vec2i tarrow_highlight{6, 2}; // the cell of a drill's sparks

    void onBuilt() override;
    void onEnter() override;

private:
    struct Chosen {
        Shared<Texture> palette;
        Shared<Material> material;
    };
    void readColors(const Image& image);
    Chosen choose(const std::string& customPaletteId);
    void style(Node* node, const Chosen& chosen);
    void styleDrawn(Drawn* drawn, const Chosen& chosen);
    void styleParticles(Particles* particles);
    void follow(Node* node, std::string_view group); // later changes of the palette

    std::map<Vec2i, Colour> colorData; // never emptied: a cell that one palette lacks keeps its last colour
    std::vector<std::pair<Shared<class FontSettings>, Colour>> fontColours;
};

inline Service<StyleService> Style;
