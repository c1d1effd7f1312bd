// From a loadout to a run: limits, mine, world and start values for each game mode.
#include "engine/core/Text.h"
#include "game/Listeners.h"
#include "tests/run/Run.h"

namespace {
// The records cover each way in which a modifier or reward can change a run: properties that are
// set, added to or multiplied, slots, limits that are given or taken away, gadgets, and further
// upgrades. The text ends with a blank line, since upgrades() appends more records and blank lines
// separate them.
constexpr const char* MODIFIERS = R"(tarrow1:
  type: tarrow
  scenes:
    tarrow: content/tarrow/tarrow1/Tarrow1

kolv1:
  type: kolv
  scenes:
    kolv: content/kolv/kolv1/Kolv1
  propertychanges:
    - kolv.maxhealth=800

hunting1:
  predecessors: [relichunt]

bigrocks:
  type: worldmodifier
  propertychanges:
    - archetype.depth*=1.55
    - resourcemodifiers.iron=2
    - monstermodifiers.health+=1
  addslots: [cellar]
  upgradelimits: [rocks]
  eraseupgradelimits: [wavemeter, carry]
  gadgets: [lamp, nothing]

lamp:
  type: gadget
  propertychanges:
    - lamp.light=3

rewardweaponsupplements:
  type: reward
  propertychanges:
    - kolv.armour=5

rewardpermanentlamp:
  type: reward
  upgrades: [glow, hunting1]

glow:
  predecessors: [lamp]
  limit: [rocks]

)";
// "first" is also what an unknown assignment falls back to, as the case with world2 shows. "crowd"
// has separate changes for the base, for the challenge and for each further player, so that their
// sum tells which were applied.
constexpr const char* ASSIGNMENTS = R"(first:
  goaltype: relic
  worldid: world2

crowd:
  upgradelimits: hostile, crowds
  worldmodifiers: bigrocks
  propertychanges:
    - crowd.size=10
  challengepropertychanges:
    - crowd.size+=1
  multiplayermodifier:
    - crowd.size+=5

)";
// The test's own upgrades, with the game modes of the real file.
std::string upgrades() {
    // Reading the real game modes keeps these tests in step with the data file. Only whole records
    // of the type gamemode are taken, so nothing else from that file can affect the results.
    std::string all = MODIFIERS;
    for (auto& record : split(*Files::besideProgram("kolv-tests").game.readText("upgrades.yaml"), "\n\n"))
        if (record.find("type: gamemode") != record.npos) all += record + "\n\n";
    return all;
}
} // namespace

TEST_CASE("each mode gets its limits, mine and world") {
    struct {
        // The key and the value are one entry of the mode's settings, such as the size of the map
        // or the name of the assignment.
        const char *mode, *key, *value;
        int players, teams;
        Ids limits;
        // The sizes are those after all modifiers. The assignment "crowd" brings bigrocks, which
        // multiplies a depth of 36 by 1.55: 55.8 is cut to 55. It names no goal with a relic, so
        // it has 0 relics, while "first" has 1.
        int width, depth, relics;
        const char* world;
    } cases[] = {
        {"relichunt",
         "mapsize",
         "regular-medium",
         1,
         1,
         {"team1.hostile", "team1.wavemeter"},
         64,
         56,
         1,
         "world1"},
        {"relichunt", "mapsize", "regular-small", 2, 1, {"team1.multipletarrows"}, 52, 42, 1, "world1"},
        {"coop", "mapsize", "regular-medium", 1, 1, {"team1.hostile", "player1.carry"}, 83, 78, 1, "world1"},
        {"versus",
         "mapsize",
         "regular-small",
         2,
         2,
         {"team1.wavemeter", "team2.kolvhealth"},
         64,
         56,
         1,
         "world1"},
        {"assignments", "assignment", "crowd", 1, 1, {"team1.hostile", "team1.crowds"}, 48, 55, 0, "world1"},
        {"assignments", "assignment", "unknown", 1, 1, {"team1.wavemeter"}, 48, 36, 1, "world2"},
        {"prestige",
         "variant",
         "prestige-miner",
         1,
         1,
         {"team1.prestige", "team1.prestige-miner"},
         116,
         98,
         0,
         "world6"},
        {"prestige",
         "variant",
         "prestige-endless",
         1,
         1,
         {"team1.hostile", "team1.kolvhealth"},
         164,
         140,
         0,
         "world6"},
        {"colonization", "", "", 1, 1, {"team1.primaryweapon", "player1.mining"}, 48, 36, 1, ""},
    };
    for (auto& test : cases) {
        CAPTURE(test.mode);
        CAPTURE(test.value);
        Run run({{"upgrades.yaml", upgrades()}, {"assignments.yaml", ASSIGNMENTS}});
        auto loadout = loadoutFor(test.players, test.teams);
        loadout->modeId = test.mode;
        loadout->modeConfig.set(test.key, test.value);
        LevelStartData data{.loadout = loadout};
        // left over from an earlier run
        GameWorld->useCustomSupplementOrder = GameWorld->useCustomCaveOrder = true;
        GameWorld->prepareLevelStart(data);
        CHECK(!GameWorld->useCustomSupplementOrder);
        CHECK(!GameWorld->useCustomCaveOrder);
        // Only some limits are listed for each mode; others may be available too.
        for (auto& limit : test.limits) CHECK_MESSAGE(GameWorld->isUpgradeLimitAvailable(limit), limit);
        // The archetype is made by prepareLevelStart(), and the lines below would read through
        // null without it.
        REQUIRE(data.mapArchetype);
        CHECK(data.mapArchetype->width == test.width);
        CHECK(data.mapArchetype->depth == test.depth);
        CHECK(data.mapArchetype->relics == test.relics);
        CHECK(data.mapArchetype->doubleKolvMap == (test.teams == 2));
        CHECK(loadout->worldId == test.world);
        // A mode without a world, here colonization, gets neither a palette nor a list of
        // monsters.
        CHECK(loadout->palette.starts_with("palette_") == (loadout->worldId != ""));
        CHECK(Data->of("monsters.allowedtypes").isList() == (loadout->worldId != ""));
        // Of all these cases only prestige-miner has no upgrades for the Kolv's health. The
        // conversion to a string matters, as two plain character pointers would be compared by
        // address.
        CHECK(GameWorld->isUpgradeLimitAvailable("team1.kolvhealth") ==
              (test.value != std::string("prestige-miner")));
        CHECK(!GameWorld->runId.empty());
    }
}

TEST_CASE("an ordinary run is prepared from its loadout alone, without an error") {
    Run run;
    auto loadout = loadoutFor(1);
    loadout->difficultyByTeamId["map"] = -2;
    loadout->worldId = "world3"; // as after "restart", which keeps the world
    auto data = run.start(loadout);
    CHECK(data.mapArchetype->width == 64);
    CHECK(data.mapArchetype->cobaltRate == 8 * 1.2);
    // The world that was already in the loadout is kept, so the monsters are those of world3.
    CHECK(Data->of("monsters.allowedtypes") == Data->gameProperties.at("monstersbyworld.world3").value);
    CHECK(loadout->palette == "palette_3_3"); // seed 5 chooses one of three palettes
    CHECK(Data->whole("team1.kolv.health") == 800);
    CHECK(Data->whole("player1.tarrow1.maxspeed") == 120);
    CHECK(Data->whole("team1.shield.stage") == 1);
    CHECK(GameWorld->isUpgradeAddable("player1.drill1"));
    // The second drill has to wait until the first is bought.
    CHECK(!GameWorld->isUpgradeAddable("player1.drill2"));
}

TEST_CASE("start values beat the data file, for each team of the run") {
    // The file says 9 for the distance, but the start values say 1, and they must win.
    Run run({{"properties.yaml", "map:\n  revealdistance: 9\n  hardness: 3, 4\n"}});
    auto loadout = loadoutFor(2, 2);
    LevelStartData data{.loadout = loadout};
    // Leftovers of an earlier run: all of them have to be gone after prepareCleanData().
    GameWorld->runTime = 100;
    GameWorld->paused = GameWorld->clientUpgradePending = true;
    GameWorld->boughtUpgrades = {"team1.laser"};
    GameWorld->prepareCleanData(&data);
    // The teams come from the loadout, and the values for each team depend on this list.
    CHECK(Level->teams == Ids{"team1", "team2"});
    CHECK(Data->whole("map.revealdistance") == 1);
    CHECK(Data->whole("map.hardness") == 3);
    // Asked for the second team, as a value that was set for the first one only would go unnoticed
    // otherwise.
    CHECK(Data->whole("team2.artifacts.gadgetChoicesPerArtifact") == 2);
    CHECK(!Data->has("team2.game.cyclespeed"));
    CHECK(GameWorld->runTime == 0);
    CHECK(!GameWorld->paused);
    CHECK(!GameWorld->clientUpgradePending);
    CHECK(GameWorld->boughtUpgrades.empty());
}

TEST_CASE("assignments, modifiers and rewards change the run's rules") {
    Run run({{"upgrades.yaml", upgrades()}, {"assignments.yaml", ASSIGNMENTS}});
    GameWorld->assignmentRewardStatus = {{"rewardweaponsupplements", 2}, {"rewardpermanentlamp", 1}};
    auto loadout = loadoutFor(3);
    loadout->modeId = "assignments";
    loadout->modeConfig = {{"assignment", "crowd"}, {"challenge-mode", true}};
    LevelStartData data{.loadout = loadout};
    GameWorld->prepareLevelStart(data);
    // 10, 1 more for the challenge, and 5 more for each of two further players
    CHECK(Data->whole("team1.crowd.size") == 21);
    // This one has no team in its key, while the modifier's change to the monsters' health is
    // stored for the team.
    CHECK(Data->whole("resourcemodifiers.iron") == 2);
    // Starts at 1, and bigrocks adds 1.
    CHECK(Data->whole("team1.monstermodifiers.health") == 2);
    CHECK(Data->whole("team1.kolv.armour") == 5);
    CHECK(holds(GameWorld->availableTechSlots, "team1.cellar"));
    CHECK(GameWorld->isUpgradeLimitAvailable("team1.rocks"));
    CHECK(!GameWorld->isUpgradeLimitAvailable("team1.wavemeter"));
    // bigrocks takes away "carry" for every player, even the last. The next line shows that the
    // player's other limits remain.
    CHECK(!GameWorld->isUpgradeLimitAvailable("player3.carry"));
    CHECK(GameWorld->isUpgradeLimitAvailable("player3.mining"));
}

TEST_CASE("a reward brings one more power core, and room for what it becomes") {
    Game game;
    makeServices(game);
    LevelStartData data{.loadout = Loadout::default_()};
    // The default loadout has only templates, and the Tarrows of the run are made from them.
    data.loadout->loadTarrows();
    data.loadout->modeConfig = {{"mapsize", "regular-small"}};
    int bought = 0;
    // The first round sets no reward and gives the values to compare with. The rewards add up, so
    // the three rounds expect 1, 2 and 3 power cores, and 0, 1 and 2 slots.
    for (auto reward : {"", "rewardweaponsupplements", "rewardtarrowsupplements"}) {
        if (*reward) GameWorld->setAssignmentRewardStatus(reward, Unlocks::ENABLED), ++bought;
        // Each round starts without an archetype, so its power cores can't be added to those of
        // the round before.
        data.mapArchetype.reset();
        GameWorld->prepareLevelStart(data);
        CHECK(data.mapArchetype->powercores == 1 + bought);
        CHECK(std::ranges::count(GameWorld->availableTechSlots, "team1.kolvsupplement") == bought);
    }
}

TEST_CASE("a built level has its mode's upgrades, battle levels, modifiers' gadgets and rewards") {
    Run run({{"upgrades.yaml", upgrades()}});
    // This reward brings glow and hunting1. Both depend on other parts of the run: glow needs the
    // lamp and the limit "rocks", which bigrocks provides, and hunting1 needs the mode relichunt.
    GameWorld->assignmentRewardStatus = {{"rewardpermanentlamp", 2}};
    GameWorld->unlockElement("repellent-battle2");
    auto loadout = loadoutFor(2, 2);
    loadout->modeConfig = {{"world-modifiers", List{"bigrocks"}}};
    // The lamp now comes from two sides, as the primary gadget and as a gadget of bigrocks. It
    // must still be there only once.
    for (auto& kolv : loadout->kolvs) kolv->primaryGadgetId = "lamp";
    run.start(loadout);
    for (std::string team : {"team1.", "team2."}) {
        CHECK(GameWorld->isUpgradeLimitAvailable(team + "repellent-battle2"));
        // Counting instead of searching also finds an upgrade that was added twice.
        for (auto id : {"relichunt", "lamp", "glow", "hunting1"})
            CHECK_MESSAGE(std::ranges::count(GameWorld->boughtUpgrades, team + id) == 1, (team + id));
    }
}

TEST_CASE("the land of a random run differs from the last one, if another is unlocked") {
    Run run;
    GameWorld->unlockedElements = {"world1", "world2", "world3"};
    // The two latest worlds are avoided, which leaves only world3 for the first call.
    GameWorld->lastWorldIds = {"world1", "world2"};
    CHECK(GameWorld->getNextRandomWorldId() == "world3");
    CHECK(GameWorld->getNextRandomWorldId() != "world3");
    // The list stays at two entries: the oldest is dropped when a new one is added.
    CHECK(GameWorld->lastWorldIds.size() == 2);
    // The newest world is at the end of the list.
    std::string last = GameWorld->lastWorldIds.back();
    // exchange() stores the new world in last and returns the one before, so each turn compares
    // two neighbours in the sequence.
    for (int i = 0; i < 50; ++i) CHECK(std::exchange(last, GameWorld->getNextRandomWorldId()) != last);
    // With a single world there is nothing to switch to, so a repeat is allowed.
    GameWorld->unlockedElements = {"world1"};
    CHECK(GameWorld->getNextRandomWorldId() == "world1");
}
