/*
 * Maps index colours to the colours of a palette, and does so again whenever the palette changes.
 * setPalette loads a picture, readColors takes the colours of its cells into colorData, and then
 * materials, styled nodes and fonts are brought up to date. `init` walks down a tree, gives nodes
 * a material or a mapped colour, and joins those that need later care to the groups that
 * applyPaletteToAllNodes goes through. The index colours are kept as marks on the nodes, since a
 * mapped colour can't be turned back into its index.
 */
#include "systems/style/Style.h"
#include "engine/render/AnySprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Pixels.h"
#include "engine/render/TilePicture.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/FontSettings.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/Tarrows.h"
#include "systems/logger/Logger.h"

REGISTER(StyleService, c) {}

namespace {
// Together they cover a picture of 320 by 120 pixels.
constexpr int COLUMNS = 32, ROWS = 12, CELL_PIXELS = 10; // size of a palette and its cells
constexpr std::string_view FONT_SETTINGS[] = {
    "ActionHint", "Heading", "HeadingMonospace", "HudPixelartMonospaced", "Key", "Large", "Normal", "Numbers",
    "Score",      "Small",   "VeryLarge"};

// Turns red and blue into bytes and divides by the step between cells; green doesn't count. Red 48
// and blue 40 give column 6, row 2. Rounding forgives small errors: red 50 is 6.25 and still
// column 6. Pure white gives {32, 13}, outside the palette, so mapColor returns it unchanged.
Vec2i cellOf(const Colour& index) {
    return {int(roundHalfAway(index.r * 255 / 8)), int(roundHalfAway(index.b * 255 / 20))};
}
bool takesPalette(const Shared<Material>& material) { return material && material->hasInput("palette"); }
} // namespace

void StyleService::onBuilt() {
    auto material = [](std::string_view name) {
        return Material::load("systems/style/materials/" + std::string(name));
    };
    spriteMaterial = material("sprite_palette");
    controlMaterial = material("sprite_palette_for_label");
    styledUnmodulatedMat = material("palette_swap_unmodulated");
    styledControlMat = material("palette_swap_shader_control");
    styledGrayscaleMat = material("palette_swap_grayscale");
    styledTilebreakMat = Material::load("content/map/tile/tile_break_particle_material");

    // "Heading" becomes "HeadingFontSettings". The names below don't end in this way, so they are
    // added after the loop. The colours stored with the settings are index colours, so this must
    // run before applyPaletteToFontSettings first writes mapped ones into them.
    std::vector<std::string> names(std::begin(FONT_SETTINGS), std::end(FONT_SETTINGS));
    for (auto& name : names) name += "FontSettings";
    for (auto extra :
         {"NormalFontSettingsHighlighted", "NumbersFontSettingsHighlighted", "NumbersMonospaceFontSettings",
          "LargeFontSettingsAsOverlay", "SmallFontSettingsAsOverlay"})
        names.emplace_back(extra);
    for (auto& name : names)
        if (auto settings = FontSettings::load("gui/fontsettings/" + name))
            fontColours.emplace_back(settings, settings->colour);
}
void StyleService::onEnter() { setPalette(paletteId); }

// ---- the palette ----

void StyleService::setPalette(const std::string& id, bool forceReload) {
    Logger->info("setting palette to " + id);
    std::string path = getPalettePath(id);
    paletteId = id;
    const Files& files = Program::current->settings.files;
    // A forced reload decodes the PNG itself instead of asking Texture::load. If the file is
    // missing or unreadable, the old palette stays, though the Tarrows and goblins below are still
    // coloured anew.
    if (forceReload) {
        auto png = files.made.readBytes("art/" + path + ".png");
        auto image = png ? Image::fromPng(*png) : std::nullopt;
        if (image) setPaletteToImg(Texture::of(*image));
    } else if (!files.made.exists("art/" + path + ".png") && !files.game.exists(path + ".png")) {
        Logger->error("tried setting a palette that does not exist", "Style.setPalette",
                      Dict{{"palettePath", path}});
        return;
    } else
        setPaletteToImg(Texture::load(path));

    // Colours Tarrows anew, as players' colours depend on the palette.
    for (Tarrow* tarrow : std::vector(Tarrows->getAll())) tarrow->setSkin(tarrow->skinId, tarrow->colorId);
    // A node that is also in "styleCustomCallback" has already been called by
    // applyPaletteToAllNodes, so updateStyleColor must bear being called twice.
    for (auto group : {"tarrow4_goblins", "goblin_holes"})
        tree().each<PaletteListener>(group, [](auto& goblin) { goblin.updateStyleColor(); });
}

// readColors must come first, as the two steps after it map colours by colorData. A direct call
// leaves paletteId as it is.
void StyleService::setPaletteToImg(Shared<Texture> image) {
    palette = std::move(image);
    readColors(pixelsOf(*palette));
    applyPaletteToAllNodes();
    applyPaletteToFontSettings();
}

// Reads the cells of a palette. One in pure white or black is empty, and keeps the colour that it had before.
void StyleService::readColors(const Image& image) {
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column) {
            // Takes the pixel in the middle of the cell, away from its edges: column 6, row 2 is
            // read at (65, 25).
            Colour colour =
                image.pixel(CELL_PIXELS * column + CELL_PIXELS / 2, CELL_PIXELS * row + CELL_PIXELS / 2);
            if (colour != Colour::WHITE && colour != Colour::BLACK) colorData[{column, row}] = colour;
        }
    colorData[{COLUMNS, ROWS}] = Colour::WHITE;
}

Colour StyleService::getColor(Vec2i cell) const {
    auto found = colorData.find(cell);
    return found == colorData.end() ? Colour::WHITE : found->second;
}
// Only the alpha of the index colour survives: a half transparent index stays half transparent in
// its new colour.
Colour StyleService::mapColor(const Colour& index) const {
    auto found = colorData.find(cellOf(index));
    return found == colorData.end() ? index : found->second.withAlpha(index.a);
}

// Only the first call for a node stores its colour; later calls ignore the argument. There is one
// mark for each node, so two different colours of the same node can't both be cached.
Colour StyleService::getCachedSourceColorOr(Node* node, const Colour& colour) {
    if (!node->hasMark("style_source_color")) node->setMark("style_source_color", Value(colour));
    return node->mark("style_source_color").colour();
}
// Callers may pass the node's present colour each time. If index A was mapped to B and written to
// the node, the next palette change passes B, but the mark still gives A.
Colour StyleService::mapColorCached(Node* node, const Colour& index) {
    return mapColor(getCachedSourceColorOr(node, index));
}
// Changes only the colours of the stops, not their positions. Stops added after the first call
// have no source colour and stay as they are.
void StyleService::updateGradientCached(Node* node, Gradient& gradient) {
    if (!node->hasMark("style_source_gradient")) {
        List colours;
        for (auto& stop : gradient.stops) colours.push(stop.colour);
        node->setMark("style_source_gradient", colours);
    }
    List source = node->mark("style_source_gradient").list();
    for (size_t i = 0; i < gradient.stops.size() && i < source.size(); ++i)
        gradient.stops[i].colour = mapColor(source[i].colour());
}

// ---- colouring nodes ----

void StyleService::applyPaletteToAllNodes() {
    // One call for each shared material serves all nodes that use it, so the groups below are for
    // nodes with a material or colour of their own. The materials made by `choose` aren't listed,
    // and so keep their custom palettes.
    for (auto& material : {spriteMaterial, controlMaterial, styledTilebreakMat, styledUnmodulatedMat,
                           styledControlMat, styledGrayscaleMat})
        if (material) material->set("palette", palette);

    // The type_identity argument only carries T, as a lambda's template argument is awkward to
    // name in a call.
    auto each = []<class T>(std::string_view group, std::type_identity<T>, auto recolour) {
        tree().each<T>(group, [&](T& node) { recolour(node); });
    };
    // material() isn't tested for null: styleDrawn joins only nodes whose material takes a
    // palette. Code that joins a node by itself must see to this too.
    each("styleShaderCallback", std::type_identity<Drawn>(),
         [this](Drawn& node) { node.material()->set("palette", palette); });
    each("styleGradientCallback", std::type_identity<Particles>(),
         [this](Particles& node) { updateGradientCached(&node, node.settings->ramp); });
    each("styleModulateCallback", std::type_identity<Node2D>(),
         [this](Node2D& node) { node.setTint(mapColorCached(&node, node.tint())); });
    each("colorRectCallback", std::type_identity<ColourRect>(),
         [this](ColourRect& node) { node.colour = mapColorCached(&node, node.colour); });
    each("styleParticleColorCallback", std::type_identity<Particles>(),
         [this](Particles& node) { node.settings->colour = mapColorCached(&node, node.settings->colour); });
    each("styleLabelCallback", std::type_identity<Label>(), [this](Label& node) {
        node.setLook("colour", Value(mapColorCached(&node, node.look("colour").colour())));
    });
    each("styleLineCallback", std::type_identity<Line>(), [this](Line& node) {
        if (!nearly(node.colour, Colour::BLACK)) node.colour = mapColorCached(&node, node.colour);
        if (takesPalette(node.material())) node.material()->set("palette", palette);
    });
    each("styleCustomCallback", std::type_identity<PaletteListener>(),
         [](PaletteListener& node) { node.updateStyleColor(); });
}

void StyleService::applyPaletteToFontSettings() {
    // `index` is never overwritten, so this can be repeated at will.
    for (auto& [settings, index] : fontColours) settings->colour = mapColor(index);
}

// Being in "styled" also makes `style` pass over the node and all below it from then on.
void StyleService::follow(Node* node, std::string_view group) {
    node->join(group);
    node->join("styled");
}

// Chooses the world's palette, or another one for a part of the screen.
StyleService::Chosen StyleService::choose(const std::string& customPaletteId) {
    // Palettes and materials for custom ids are made at their first use and then shared by all
    // nodes with the same id.
    if (customPaletteId.empty()) return {palette, spriteMaterial};
    auto& own = additionalPalettes[customPaletteId];
    if (!own) own = Texture::load(getPalettePath(customPaletteId));
    auto& material = additionalPaletteShaders[customPaletteId];
    if (!material) {
        // A copy, as setting the palette on spriteMaterial itself would recolour the whole world.
        material = Shared<Material>(*spriteMaterial);
        material->set("palette", own);
    }
    return {own, material};
}

void StyleService::init(Node* node, const std::string& customPaletteId) {
    style(node, choose(customPaletteId));
}

void StyleService::style(Node* node, const Chosen& chosen) {
    // Returns before the children, so "unstyled" shuts out a whole branch. Nodes added later below
    // a styled node aren't reached from above either, and need an `init` of their own.
    if (node->isIn("styled") || node->isIn("unstyled")) return;
    // Such a node colours itself and gets no material here, but its children are still styled by
    // the loop at the end.
    if (auto own = as<PaletteListener>(node); own && node->isIn("customStyle")) {
        follow(node, "styleCustomCallback");
        node->quit("styled"); // otherwise the next `init` would skip nodes added below it
        own->updateStyleColor();
    } else if (auto particles = as<Particles>(node)) {
        if (particles->texture && !particles->material()) { // its texture has index colours, like sprites
            particles->setMaterial(chosen.material);
            particles->filter = Filter::Nearest;
        }
        styleParticles(particles);
    } else if (auto drawn = as<Drawn>(node))
        styleDrawn(drawn, chosen);
    // Goes by index and reads the size anew each time, so children added during the walk, say by
    // updateStyleColor, are visited and don't upset the loop.
    for (size_t i = 0; i < node->children().size(); ++i) style(node->children()[i].get(), chosen);
}

void StyleService::styleDrawn(Drawn* drawn, const Chosen& chosen) {
    auto line = as<Line>(drawn);
    bool isPicture = as<Picture>(drawn);
    bool isSprite = as<AnySprite>(drawn) || as<TilePicture>(drawn);

    if (auto rect = as<ColourRect>(drawn)) {
        // A rectangle in the overlay colour keeps it: it is neither mapped now nor joined to a
        // group.
        if (nearly(rect->colour, OVERLAY_COLOR_IN)) return;
        rect->colour = mapColorCached(rect, rect->colour);
        return follow(rect, "colorRectCallback");
    }
    if (line) {
        follow(line, "styleLineCallback");
        // Here the material does the mapping. The line's own colour becomes white, so the test for
        // white below leaves it alone.
        if (takesPalette(line->material())) {
            line->material()->set("palette", chosen.palette);
            line->colour = Colour::WHITE;
        } else if (line->texture && !line->material())
            line->setMaterial(chosen.material);
        if (!nearly(line->colour, Colour::WHITE)) line->colour = mapColorCached(line, line->colour);
    } else if (isSprite || isPicture) {
        // A material of the node's own needs the group to hear of new palettes, while the shared
        // one is updated in applyPaletteToAllNodes. A material without a palette input is left
        // untouched.
        if (takesPalette(drawn->material())) {
            drawn->material()->set("palette", chosen.palette);
            follow(drawn, "styleShaderCallback");
        } else if (!drawn->material())
            drawn->setMaterial(chosen.material);
        // White is no tint at all, so there is nothing to map. Tints of pictures are not mapped.
        if (isSprite && drawn->tint() != Colour::WHITE) {
            drawn->setTint(mapColorCached(drawn, drawn->tint()));
            follow(drawn, "styleModulateCallback");
        }
    } else if (as<Control>(drawn))
        drawn->setMaterial(controlMaterial); // letters are white, which isn't mapped

    // Index colours may not be mixed by a linear filter. Letters always have a filter of their own.
    if (drawn->filter == Filter::Inherit) drawn->filter = Filter::Nearest;
}

// Maps colours in the emitter's own copy of the settings: the shared ones must keep their index colours for
// later emitters, which may have another palette.
void StyleService::styleParticles(Particles* particles) {
    if (!particles->settings) return;
    auto& settings = particles->settings.own();
    // A gradient goes before the single colour, which then stays unmapped. Emitters with neither a
    // gradient nor a colour other than black join no group.
    if (!settings.ramp.stops.empty()) {
        updateGradientCached(particles, settings.ramp);
        follow(particles, "styleGradientCallback");
    } else if (!nearly(settings.colour, Colour::BLACK)) {
        settings.colour = mapColorCached(particles, settings.colour);
        follow(particles, "styleParticleColorCallback");
    }
}
