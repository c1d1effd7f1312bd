// The plants on the walls of the mine. Broken rock leaves corners free for new plants. These are added at the
// end of a wave, still hidden, and appear later where no Tarrow is near.
#pragma once
#include "content/map/border/Corners.h"
#include "engine/math/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include <deque>
#include <map>
#include <unordered_set>

class BorderDecoration;
struct DecorPattern;

class BorderDecorations : public Node2D, public PropertyListener, public PaletteListener {
    NODE(BorderDecorations, Node2D)
public:
    void init(const Corners& corners); // starts with the corners of a new mine, and no plants
    void markDirtyTile(Vec2i corner);  // call this for each corner that has changed
    void markTileUndecoratable(Vec2i corner);
    void runDecoration(); // decorates all waiting corners at once
    std::vector<BorderDecoration*> applyDecoratives(std::vector<Vec2i> corners);
    // Whether a plant of this pattern fits at a corner. If `decorative` already grows there, pass it to ask
    // whether it can stay. An empty `biome` allows every biome.
    bool doesDecorativeFit(const DecorPattern& pattern, Vec2i corner,
                           const BorderDecoration* decorative = nullptr, std::string_view biome = {}) const;
    void removeDecorative(BorderDecoration* decorative);
    void grow();                      // lets all plants grow as much as in one wave
    Dict toSave() const;              // for saves and joining peers
    void restore(const Dict& plants); // needs a mine whose walls are complete

    const BorderDecoration* at(Vec2i corner) const;

    void updateStyleColor() override;
    void onBuilt() override;
    void frame(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void takeLight();
    void handleDirtyTiles();
    void decorateSome();
    void showGrown();
    BorderDecoration* decorate(Vec2i corner, const std::string& knownBiome = "", int knownWay = 0);
    BorderDecoration* plant(const DecorPattern& pattern, Vec2i corner, Random& dice);
    Node2D* squareOf(Vec2i corner);

    const Corners* borderSprites = nullptr;
    std::unordered_map<Vec2i, BorderDecoration*> decorativeOfTile;
    // Squares of the mine, by column and row. A view skips a distant square with all its plants at once.
    // Saves list the plants in the order of the squares.
    std::map<std::pair<int, int>, Node2D*> squares;
    std::vector<Vec2i> dirtyTiles, tilesToDecorate;
    // Corners that get plants after a wave; each frame handles some of them.
    std::deque<Vec2i> cornersOfRun;
    std::unordered_set<Vec2i> isDirty, tileCoordsUndecoratable;
    double processDecoCooldown = 0;
    Shared<Material> look; // draws the palette's colours in the light of the mine
};
