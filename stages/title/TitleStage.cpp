#include "stages/title/TitleStage.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "stages/loadout/data/Loadout.h"
#include "systems/Const.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

REGISTER(TitleStage, c) {}

void TitleStage::build(const StageData& data) {
    if (data.value(0) == Value(Const::SHOW_MESSAGE)) {
        message = data.value(1).text();
        additionalMessage = data.value(2).text();
    }
    Network->set_multiplayer_mode(OFFLINE_SINGLEPLAYER);
    Lobby->reset_state();
    Tarrows->clear();
    Level->loadout->tarrows.clear();
}
