// Gives the game the colours of its world. Pictures are painted in index colours: red is the column in the
// world's palette, blue the row. Materials map pictures; mapColor maps single colours.
//   Style->init(this);          // call it once for each scene
//   lamp->setTint(Style->mapColor(GLOW));
#pragma once
#include "engine/math/Gradient.h"
#include "engine/render/Material.h"
#include "engine/scene/Service.h"

class Drawn;
class Particles;

// For nodes that set colours by code: called when the palette changes. Needs the group "customStyle".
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
    void init(Node* node, const std::string& customPaletteId = ""); // also colours all nodes below
    void applyPaletteToAllNodes();
    void applyPaletteToFontSettings(); // also needed after a change of language

    // ---- single colours ----
    Colour mapColor(const Colour& index) const; // returned unchanged if no palette had it so far
    Colour getColor(Vec2i cell) const;          // white if no palette had it so far
    // Always maps the index colour of the first call for this node, as a colour that was mapped must never be
    // mapped again.
    Colour mapColorCached(Node* node, const Colour& index);
    Colour getCachedSourceColorOr(Node* node, const Colour& colour);
    void updateGradientCached(Node* node, Gradient& gradient);
    static std::string getPalettePath(const std::string& id) { return "systems/style/palettes/" + id; }

    Shared<Material> spriteMaterial, controlMaterial;
    Shared<Material> styledTilebreakMat, styledUnmodulatedMat, styledControlMat, styledGrayscaleMat;
    std::map<std::string, Shared<Texture>> additionalPalettes;
    std::map<std::string, Shared<Material>> additionalPaletteShaders;

    // ---- colours that code uses ----
    Colour FOCUS_MODULATE{1.8, 1.8, 1.4}; // tint of things that the player can use now
    const Colour TILE_COVER_MODULATE{0.3, 0.3, 0.3};
    const Colour STRUCT_DARK = Colour::fromHex("544E68"), STRUCT_BRIGHT = Colour::fromHex("8D697A");
    const Colour LIVE = Colour::fromHex("FFAA5E"), LIVE_BRIGHT = Colour::fromHex("FFD4A3");
    const Colour OVERLAY_COLOR_IN = Colour::fromHex("12121ABB"), OVERLAY_COLOR_OUT = Colour::CLEAR;
    const Colour FONT_COLOR_WARNING = Colour::fromHex("CB4548"),
                 FONT_COLOR_HIGHLIGHT = Colour::fromHex("FFD4A3");
    static constexpr Vec2i tarrowHighlight{6, 2}; // palette cell for sparks and flashes of the Tarrows' tools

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
    void follow(Node* node, std::string_view group); // recolours the node when the palette changes

    std::map<Vec2i, Colour> colorData; // never emptied: a cell missing in one palette keeps its last colour
    std::vector<std::pair<Shared<class FontSettings>, Colour>> fontColours;
};

inline Service<StyleService> Style;
