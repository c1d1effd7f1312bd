#include "stages/deviceselection/DeviceSelectionStage.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"
#include "systems/platform/Platform.h"
#include "systems/platform/PlayFabServices.h"

REGISTER(DeviceSelectionStage, c) {}

void DeviceSelectionStage::build(const StageData& data) {
    GameWorld->prepareCleanData();
    Network->update_local_connection_state(DEVICE_SELECTION_CLIENT_ONLY);
    auto loadout = Loadout::from_bytes(data.value(1).bytes());
    if (!loadout)
        return Network->display_error("Invalid data sent to DeviceSelectionStage.",
                                      "multiplayer.error.connection");
    Level->loadout = loadout;
    Level->loadout->loadout_tarrows_from_bytes(data.value(2).bytes());
    GameWorld->unlocks->deserialize(data.value(4).dict());
    List claimed = data.value(0).dict().values();
    for (auto& tarrow : Level->loadout->tarrowTemplates)
        if (playerId.empty() && !claimed.has(tarrow->playerId)) playerId = tarrow->playerId;
}

void DeviceSelectionStage::start() {
    Audio->startIntro();
    Network->rpc_server(remote(Network.get(), &NetworkService::finish_device_selection, std::vector{-1},
                               std::vector{playerId}, PlayFabServices->get_entity_id(),
                               Platform->get_platform_id(), std::vector{Platform->get_user_id()},
                               std::vector{Platform->get_username()}));
    StageManager->startStage("stages/client/loading");
}
