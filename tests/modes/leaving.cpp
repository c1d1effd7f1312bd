// Who leaves a run against or for others, and runs that are left and gone on with.
#include "game/SaveGame.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Lobby.h"
#include "tests/modes/Arena.h"
#include "tests/title/Player.h"

namespace {
bool isOver(Arena& arena) {
    arena[0];
    return !StageManager->isInLevel();
}
std::string message(Arena& arena) {
    arena.seconds(3);
    arena[0];
    auto title = as<TitleStage>(StageManager->currentStage);
    return title ? title->messageToShow : "";
}
void leave(Arena& arena, size_t guest) {
    arena[guest];
    Network->close_session();
    arena.seconds(2);
}
} // namespace

TEST_CASE("a score belongs to all: whoever leaves first or third ends the run, unless it was one of the host's players") {
    for (int before : {0, 2}) { // players of the host's machine who leave before
        CAPTURE(before);
        Arena arena({"prestige", {{"variant", "prestige-countdown"}}, 1, 4});
        size_t guest = arena.come();
        arena[0];
        for (int device = 1; device <= before; ++device) {
            Lobby->simple_add(device);
            arena.seconds(0.5);
            arena[0];
            Lobby->remove(device, int(Tarrows->local.getCount()));
            arena.seconds(0.5);
            CHECK_FALSE(isOver(arena));
        }
        leave(arena, guest);
        CHECK(isOver(arena));
        CHECK(message(arena) == "multiplayer.error.otherprestigeplayerquit");
    }
}

TEST_CASE("teams play on until one of them is empty") {
    Arena arena({"versus", {{"versus-wincondition", "deathmatch"}}, 2, 4});
    arena[0];
    Lobby->members[0]->team_id = 1;
    size_t first = arena.come(), second = arena.come();
    arena[0];
    REQUIRE(Lobby->members.size() == 3);
    for (auto& member : Lobby->members) member->team_id = member->peer_id == HOST ? 1 : 2;
    leave(arena, first);
    CHECK_FALSE(isOver(arena));
    leave(arena, second);
    CHECK(isOver(arena));
    CHECK(message(arena) == "multiplayer.error.otherteamquit");
}

TEST_CASE("a prestige run goes on with its score; who loads too often meets more") {
    TemporaryFolder folder;
    auto leaveRun = [] {
        SaveGame->saveRollingSavegame(true);
        StageManager->startStage("stages/title/title");
    };
    {
        Player player(folder);
        player.toTitle();
        auto start = std::make_shared<LevelStartData>();
        start->loadout = Loadout::default_();
        start->loadout->modeId = "prestige";
        start->loadout->modeConfig.set("variant", "prestige-countdown");
        Lobby->simple_add(ANY_DEVICE);
        start->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
        start->loadout->saveTarrowsToTemplates();
        StageManager->startStage("stages/landing/landing", start);
        player.seconds(3);
        REQUIRE(player.reachLevel());
        player.seconds(4);
        Data->apply("team1.monstermodifiers.damage", 2.0); // by whatever upgrade
        Data->apply("team1.monsters.cycle", 1);
        CHECK(Data->whole("team1.prestige.score") == 20);
        leaveRun();
        player.seconds(4);
    }
    for (int load = 1; load <= 5; ++load) { // three are free
        CAPTURE(load);
        Player player(folder);
        player.toTitle();
        SaveGame->loadRollingSavegame("singleplayer");
        player.seconds(2);
        REQUIRE(player.reachLevel());
        player.seconds(4);
        CHECK(Data->whole("team1.prestige.score") == 20);
        CHECK(Data->whole("team1.prestige.multiplier") == 19);
        double charged = 1 + 0.02 * std::max(0, load - 3);
        CHECK(Data->real("team1.monstermodifiers.damage") == doctest::Approx(2 * charged).epsilon(0.011));
        if (load == 5) {
            Data->apply("team1.monsters.cycle", 2);
            CHECK(Data->whole("team1.prestige.score") == 39);
            Data->apply("team1.kolv.health", 0);
            CHECK(Data->whole("team1.prestige.cheathash") <= 0);
        }
        leaveRun();
        player.seconds(4);
    }
}
