/*
 * Builds the start data of a level from the lobby and starts the landing stage with it. Each
 * member gets a Tarrow record with defaults, which is then tied to the member's device and peer.
 */
#include "tool/departure/Departure.h"
#include "engine/input/InputEvent.h"
#include "engine/net/Net.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

static std::shared_ptr<LoadoutTarrow> recordOf(int player) {
    auto tarrow = Loadout::createDefaultTarrow();
    tarrow->playerId = tarrow->playerName = Utils::decodePlayerId(player);
    // Player 1 gets colour number (1 + 3) % 4 = 0, and player 5 gets 0 again.
    tarrow->colorId = Utils::decodeColorId((player + 3) % 4);
    tarrow->remapColorIdPerPalette = Network->multiplayerMode != NetworkService::OFFLINE_SINGLEPLAYER;
    // Only a default: `setOff` replaces it for members, while the free Tarrow keeps it.
    tarrow->peerId = HOST;
    return tarrow;
}

void setOff(bool leavesOneFree, const std::string& kolvId, std::string_view mapSize) {
    // Without a member there would be no Tarrow, so one is added that takes any device.
    if (Lobby->members.empty()) Lobby->simpleAdd(ANY_DEVICE);
    Lobby->seatEverybody();
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->kolvs[0]->kolvId = kolvId;
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, std::string(mapSize));
    auto& tarrows = start->loadout->tarrows;
    for (auto& member : Lobby->members) {
        tarrows.push_back(recordOf(member->playerId));
        tarrows.back()->deviceId = member->deviceId;
        tarrows.back()->peerId = member->peerId;
        tarrows.back()->platformId = member->platformUserId;
    }
    if (leavesOneFree && Lobby->canAddNewMember()) tarrows.push_back(recordOf(Lobby->getNextPlayerId()));
    // Comes after the last `push_back`, so that the free Tarrow is included.
    start->loadout->saveTarrowsToTemplates();
    Level->randomizeSeed();
    for (auto& client : Network->clients) client->startStage("stages/client/loading");
    StageManager->startStage("stages/landing/landing", start);
}
