/*
 * Chooses anew in each frame which ambient sounds run: the Kolv's or the land's for players
 * inside, and the mine's for a player outside. Both kinds can run together if the local players
 * are apart.
 */
#include "content/worlds/Ambience.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/worlds/Worldd.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"

REGISTER(Ambience, c) {}

namespace {
constexpr double CLOSE_ZOOM = 3; // above this zoom the Kolv's inside is heard, below it the land

void play(AmbienceFade* ambience, bool on) {
    if (ambience) on ? ambience->start() : ambience->stop();
}
} // namespace

void Ambience::frame(double) {
    // During a switch of the stage the sounds stay as they were.
    if (StageManager->isSwitchingStage()) return;
    bool alone = Level->kolvsByTeamId.size() == 1 && Level->worldsByTeamId.size() == 1;
    bool runs = alone && !GameWorld->won && !GameWorld->lost;
    bool inside = runs && Tarrows->local.oneInsideKolv();
    CameraBase* camera = inside ? InputSystem->getCamera() : nullptr;
    // Without a camera this is false, so the land is heard. A zoom of exactly 3 also counts as the
    // land.
    bool close = camera && camera->zoom().x > CLOSE_ZOOM;
    for (auto& [team, kolv] : Level->kolvsByTeamId)
        if (kolv) play(as<AmbienceFade>(kolv->ambience()), inside && close);
    for (auto& [team, world] : Level->worldsByTeamId)
        if (auto place = as<Worldd>(world)) play(place->ambience(), inside && !close);

    Map* map = Level->map;
    auto& players = Tarrows->local.getAll();
    auto miner = std::ranges::find_if(players, [](Tarrow* tarrow) { return !tarrow->isInsideKolv; });
    // An empty biome stands for no mine sound. The checks come before `*miner` and `map` are used
    // below.
    if (!runs || !map || miner == players.end()) return Audio->playMineAmbience("", 0);
    Vec2i coord = map->getTileCoord((*miner)->globalPosition());
    Audio->playMineAmbience(map->getBiomeOfCoord(coord), map->getLayerOfCoord(coord));
}
