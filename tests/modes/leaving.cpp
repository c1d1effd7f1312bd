// Players who leave a versus or prestige run, and saved runs that continue.
#include "content/hud/Hud.h"
#include "content/hud/HudElement.h"
#include "content/pause/PauseMenu.h"
#include "engine/core/TextForm.h"
#include "game/SaveGame.h"
#include "stages/level/OfferQueue.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Lobby.h"
#include "tests/modes/Arena.h"
#include "tests/title/Player.h"
#include <set>

namespace {
bool isOver(Arena& arena) {
    arena[0];
    return !StageManager->isInLevel();
}
// Three seconds give the title time to become the current stage. An empty text means that the
// title isn't there or has nothing to tell.
std::string message(Arena& arena) {
    arena.seconds(3);
    arena[0];
    auto title = as<TitleStage>(StageManager->currentStage);
    return title ? title->messageToShow : "";
}
// The session is closed on the guest's machine, and the two seconds let the others notice it and
// react.
void leave(Arena& arena, size_t guest) {
    arena[guest];
    Network->closeSession();
    arena.seconds(2);
}

// Starts a run as the hall does, for one player of each team.
void begin(Player& player, const std::string& mode, const Dict& config, int teams = 1) {
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    auto& loadout = *start->loadout;
    loadout.modeId = mode;
    loadout.modeConfig = config;
    if (teams > 1) Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
    for (int team = 1; team <= teams; ++team) {
        // With several teams each player gets a device of their own: team 1 has device 0, team 2
        // has device 1. A single player may use any device.
        Lobby->simpleAdd(teams > 1 ? team - 1 : ANY_DEVICE);
        Lobby->members.back()->teamId = team;
        loadout.tarrows.push_back(Loadout::createDefaultTarrow());
        loadout.tarrows.back()->playerId = "player" + std::to_string(team);
        // The default loadout already holds one Kolv, so the first team adds none. In each pass
        // kolvs.back() is then the Kolv of this team, just as tarrows.back() is the Tarrow added
        // above.
        if (team > 1) loadout.kolvs.push_back(Loadout::createDefaultKolv());
        loadout.tarrows.back()->teamId = loadout.kolvs.back()->teamId = "team" + std::to_string(team);
    }
    loadout.saveTarrowsToTemplates();
    StageManager->startStage("stages/landing/landing", start);
    player.seconds(3);
    REQUIRE(player.reachLevel());
    player.seconds(4);
}
void leaveRun(Player& player) {
    // The run has to be saved while its level is still there, so this comes before the change to
    // the title.
    SaveGame->saveRollingSavegame(true);
    StageManager->startStage("stages/title/title");
    player.seconds(4);
}
void goOn(Player& player, const std::string& folder = "singleplayer") {
    player.toTitle();
    // all players use the same devices as before, so they needn't choose
    SaveGame->tarrowDataLoaded.disconnect(StageManager->currentStage);
    // The title stage must be disconnected before this call, or it would still react to the loaded
    // Tarrows.
    SaveGame->loadRollingSavegame(folder);
    player.seconds(2);
    REQUIRE(player.reachLevel());
    player.seconds(4);
}
// In a split-screen run there can be Huds of several players, so the meters are filtered by
// player.
std::set<std::string> metersOf(std::string_view playerId) {
    std::set<std::string> names;
    tree().each<Hud>("hud", [&](Hud& hud) {
        for (auto element : hud.elements())
            if (hud.playerId == playerId) names.insert(element->name());
    });
    return names;
}
} // namespace

TEST_CASE("a prestige run ends when a guest leaves, but not when one of the host's players does") {
    for (int before : {0, 2}) { // number of players of the host's machine who left earlier
        CAPTURE(before);
        // One team with four seats leaves room for the guest and for another player on the host's
        // machine.
        Arena arena({"prestige", {{"variant", "prestige-countdown"}}, 1, 4});
        size_t guest = arena.come();
        arena[0];
        // For 2, devices 1 and 2 join and leave one after the other, and the run must survive
        // both. For 0 the loop is skipped, and the guest is the first to leave.
        for (int device = 1; device <= before; ++device) {
            Lobby->simpleAdd(device);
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

TEST_CASE("a versus run goes on until one team has no players left") {
    Arena arena({"versus", {{"versus-wincondition", "deathmatch"}}, 2, 4});
    arena[0];
    Lobby->members[0]->teamId = 1;
    size_t first = arena.come(), second = arena.come();
    arena[0];
    REQUIRE(Lobby->members.size() == 3);
    // The host alone forms team 1 and both guests form team 2. When the first guest goes, one
    // player is left there; when the second goes, none.
    for (auto& member : Lobby->members) member->teamId = member->peerId == HOST ? 1 : 2;
    leave(arena, first);
    CHECK_FALSE(isOver(arena));
    leave(arena, second);
    CHECK(isOver(arena));
    CHECK(message(arena) == "multiplayer.error.otherteamquit");
}

TEST_CASE("a guest who leaves after a defeat keeps the run that it has hosted itself") {
    constexpr const char* OWN_RUN = "multiplayer/savegame_0.json";
    TemporaryFolder home;
    Folder own(home.path);
    own.makeFolder("multiplayer");
    own.writeText(OWN_RUN, "mine");
    Arena arena({"relichunt", {}});
    // The folder is put in place before the guest comes. Its file stands for the guest's own run,
    // which the lost run of the host may neither delete nor overwrite.
    arena.files.player = own;
    size_t guest = arena.come();
    arena.apply("team1.kolv.health", 0);
    arena.seconds(3);
    arena[guest];
    CHECK(GameWorld->lost);
    leave(arena, guest);
    CHECK(own.readText(OWN_RUN) == "mine");
}

TEST_CASE("a saved prestige run keeps its score, and loading it often makes monsters stronger") {
    TemporaryFolder folder;
    {
        // The block ends this game before the next one starts, so only the folder carries the run
        // over.
        Player player(folder);
        player.toTitle();
        begin(player, "prestige", {{"variant", "prestige-countdown"}});
        Data->apply("team1.monstermodifiers.damage", 2.0); // as an upgrade might do
        Data->apply("team1.monsters.cycle", 1);
        // The first wave brings 20 points and leaves a multiplier of 19, so the second wave,
        // played after the fifth load, must bring the score to 20 + 19 = 39.
        CHECK(Data->whole("team1.prestige.score") == 20);
        leaveRun(player);
    }
    for (int load = 1; load <= 5; ++load) { // from the fourth time on, loading makes monsters stronger
        CAPTURE(load);
        Player player(folder);
        goOn(player);
        CHECK(Data->whole("team1.prestige.score") == 20);
        CHECK(Data->whole("team1.prestige.multiplier") == 19);
        // Loads 1 to 3 give a factor of 1, the fourth 1.02 and the fifth 1.04, so the damage goes
        // from 2 to 2.04 and 2.08. The tolerance of about 0.03 is smaller than one such step of
        // 0.04.
        double charged = 1 + 0.02 * std::max(0, load - 3);
        CHECK(Data->real("team1.monstermodifiers.damage") == doctest::Approx(2 * charged).epsilon(0.011));
        if (load == 5) {
            Data->apply("team1.monsters.cycle", 2);
            CHECK(Data->whole("team1.prestige.score") == 39);
            Data->apply("team1.kolv.health", 0);
            CHECK(Data->whole("team1.prestige.cheathash") <= 0);
        }
        // Each pass saves the run again, so the next pass loads what has already been loaded
        // before and the number of loads adds up.
        leaveRun(player);
    }
}

TEST_CASE("a saved run of any mode goes on with the same meters, upgrades and rules") {
    struct Kind {
        std::string mode;
        Dict config;
        int teams = 1;
    };
    auto available = [] {
        std::set<std::string> ids;
        for (auto [id, upgrade] : GameWorld->upgrades) ids.insert(std::string(id));
        return ids;
    };
    auto rules = [] {
        std::set<std::string> all;
        // Only keys that contain one of these words count as rules. Kept as a set of "key=value"
        // texts, they can be compared before and after loading, whatever the order of the keys.
        for (auto [key, value] : Data->serialize())
            for (auto about : {"modifier", "autonomy", "world.", "artifacts.", "waveinterval", "harmful"})
                if (key.text().find(about) != std::string::npos &&
                    value != Value(1.0)) // a factor of 1 changes nothing
                    all.insert(key.text() + "=" + toText(value));
        return all;
    };
    // The first entry spells out Kind to give the list its type; the others then need only braces.
    for (auto& [mode, config, teams] :
         {Kind{"relichunt", {{"world-modifiers", List{"worldmodifierautomateddefense"}}}},
          {"relichunt",
           {{"world-modifiers",
             List{"worldmodifiernomonsters", "worldmodifierkolvsupplements", "worldmodifiervovideded"}}}},
          {"relichunt",
           {{"world-modifiers", List{"worldmodifiermaze", "worldmodifierdoubleiron",
                                     "worldmodifierhyperactive", "worldmodifierlongtime"}}}},
          {"prestige", {{"variant", "prestige-miner"}}},
          {"assignments", {{"assignment", "weakmining"}}},
          {"assignments", {{"assignment", "weakcarry"}}},
          {"assignments", {{"assignment", "inversegravity"}}},
          {"assignments", {{"assignment", "acidrain"}}},
          {"assignments", {{"assignment", "harmfuliron"}, {"challenge-mode", true}}},
          {"assignments", {{"assignment", "emergency"}}},
          {"assignments", {{"assignment", "ironcontribution"}}},
          {"versus", {{"versus-wincondition", "irondelivery"}}, 2}}) {
        std::string run = mode + toText(config);
        CAPTURE(run);
        TemporaryFolder folder;
        std::set<std::string> meters, upgrades, rulesBefore;
        {
            // Everything to compare is copied into sets before this game ends, because the loaded
            // run belongs to a new Player with its own state.
            Player player(folder);
            player.toTitle();
            begin(player, mode, config, teams);
            meters = metersOf("player1");
            upgrades = available();
            rulesBefore = rules();
            leaveRun(player);
        }
        Player player(folder);
        // Runs with two teams are loaded from another folder than those of a single player.
        goOn(player, teams > 1 ? "multiplayer" : "singleplayer");
        CHECK(metersOf("player1") == meters);
        CHECK(available() == upgrades);
        CHECK(rules() == rulesBefore);
    }
}

TEST_CASE(
    "who comes into a versus run counts for the team of their Tarrow, so it goes on when a mate leaves") {
    Arena arena({.mode = "versus",
                 .config = {{"versus-wincondition", "deathmatch"}},
                 .teams = 2,
                 .seats = 3,
                 .spoil = [](LevelStartData& data) { // one player against two
                     // Nobody sets the teams of the lobby members here, so they have to follow
                     // from the Tarrows. Both guests play for team2, which keeps one player when
                     // the first leaves.
                     for (auto& tarrow : data.loadout->tarrows)
                         tarrow->teamId = tarrow->playerId == "player1" ? "team1" : "team2";
                 }});
    size_t first = arena.come();
    arena.come();
    leave(arena, first);
    CHECK_FALSE(isOver(arena));
}

TEST_CASE("a team mate chooses what a find becomes once the player who brought it has left for good") {
    for (std::string find : {"relic", "gadget"}) {
        CAPTURE(find);
        Arena arena({"versus", {{"versus-wincondition", "deathmatch"}}, 2, 4});
        size_t bearer = arena.come();
        arena.come();
        // Guests fill the teams in turn: the first and the third come into team2, the second into
        // the host's team. The third is therefore the one who can take over the choice.
        size_t mate = arena.come();
        arena[0];
        Level->stage->queueChoice(find, "team2", "player2");
        arena.seconds(2);
        arena[bearer];
        // The choice has to be open on the bearer's machine first, or there would be nothing to
        // hand over.
        REQUIRE(Level->stage->child<OfferQueue>()->isChoosing());
        leave(arena, bearer);
        arena.seconds(90); // time to come back
        arena[mate];
        REQUIRE(StageManager->isInLevel());
        CHECK(Level->stage->child<OfferQueue>()->isChoosing());
    }
}

TEST_CASE("a guest is told that a versus run ends if nobody else is left in the team") {
    for (int others : {0, 2}) {
        CAPTURE(others);
        Arena arena({"versus", {{"versus-wincondition", "deathmatch"}}, 2, 4});
        size_t guest = arena.come();
        for (int i = 0; i < others; ++i) arena.come(); // the second one comes into the guest's team
        arena[guest];
        Level->stage->openPauseMenu(Tarrows->local.first());
        arena.seconds(0.5), arena[guest];
        auto menu = tree().first<PauseMenu>("pauseMenu");
        menu->descendant<Button>("ButtonBackToTitle")->press();
        auto notice = menu->descendant("ReallyQuitToTitlePopup")->child<Label>("Label");
        // Alone in the team, the guest would end the match by leaving; with a mate there, the run
        // goes on and the milder question is enough.
        CHECK(notice->text() == (others == 0 ? "pause.reallyquit.match" : "pause.reallyleave"));
    }
}
