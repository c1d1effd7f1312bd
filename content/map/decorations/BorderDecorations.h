// What grows on the walls of the mine. Rock that breaks frees its corners for new plants; these come at the end
// of a wave, hidden, and show later where no Tarrow is near.
#pragma once
#include "content/map/border/Corners.h"
#include "engine/math/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"
#include <deque>
#include <unordered_set>

class BorderDecoration;
struct DecorPattern;

class BorderDecorations : public Node2D, public PropertyListener, public PaletteListener {
    NODE(BorderDecorations, Node2D)
public:
    void init(const Corners& corners); // of a new mine; nothing grows there yet
    void markDirtyTile(Vec2i corner);  // it has changed
    void markTileUndecoratable(Vec2i corner);
    void runDecoration(); // all corners that wait for a plant, at once
    std::vector<BorderDecoration*> applyDecoratives(std::vector<Vec2i> corners);
    // With a plant it is asked whether that may stay there. Without a biome any will do.
    bool doesDecorativeFit(const DecorPattern& pattern, Vec2i corner,
                           const BorderDecoration* decorative = nullptr, std::string_view biome = {}) const;
    void removeDecorative(BorderDecoration* decorative);
    void grow();                      // as much as in one wave
    Dict toSave() const;              // also for who comes later
    void restore(const Dict& plants); // into a mine whose walls stand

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
    std::unordered_map<Vec2i, Node2D*>
        squares; // of the mine: a view passes over all plants of a far one at once
    std::vector<Vec2i> dirtyTiles, tilesToDecorate;
    std::deque<Vec2i> cornersOfRun; // since a wave has ended; some get their plants with each picture
    std::unordered_set<Vec2i> isDirty, tileCoordsUndecoratable;
    double process_deco_cooldown = 0;
    Shared<Material> look; // palette colours in the light of the mine
};
