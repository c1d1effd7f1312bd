#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"
#include "game/GameWorld.h"
#include "game/Progress.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStartData.h"
#include "stages/loadout/data/Loadout.h"
#include "stages/manager/StageManager.h"
#include "systems/Const.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(MultiplayerLoadoutStage, c) {
    c.remote("setStageSpawnData", &MultiplayerLoadoutStage::setStageSpawnData, FromHost);
}

// ---- coming in ----

void MultiplayerLoadoutStage::build(const StageData& data) {
    GameWorld->prepareCleanData();
    if (Network->is_client()) {
        auto loadout = Loadout::from_bytes(data.value(0).bytes());
        if (!loadout) return Network->display_error("Invalid data sent to MultiplayerLoadoutStage.", "multiplayer.error.connection");
        Level->loadout = loadout;
        Level->levelSeed = data.value(2).whole();
        GameWorld->unlocks->data = data.value(3).dict();
    } else
        for (auto& client : Network->clients)
            client->start_stage("stages/loadout/multiplayerloadout", startForClients());
    if (Lobby->local_member_count() == 0) Lobby->simple_add(-1);
}
List MultiplayerLoadoutStage::startForClients() const {
    return {Level->loadout->to_bytes(),
            Dict(),
            Level->levelSeed,
            unlocksForClients(),
            Dict{{"team1", "color0"}, {"team2", "color1"}},
            GameWorld->devMode};
}

void MultiplayerLoadoutStage::beforeStart() {
    Style->init(this);
    Network->update_local_connection_state(LOADOUT_STAGE_SPAWN);
    if (Network->is_server()) Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
}
void MultiplayerLoadoutStage::sendStageSpawnPackets(int peerId) {
    remote(this, &MultiplayerLoadoutStage::setStageSpawnData, Bytes{0}).to(peerId); // nobody walks here yet
}
void MultiplayerLoadoutStage::setStageSpawnData(Bytes) {
    Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
}

// ---- who is here ----

namespace {
constexpr std::string_view COLOURS[] = {"#ffaa5e", "#70aac8", "#8fbf5a", "#c77bbf"}; // color0 to color3
int colourOf(int player) { return (player + 3) % 4; } // also of a player 0, whom only a broken list has
}

// Rows change only with the list, which is sent whole.
void MultiplayerLoadoutStage::showMembers() {
    auto rows = descendant<LineBox>("Members");
    std::string now;
    for (auto& member : Lobby->members)
        now += std::to_string(member->player_id) + member->platform_user_name + "\n";
    if (!rows || std::exchange(shown, now) == now) return;
    while (!rows->children().empty()) rows->children()[0]->freeNow();
    for (auto& member : Lobby->members) {
        auto row = rows->add(make<Label>());
        row->setTranslates(false);
        row->setText(Utils::get_player_name(Utils::decode_player_id(member->player_id), member->peer_id,
                                            member->device_id));
        row->setLook("font", Value("gui/fontsettings/LargeFontSettings"));
        row->setLook("colour", Value(COLOURS[colourOf(member->player_id)]));
    }
    descendant<Label>("Hint")->setText(Network->is_server() ? "waitingroom.start" : "waitingroom.wait");
}

// ---- on to the run ----

void MultiplayerLoadoutStage::start() {
    if (Network->is_offline_mode()) startRun();
}
void MultiplayerLoadoutStage::frame(double) {
    showMembers();
    if (Network->is_server() && !stage_ending && Program::current->room<Input>().justPressed("ui_accept"))
        startRun();
}

void MultiplayerLoadoutStage::startRun() {
    auto data = std::make_shared<LevelStartData>();
    data->loadout = loadoutOfMembers();
    Level->randomizeSeed(); // no two runs dig in the same mine
    for (auto& client : Network->clients) client->start_stage("stages/client/loading");
    StageManager->startStage("stages/landing/landing", data);
}

// One Tarrow a member, and a free one for whoever comes later: the host keeps it meanwhile.
std::shared_ptr<Loadout> MultiplayerLoadoutStage::loadoutOfMembers() const {
    auto loadout = Loadout::default_();
    loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, Const::MAP_SMALL);
    auto place = [&](int number) {
        auto tarrow = Loadout::createDefaultTarrow();
        tarrow->playerId = tarrow->playerName = Utils::decode_player_id(number);
        tarrow->colorId = Utils::decode_color_id(colourOf(number));
        tarrow->peerId = HOST;
        loadout->tarrows.push_back(tarrow);
        return tarrow;
    };
    for (auto& member : Lobby->members) {
        auto tarrow = place(member->player_id);
        tarrow->deviceId = member->device_id;
        tarrow->peerId = member->peer_id;
        tarrow->platformId = member->platform_user_id;
    }
    if (!Network->is_offline_mode() && Lobby->can_add_new_member()) place(Lobby->get_next_player_id());
    loadout->saveTarrowsToTemplates();
    return loadout;
}
