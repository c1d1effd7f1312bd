// Friends on several machines continue a saved run, over a bad line.
#include "content/caves/Cave.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/map/Map.h"
#include "content/map/chamber/Chamber.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"
#include "tests/records/Start.h"
#include "tests/saves/Saved.h"
#include "tests/title/Player.h"
#include <filesystem>

namespace {
// Runs several machines in one process that save a run, continue it together and must then agree
// on the mine. Friends gives the host and each guest a folder of their own, so that a later party
// can open the same files again. Indexing the party selects the machine on which globals such as
// GameWorld, Level and Network act; it has to come before they are used, and again once time has
// passed or someone has joined. The last test needs no party: it rewrites a stored run and hosts
// it alone.
constexpr const char* OWN_RUNS[] = {"singleplayer/savegame_0.json", "multiplayer/savegame_0.json"};

// Begins with the host as machine 0 and no guests, so that each guest can join later with its own
// folder. The host is selected before it is granted the content.
struct Friends : Trip {
    explicit Friends(const TemporaryFolder& host) : Trip(0, {.delay = 0.2, .loss = 0.05}, at(host)) {
        (*this)[0];
        GameWorld->grantContent();
    }
    // Static, since it is called for the arguments of the base class, before this object exists.
    static Files at(const TemporaryFolder& home) {
        Files files = withMeeting();
        files.player = Folder(home.path);
        return files;
    }
    // The folder must be set before the join of the base class, which isn't told of it. Returns
    // the index of the new machine.
    size_t join(const TemporaryFolder& home) {
        files = at(home);
        return Trip::join([] { GameWorld->init(); });
    }

    // Everything on which all machines must agree.
    Dict seen(size_t machine) {
        (*this)[machine];
        // A copy, so that sorting it for the comparison leaves the order in the world alone.
        Ids bought = GameWorld->boughtUpgrades, trees, ore, finds;
        std::ranges::sort(bought);
        for (MineralTree* tree : Level->map->child<MineralTrees>()->all())
            trees.push_back(formatted("%d/%d", int(tree->record.uid), int(tree->record.stage)));
        for (auto& [uid, drop] : Level->drops->getAllDrops()) ore.push_back(drop->type + std::to_string(uid));
        for (Node* node : tree().group("chamber"))
            finds.push_back(node->name() + " " + std::to_string(as<Chamber>(node)->currentState));
        for (Node* node : tree().group("cave"))
            finds.push_back(node->name() + " " + std::to_string(as<Cave>(node)->currentState));
        // Chambers and caves share one list; sorted, it doesn't depend on the order of nodes in
        // the tree.
        std::ranges::sort(finds);
        return {{"mine", Level->map->getMapData()},
                {"finds", Value(finds)},
                {"ore", Value(ore)},
                {"upgrades", Value(bought)},
                {"trees", Value(trees)},
                {"iron", Data->of("team1.inventory.iron")}};
    }
    // Stops the test if the machine doesn't know the player, instead of following a null pointer.
    // The machine stays selected afterwards.
    Vec2 placeOf(size_t machine, const std::string& player) {
        (*this)[machine];
        REQUIRE(Tarrows->getTarrow(player));
        return Tarrows->getTarrow(player)->position();
    }
};
} // namespace

// First the guest gets saves of its own, then a party of three fills a mine and the host saves it.
// A new party on the same folders continues that run, one guest from the choice of devices and the
// other in the middle of the level.
TEST_CASE("friends continue a saved run with their own Tarrows, and a guest keeps its own saves") {
    TemporaryFolder host, guest, other;
    Folder own(guest.path);
    {
        Start start(own);
        GameWorld->unlockElement("world3");
        SaveGame->saveRollingMetaState();
        for (auto folder : {"singleplayer", "multiplayer"}) own.makeFolder(folder);
        // Not a run but a plain word, so that a run written over it would show at the end.
        for (auto run : OWN_RUNS) own.writeText(run, "mine");
    }
    std::map<std::string, Vec2> places;
    {
        Friends party(host);
        // The order of joining matters: the first guest is player2 and the second player3, and as
        // these they come back.
        size_t guests[] = {party.join(guest), 0};
        party.seconds(1);
        guests[1] = party.join(other);
        party.setOff();
        for (int y = 0; y < 5; ++y) {
            party[0];
            // Damage equal to the health of the tile breaks it with one hit. The host is selected
            // anew for each tile, as the steps between let the others run.
            if (Tile* tile = Level->map->getTile({0, y})) tile->remoteHit({0, 1}, tile->health, "team1");
            party.steps(2);
        }
        party[0];
        makeRock({0, 5}); // for the roots
        Level->map->child<MineralTrees>()->plant(99, "team1", {0, 5});
        Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos({0, 3})});
        Data->apply("team1.inventory.iron", 30);
        GameWorld->buyUpgrade("player2.drill1", "team1", "player2");
        for (size_t i : {size_t(0), guests[0], guests[1]}) {
            party[i];
            // The index of the machine is also the row, so the three stand at different places and
            // a mix-up of players would show.
            Tarrows->local.first()->teleport(Level->map->getTilePos({0, int(i)}));
        }
        party[0];
        for (auto kind : {"chamber", "cave"})
            for (Node* node : tree().group(kind)) {
                auto place = as<Landmark>(node);
                // The tile coords are offsets from the place, so the sum is a cell of the map. The
                // list is replaced, not extended: each flood starts from this place alone.
                Level->map->tileCoordsToReveal = {place->coord + place->tileCoords[0]};
                Level->map->floodRevealTiles();
                if (auto chamber = as<Chamber>(place)) chamber->open();
            }
        // Gives the news from the guests time to reach the host, whose view is noted and saved.
        party.seconds(2);
        for (auto player : {"player1", "player2", "player3"}) places[player] = party.placeOf(0, player);
        SaveGame->saveRollingSavegame(true);
    }

    Friends party(host);
    party[0];
    // Connected before the load, so that the signal isn't missed; it takes the host to the choice
    // of devices.
    SaveGame->tarrowDataLoaded.connect(
        SaveGame.get(), [] { StageManager->startStage("stages/deviceselection/deviceselection"); });
    SaveGame->loadRollingSavegame("multiplayer");
    party.seconds(2);
    size_t second = party.join(guest);
    REQUIRE(party.reach(DEVICE_SELECTION_STAGE_SYNC));
    for (size_t i : {size_t(0), second}) {
        party[i];
        auto room = as<DeviceSelectionStage>(StageManager->currentStage);
        REQUIRE(room);
        REQUIRE(Tarrows->local.getCount());
        room->changeTarrow(Tarrows->local.first(), i == 0 ? "player1" : "player2");
    }
    party[0];
    auto room = as<DeviceSelectionStage>(StageManager->currentStage);
    auto start = room->descendant<StartRunArea>("StartRunChoiceGroup");
    // Waits up to 100 times 0.1, so 10 seconds, until the choices have crossed the slow line and
    // the start is enabled.
    for (int patience = 100; patience > 0 && start->disabled; --patience) party.seconds(0.1);
    party[0];
    room->startRun();
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party[0];
    CHECK(SaveGame->loadResult == SaveGameService::Result::OK);
    CHECK(holds(GameWorld->boughtUpgrades, "player2.drill1"));
    // Both machines must place both players where they stood. The third player is still away and
    // is checked below.
    for (size_t i : {size_t(0), second})
        for (auto player : {"player1", "player2"})
            CHECK(party.placeOf(i, player).distanceTo(places[player]) < 10);

    party.seconds(20);
    size_t third = party.join(other);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party[0];
    constexpr double REST_SECONDS = 60; // news of a tree that grows now would still be on the way
    // Held back on the host. The two seconds that follow let earlier news arrive before the
    // machines are compared.
    for (MineralTree* tree : Level->map->child<MineralTrees>()->all())
        tree->record.growthCooldown = REST_SECONDS;
    party.seconds(2);
    Dict known = party.seen(0);
    // Empty lists would agree on all machines and prove nothing, so the host must have something
    // of each kind.
    CHECK(known.get("trees").list().size() == 1);
    CHECK(!known.get("finds").list().empty());
    CHECK(!known.get("ore").list().empty());
    for (size_t i : {second, third})
        for (auto& [what, value] : party.seen(i)) CHECK_MESSAGE(value == known.get(what), i, what);
    CHECK(party.placeOf(third, "player3").distanceTo(places["player3"]) < 10);

    for (auto run : OWN_RUNS) CHECK(own.readText(run) == "mine");
    // The guest's progress must be as it was before the party: world3 open, and no run counted.
    Start again(own);
    CHECK(GameWorld->isUnlocked("world3"));
    CHECK(GameWorld->runCount == 0);
}

TEST_CASE("a guest gets the mine of a continued run, however fast its line is") {
    for (int frames = 0; frames < 4; ++frames) {
        CAPTURE(frames);
        // Delays of 0, 1, 2 and 3 steps let the mine arrive at different moments of the guest's
        // change of stage.
        Trip party(1, {.delay = frames * STEP});
        REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
        party[0];
        auto run = runInSmallMine(1, 2);
        // Marks a fresh mine as a continued run, so that no file is needed.
        run->savegame = true;
        for (auto& client : Network->clients) client->startStage("stages/client/loading");
        StageManager->startStage("stages/landing/landing", run);
        party.seconds(10);
        party[1];
        CHECK(Network->localConnectionState == LEVEL_STAGE_SYNC);
        CHECK(Tarrows->local.getCount() == 1);
    }
}

TEST_CASE("players who shared the host's screen go on together, also on another machine") {
    constexpr const char* RUN = "multiplayer/savegame_0.json";
    TemporaryFolder home;
    Folder own(home.path);
    {
        Night night;
        night.startForTwo();
        SaveGame->saveRollingSavegame(true);
        // Copied inside the block, while the Night whose folder is read still exists.
        std::filesystem::copy(night.settings.files.player.fullPath("multiplayer"),
                              own.fullPath("multiplayer"), std::filesystem::copy_options::recursive);
    }
    Dict run = savedRun(own, RUN);
    // The run was played offline; this turns it into one of an online host with a second player on
    // the same screen.
    run.set("MultiplayerMode", ONLINE_ENET);
    writeSealed(own, RUN, toJson(run), "");

    Player player(home);
    player.toTitle();
    input().connectPad(0, "pad");
    auto road = std::make_shared<Road>(Weather()); // no port, which another test may use
    Network->host(road->host(), ONLINE_ENET);
    SaveGame->loadRollingSavegame("multiplayer");
    player.seconds(3);
    REQUIRE(StageManager->isInDeviceSelection());
    // One press on each device must bring in its player, two Tarrows in all.
    for (int device : {0, 1}) player.tapAll({"ui_accept"}, device), player.seconds(0.5);
    CHECK(Tarrows->getAll().size() == 2);
}
