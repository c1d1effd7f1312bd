/*
 * Gathers players before a run and then starts it with a Tarrow for each. Lobby->members is the
 * shared list: presses and lost pads change it, frame() redraws the rows and hints when it differs
 * from what is shown, and startRun() turns it into a loadout. Clients get the host's loadout, seed
 * and unlocks on entering and report their progress in two steps, while the host drives the start.
 * A single player passes through without waiting.
 */
#include "stages/waitingroom/WaitingRoomStage.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"
#include "engine/ui/Picture.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "gui/buttons/Action.h"
#include "systems/Const.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputProcessor.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(WaitingRoomStage, c) {
    c.remote("setStageSpawnData", &WaitingRoomStage::setStageSpawnData, FromHost);
}

constexpr int MOST_LOCAL_PLAYERS = 4; // as many views fit on a screen

// ---- coming in ----

void WaitingRoomStage::build(const StageData& data) {
    GameWorld->prepareCleanData();
    if (Network->is_client()) {
        auto loadout = Loadout::from_bytes(data.value(0).bytes());
        // The bytes come over the network and may not parse. Returning here keeps a null loadout
        // out of Level.
        if (!loadout)
            return Network->display_error("Invalid data sent to WaitingRoomStage.",
                                          "multiplayer.error.connection");
        Level->loadout = loadout;
        Level->levelSeed = data.value(2).whole();
        GameWorld->unlocks->deserialize(data.value(3).dict());
    } else
        for (auto& client : Network->clients)
            client->start_stage("stages/loadout/multiplayerloadout", startForClients());
    // Adds a local member only if there is none yet, so those who are already in the lobby aren't
    // doubled.
    if (Lobby->local_member_count() == 0) Lobby->simple_add(-1);
}
void WaitingRoomStage::invite(const Client& client) {
    client.start_stage("stages/loadout/multiplayerloadout", startForClients());
}
List WaitingRoomStage::startForClients() const {
    // build() reads these by position: 0 is the loadout, 2 the seed, 3 the unlocks. A change of
    // order has to be made in both places.
    return {Level->loadout->to_bytes(),
            Dict(),
            Level->levelSeed,
            GameWorld->unlocks->serialize(),
            Dict{{"team1", "color0"}, {"team2", "color1"}},
            GameWorld->devMode};
}

void WaitingRoomStage::beforeStart() {
    Style->init(this);
    Network->update_local_connection_state(LOADOUT_STAGE_SPAWN);
    // The host has nothing to wait for and reports both steps at once; a client reports the second
    // in setStageSpawnData(), when the host's packet arrives.
    if (Network->is_server()) Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
}
void WaitingRoomStage::sendStageSpawnPackets(int peerId) {
    remote(this, &WaitingRoomStage::setStageSpawnData, Bytes{0}).to(peerId); // nobody walks here yet
}
void WaitingRoomStage::setStageSpawnData(Bytes) {
    Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
}

// ---- who is here ----

namespace {
constexpr std::string_view COLOURS[] = {"#f2685a", "#7ccb5c", "#6c96f4", "#f0c24e"}; // that of their Tarrows
// Player 1 gets 0, player 4 gets 3, player 5 starts over at 0. Adding 3 instead of subtracting 1
// keeps player 0 from giving a negative index.
int colourOf(int player) { return (player + 3) % 4; } // also of a player 0, whom only a broken list has

bool isSplitScreen() { return Network->multiplayer_mode == OFFLINE_SPLITSCREEN; }
bool isPress(const InputEvent& event) {
    bool isButton = event.kind == InputEvent::Kind::Key || event.kind == InputEvent::Kind::MouseButton ||
                    event.kind == InputEvent::Kind::PadButton;
    // Repeats don't count, so a key held down acts once.
    return isButton && event.pressed && !event.repeat;
}
Control* picture(int device) {
    auto shape = make<Picture>();
    shape->setZoom(2);
    shape->setMinSize({80, 0}); // as wide as a pad, so that the names stand in a line
    shape->setPicture(Texture::load(device > 0 ? "gui/gamepad_controller" : "gui/keyboard"));
    return shape;
}
} // namespace

// Rows change only with the list, which is sent whole.
void WaitingRoomStage::showMembers() {
    auto rows = descendant<LineBox>("Members");
    // The number of pads is part of the comparison because showHints() depends on it, even if no
    // member changed.
    std::string now = std::to_string(input().pads().size()) + "\n";
    for (auto& member : Lobby->members)
        now += std::to_string(member->player_id) + member->platform_user_name +
               std::to_string(member->device_id) + "\n";
    // Stores the new text and compares the old one with it, so an unchanged list costs no rebuild
    // in each frame.
    if (!rows || std::exchange(shown, now) == now) return;
    while (!rows->children().empty()) rows->children()[0]->freeNow();
    for (auto& member : Lobby->members) {
        auto row = rows->add(make<RowBox>());
        row->setLook("separation", Value(24));
        if (isSplitScreen()) row->add(picture(member->device_id));
        auto name = row->add(make<Label>());
        name->setTranslates(false);
        name->setText(Utils::get_player_name(Utils::decode_player_id(member->player_id), member->peer_id,
                                             member->device_id));
        name->setLook("font", Value("gui/fontsettings/LargeFontSettings"));
        name->setLook("colour", Value(COLOURS[colourOf(member->player_id)]));
    }
    Style->init(rows);
    showHints();
}

static bool hasFreePad() {
    // Pad 0 is device 1, so devices above 0 are pads.
    return std::ranges::any_of(input().pads(), [](int pad) { return !Lobby->get_member(HOST, pad + 1); });
}

// What can be pressed now, and on which device.
void WaitingRoomStage::showHints() {
    bool together = isSplitScreen();
    auto show = [this](std::string_view hint, bool wanted) { descendant<Control>(hint)->setVisible(wanted); };
    bool hasKeys(Lobby->get_member(HOST, InputProcessor::KEYBOARD_AND_MOUSE_DEVICE_ID)),
        hasPads = hasFreePad();
    bool hasRoom = together && Lobby->local_member_count() < MOST_LOCAL_PLAYERS;
    // Someone can still join if the keyboard is unused or a pad is free. With the keyboard taken
    // and no free pad, the next hint, Connect, takes its place.
    show("Join", hasRoom && (!hasKeys || hasPads));
    show("Connect", hasRoom && hasKeys && !hasPads);
    show("JoinKey", !hasKeys);
    show("JoinButton", hasPads);
    // Online the host may start alone, while a split screen needs two members.
    show("Start", Network->is_server() && (!together || Lobby->members.size() > 1));
    show("Wait", Network->is_client());
    if (!together || Lobby->members.empty()) return;
    for (auto name : {"StartAction", "BackAction"}) { // both are the first player's
        auto button = descendant<Action>(name);
        button->forceMode = true;
        button->mode = Lobby->members[0]->device_id > 0 ? "gamepad" : "keyboard";
        button->updateGlyphs();
    }
    descendant<Label>("StartLabel")->setText("waitingroom.first");
}

// ---- what they press ----

void WaitingRoomStage::start() {
    if (Network->multiplayer_mode == OFFLINE_SINGLEPLAYER) return startRun();
    Audio->startIntro();
    input().unhandled.connect(this, &WaitingRoomStage::onInput);
    if (!isSplitScreen()) return;
    input().padChanged.connect(this, [this](int pad, bool connected) {
        if (!connected) deviceGone(pad + 1);
    });
}
void WaitingRoomStage::frame(double) { showMembers(); }

void WaitingRoomStage::onInput(const InputEvent& event) {
    // Once the stage is ending, a second press can't start the run or leave again.
    if (stage_ending || !isPress(event)) return;
    bool accepts = input().belongs(event, "ui_accept"),
         cancels = input().belongs(event, "ui_cancel") || input().belongs(event, "escape");
    // On a split screen, a guest is any device but the first member's. Cancel takes a guest out of
    // the list, or does nothing if that device hasn't joined; from the first member, or with one
    // member left, it leaves the room.
    bool isGuest =
        isSplitScreen() && Lobby->members.size() > 1 && Lobby->members[0]->device_id != event.device();
    if (cancels) return isGuest ? deviceGone(event.device()) : leave();
    if (isSplitScreen()) return deviceUsed(event.device(), accepts);
    if (accepts && Network->is_server()) startRun();
}

void WaitingRoomStage::deviceUsed(int device, bool accepts) {
    auto member = Lobby->get_member(HOST, device);
    // Any press that gets here joins, not just accept, and the joining press can't start the run
    // as well. With four members an unknown device gets null here, which matches no member, so
    // nothing happens.
    if (!member && Lobby->local_member_count() < MOST_LOCAL_PLAYERS) {
        Lobby->simple_add(device);
        Audio->sound("loadout_tarrow_join");
    } else if (accepts && Lobby->members.size() > 1 && member == Lobby->members[0])
        startRun();
}
void WaitingRoomStage::deviceGone(int device) {
    // A pad that is unplugged without having joined ends here, without a sound.
    if (!Lobby->get_member(HOST, device)) return;
    Lobby->remove(device, Lobby->local_member_count());
    Audio->sound("loadout_tarrow_leave");
}

void WaitingRoomStage::leave() {
    Audio->sound("gui_cancel");
    if (!Network->is_offline_mode()) return Network->close_session();
    StageManager->startStage("stages/title/title");
}

// ---- on to the run ----

void WaitingRoomStage::startRun() {
    // Comes before loadoutOfMembers(), which reads the player numbers.
    Lobby->seatEverybody();
    auto data = std::make_shared<LevelStartData>();
    data->loadout = loadoutOfMembers();
    Level->randomizeSeed(); // no two runs dig in the same mine
    for (auto& client : Network->clients) client->start_stage("stages/client/loading");
    StageManager->startStage("stages/landing/landing", data);
}

// One Tarrow a member, and a free one for whoever comes later: the host keeps it meanwhile.
std::shared_ptr<Loadout> WaitingRoomStage::loadoutOfMembers() const {
    auto loadout = Loadout::default_();
    loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, Const::MAP_SMALL);
    auto place = [&](int number) {
        auto tarrow = Loadout::createDefaultTarrow();
        tarrow->playerId = tarrow->playerName = Utils::decode_player_id(number);
        tarrow->colorId = Utils::decode_color_id(colourOf(number));
        tarrow->remapColorIdPerPalette = Network->multiplayer_mode != OFFLINE_SINGLEPLAYER;
        // A default that the loop over the members overwrites; it stays for the free Tarrow.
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
    // Online with two members and room left, this makes a third Tarrow. Offline there is none.
    if (!Network->is_offline_mode() && Lobby->can_add_new_member()) place(Lobby->get_next_player_id());
    loadout->saveTarrowsToTemplates();
    return loadout;
}
