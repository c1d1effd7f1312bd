/*
 * Ties a cave to the mine around it. Before the mine is built, the code answers where the cave
 * fits and which cells it covers. Once the cave is in the scene, it hands its pictures to the
 * map's shaders. After that, currentState governs visibility, sound and saving, and it changes
 * from HIDDEN to REVEALED when a tile of the cave is revealed or when a save is read.
 */
#include "content/caves/Cave.h"
#include "content/map/Parallaxer.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/core/TextForm.h"
#include "engine/math/Numbers.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Content.h"
#include "systems/style/Style.h"

REGISTER(Cave, c) {
    c.field("biome", &Cave::biome)
        .field("minLayer", &Cave::minLayer)
        .field("maxCount", &Cave::maxCount)
        .field("minRelativeDepth", &Cave::minRelativeDepth)
        .field("maxRelativeDepth", &Cave::maxRelativeDepth);
}

void Cave::onBuilt() {
    depth = Shared<Material>(*Material::load("content/caves/depth"));
    if (auto pictures = child("Sprites")) wear(*pictures, depth);
}
void Cave::onEnter() {
    auto cutOut = child<Sprite>("AlphaMap");
    Map* map = Level->map;
    if (map && cutOut) map->addSpriteToBGAlpha(cutOut);
    Style->init(this);
    if (map)
        // Done later, as a new mine makes the pictures that its shaders read (MapPictures) only after its
        // caves.
        later([this] {
            // The map may be gone by the time this delayed call runs, so it is looked up again
            // instead of being captured.
            if (!Level->map) return;
            Level->map->showIn(*depth);
            depth->set("in_mine", 1.0);
            if (auto near = child<Drawn>("Sprites/Near")) // this picture contains rock that hangs from above
                near->ownMaterial().set("ceiling", globalPosition().y);
        });
}

std::string Cave::sceneOf(std::string_view id) {
    std::string scene(content::find(content::CAVE_SCENES, id));
    // Special caves are searched only if the id is not among the ordinary ones.
    if (scene.empty()) scene = content::find(content::SPECIAL_CAVE_SCENES, id);
    return sceneExists(scene) ? scene : "";
}

bool Cave::fits(int layer, int layers, std::string_view biomeThere) const {
    // Both ends are inclusive. With 7 layers and the default values, the upper limit is 5.6,
    // rounded to 6, and minLayer raises the lower one from 0 to 1, so layers 1 to 6 fit.
    return (biome.empty() || biome == biomeThere) && layer >= minLayer &&
           layer >= roundHalfAway(layers * minRelativeDepth) &&
           layer <= roundHalfAway(layers * maxRelativeDepth);
}

Vec2 Cave::getPixelSize() const {
    auto picture = child<Drawn>("Sprites");
    auto area = picture ? picture->extent() : std::nullopt;
    return area ? area->size : Vec2();
}

void Cave::disableParallax() {
    if (auto layers = child<Parallaxer>("Sprites")) layers->disableParallax();
}

void Cave::updateUsedTileCoords() {
    tileCoords.clear();
    // Rounding up includes cells that are only partly covered: a picture 2.5 cells wide takes
    // three columns. Without "Sprites" the size is zero and the list stays empty.
    Vec2i size((getPixelSize() / TILE_SIZE).ceil());
    for (int x = 0; x < size.x; ++x)
        for (int y = 0; y < size.y; ++y) tileCoords.emplace_back(x, y);
}

void Cave::tileRevealed(Vec2i) {
    if (currentState != HIDDEN) return;
    // The state must change before onRevealed, because sound() plays nothing while the cave counts
    // as hidden.
    currentState = REVEALED;
    onRevealed();
    show();
}

void Cave::sound(const char* name) const {
    if (auto own = isRevealed() ? child<Sound>(name) : nullptr) own->startSound();
}
void Cave::changed() { child<StateSynchronizer>()->changed(); }

// Writes only saves: peers get the cave with the mine.
void Cave::keep(SaveRecord& save) {
    if (save.isForPeers()) return;
    save.as("cave", 100)("coord", coord)("tileCoords", tileCoords)("biome", biome);
    save("currentState", currentState, REVEALED);
    if (!save.isReading()) return;
    if (Map* map = Level->map)
        map->addLandmark(coord, this);
    else
        place(coord);
    // Reading sets currentState without tileRevealed, so visibility and the ambient sound have to
    // be restored here.
    setVisible(isRevealed());
    startVoice();
}
