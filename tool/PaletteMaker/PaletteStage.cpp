/*
 * Fills the stage with the things on which a palette is judged, all of them belonging to one team.
 * The caller adds the world first, because the Kolv takes its position from it and the driller
 * isn't made without it. An id without a scene adds nothing, so a choice can be left out. The
 * decorations follow by themselves, a moment after the stage is ready.
 */
#include "tool/PaletteMaker/PaletteStage.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/monster/driller/Driller.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "content/worlds/ParallaxBG.h"
#include "content/worlds/Worldd.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/network/Network.h"

REGISTER(PaletteStage, c) {}

namespace {
const std::string TEAM = "team1";
constexpr Vec2 MONSTER_PLACE{150, 0}, SECOND_TARROW_PLACE{-24, 0}, THIRD_TARROW_PLACE{-2, 204};

// The scene has the name of its folder in upper camel case: "kolv" and "kolv1" give
// "content/kolv/kolv1/Kolv1".
std::string sceneOf(const std::string& kind, const std::string& id) {
    return "content/" + kind + "/" + id + "/" + upperCamel(id);
}
} // namespace

void PaletteStage::onReady() {
    Super::onReady();
    after(0.2, [this] { decorate(); }); // once the rock is visible
}
void PaletteStage::decorate() {
    for (int i = 0; i < 3; ++i) map->decorations()->runDecoration();
    tree().each<BorderDecoration>("growing_decorations", [](auto& plant) { plant.makeVisible(); });
}

void PaletteStage::addWorld(const std::string& id) {
    if (!sceneExists(sceneOf("worlds", id))) return;
    auto world = makeScene<Worldd>(sceneOf("worlds", id));
    world->teamId = TEAM;
    world->showsGags = false;
    insert(0, world); // drawn below the mine
    Level->worldsByTeamId[TEAM] = world;
    auto backdrop = world->createNewParallaxBG();
    // Inserted at 0 after the world, the backdrop pushes the world to 1 and so lies below it.
    insert(0, backdrop);
    backdrop->addBackgroundHub(makeScene("content/gamemode/prestige/rocket/RocketHub"));
    backdrop->init("player1", 0);
}

void PaletteStage::addKolvOf(const std::string& id) {
    if (!sceneExists(sceneOf("kolv", id))) return;
    auto kolv = as<Kolv>(GameWorld->addUpgrade(id, TEAM)["kolv"]);
    if (!kolv) return;
    for (auto weapon : kolv->getWeapons()) weapon->start();
    // The maximum is read after the upgrade has been added, so a value that the upgrade sets is
    // taken into account.
    Data->apply(TEAM, ".kolv.health", Data->real(TEAM, ".kolv.maxhealth"));
}
void PaletteStage::addKolv(Kolv* kolv, const std::string& teamId) {
    Level->kolvsByTeamId[teamId] = kolv;
    // Team and position are set before add and init, so the Kolv already has both when these run.
    // Without a world it keeps the position it has.
    kolv->teamId = teamId;
    if (auto world = Worldd::of(teamId)) kolv->setPosition(world->getKolvPosition());
    add(kolv);
    kolv->init();
}

void PaletteStage::addTarrows(const std::string& id) {
    if (!sceneExists(sceneOf("tarrow", id))) return;
    tarrowId = id;
    Vec2 first = firstPlace();
    int number = 0;
    // The places are offsets from the first one: player1 stands on it, player2 is 24 to the left,
    // and player3 is 204 below and 2 to the left. All three share the peer id of this program.
    for (Vec2 place : {Vec2(), SECOND_TARROW_PLACE, THIRD_TARROW_PLACE})
        join("player" + std::to_string(++number), Network->peerId(), first + place);
}

void PaletteStage::addDriller() {
    if (!Worldd::of(TEAM)) return;
    auto driller = makeScene<Driller>("content/monster/driller/Driller");
    driller->teamId = TEAM;
    driller->world = Worldd::of(TEAM);
    auto start = PackedByteStream::fromBytes(Driller::getSpawnData("right", TEAM));
    driller->setSpawnData(start);
    child("Monsters")->add(driller);
    driller->init();
    // Set after init, so that this place counts and not one that the spawn data or init may have
    // given.
    driller->setPosition(MONSTER_PLACE);
    driller->setStepping(false); // walks on the spot
}
