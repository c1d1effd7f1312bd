/*
 * Builds a grid of Kolv, with the kinds side by side and one row for each gadget. They all belong
 * to one team and so share the same shield values in Data. onReady() cleans the data, clears the
 * wave settings, adds the upgrades and fills the grid; after that frame() changes only the shared
 * shield stage.
 */
#include "sandbox/primarygadgets/PrimaryGadgetsRenderPosition.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(PrimaryGadgetsRenderPosition, c) {}

namespace {
const std::string TEAM = "team1", STAGE = ".shield.stage", SLOT = "primarygadget";
constexpr int KOLV_KINDS = 4;
constexpr Vec2 DISTANCE{240, 180};
constexpr const char* GADGETS[] = {"orchard", "repellent", "shield"}; // one in each row
constexpr const char* OWN_SHIELD = "shield";

Kolv* withGadget(int kind, const std::string& id) {
    std::string number = std::to_string(kind);
    auto kolv = makeScene<Kolv>("content/kolv/kolv" + number + "/Kolv" + number);
    kolv->teamId = TEAM;
    // The scene brings a Shield child along, which would otherwise stand beside the gadget of
    // another row.
    if (id != OWN_SHIELD) kolv->child("Shield")->free();
    // A gadget can list scenes for several slots; only those for the primary slot are mounted.
    for (auto& [slot, scene] : Data->find(Data->gadgets, id)->scenes)
        if (slot == SLOT) kolv->addGadget(makeScene(scene), TEAM, slot);
    return kolv;
}
} // namespace

void PrimaryGadgetsRenderPosition::onReady() {
    GameWorld->prepareCleanData();
    for (auto key : {".monsters.waveinterval", ".monsters.additionalcycletime", ".monsters.wavedelay"})
        Data->apply(TEAM, key, 0);
    for (auto key : {".monsters.wavebattle", ".monsters.wavepresent"}) Data->apply(TEAM, key, false);
    Level->map = child<Map>("Map");
    for (auto id : GADGETS) GameWorld->addUpgrade(id, TEAM);
    for (int kind = 1; kind <= KOLV_KINDS; ++kind)
        for (int column = 1; column <= int(std::size(GADGETS)); ++column) {
            auto kolv = withGadget(kind, GADGETS[column - 1]);
            kolv->setName("Kolv" + std::to_string(kind) + "_" + std::to_string(column));
            // Kind 2 in column 3 lands at (240, 360): despite its name, `column` counts downwards.
            kolv->setPosition(Vec2(kind - 1, column - 1) * DISTANCE);
            add(kolv);
        }
    Data->apply(TEAM, STAGE, 1);
    // Copies the maximum that Data holds by now, so this has to follow the upgrades.
    Data->apply(TEAM, ".shield.strength", Data->real(TEAM, ".shield.maxstrength"));
    Style->init(this);
}

void PrimaryGadgetsRenderPosition::frame(double) {
    // One step per press, not per frame held. If both keys go down in the same frame, the lowering
    // wins.
    int change = input().justPressed("cheats") ? -1 : input().justPressed("f2") ? 1 : 0;
    if (change) Data->changeByInt(TEAM + STAGE, change);
}
