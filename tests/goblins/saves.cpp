// A run is saved with goblins at work, and continued.
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/level/LevelStage.h"
#include "systems/data/Data.h"
#include "tests/map/Open.h"
#include "tests/title/Player.h"

namespace {
// Plays a run from the title screen, saves it while a squad is half out, and continues it with a
// second player object. Both are Foremen on the same temporary folder, and the savegame in it
// links them. The first calls begin() and then punch() for its holes; the second calls goOn()
// instead of begin(). The first has to be gone before the second starts, hence the inner block in
// the test.
struct Foreman : Player {
    explicit Foreman(const TemporaryFolder& folder) : Player(folder) {
        toTitle();
        // the introduction would pause the game
        GameWorld->tutorialStages["tarrow4_intro"] = Const::TUTORIAL_CONFIRMED;
    }
    void begin() {
        tapAll({"ui_accept", "ui_accept"});
        seconds(1);
        setOff();
        for (int i = 0; i < 120; ++i) { // repeated, as each stage on the way resets the Tarrows
            for (auto& tarrow : Level->loadout->tarrows) tarrow->tarrowId = "tarrow4";
            steps(1);
        }
        REQUIRE(reachLevel());
        seconds(4);
        openCells({-2, 0}, {5, 6}, [this] { steps(4); });
        // Removes loose drops, so that the iron counted at the end can only come from the four
        // lumps of the test.
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
        // Squads don't dig ore. So what lies on this floor stays in reach of the hole.
        for (int x = -2; x <= 2; ++x) {
            makeRock({x, 6});
            Level->map->tilesNode->networkChangeTileType({x, 6}, TILE_IRON);
        }
    }
    // Moves the Tarrow to the cell, spawns a hole and finds it by its cell, since the group may
    // hold other holes too. Returns null if no hole has come up there.
    GoblinBurrow* punch(Vec2i cell, int punches) {
        Vec2 place = Level->map->getTilePos(cell);
        Tarrows->first()->setPosition(place);
        Goblins::of("team1")->spawnHole("player1", place);
        for (Node* node : tree().group("goblin_holes"))
            if (auto hole = as<GoblinBurrow>(node); hole->cell() == cell) {
                while (punches-- > 0) hole->receivePunch();
                return hole;
            }
        return nullptr;
    }
    // Accepts the offer to continue, then waits up to 1200 steps. The run counts as loaded once
    // the level takes input and no savegame is being read any more.
    bool goOn() {
        tap("ui_accept");
        for (int left = 60 * 20; left > 0; --left) {
            steps(1);
            auto stage = as<LevelStage>(Level->stage);
            if (stage && stage->tarrowInputStarted && !SaveGame->currentLoadingSavegame) return true;
        }
        return false;
    }
};
} // namespace

TEST_CASE("a loaded run has its goblins, squads and holes as they were, and they go on") {
    TemporaryFolder folder;
    {
        Foreman player(folder);
        player.begin();
        for (auto [name, value] :
             {std::pair{".holesquad", 3}, {".holesquadduration", 40}, {".squadcount", 1}})
            Data->apply("player1.tarrow4", name, value);
        auto hole = player.punch({1, 4}, 6);
        REQUIRE(hole);
        player.seconds(6);
        REQUIRE(hole->isDugOut());
        // Four of the six punches that a hole needs, so this one must still be unfinished after
        // loading.
        REQUIRE(player.punch({-1, 1}, 4));
        // The second hole has drawn the Tarrow away, so it returns to the finished one before it
        // calls the squad.
        Tarrows->first()->setPosition(hole->globalPosition());
        for (int i = 0; i < 4; ++i)
            Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos({i - 2, 5})});
        player.seconds(4);
        Goblins::of("team1")->networkTriggerSquad(Tarrows->first(), hole);
        player.seconds(1.5);
        auto goblins = Goblins::of("team1")->all();
        // One or two of the three squad goblins are out at the time of the save. The rest have to
        // follow after loading.
        CHECK(std::ranges::count_if(goblins, &Goblin::isSquadGoblin) > 0);
        CHECK(std::ranges::count_if(goblins, &Goblin::isSquadGoblin) < 3);
        SaveGame->saveRollingSavegame(true);
        player.steps(3);
    }
    Foreman player(folder);
    REQUIRE(player.goOn());
    auto goblins = Goblins::of("team1");
    REQUIRE(goblins);
    CHECK(tree().group("team1-goblin_holes").size() == 2);
    int unfinished = 0;
    for (Node* node : tree().group("team1-goblin_holes"))
        unfinished += as<GoblinBurrow>(node)->punchCount == 4;
    CHECK(unfinished == 1);
    player.seconds(12);
    CHECK(std::ranges::count_if(goblins->all(), &Goblin::isSquadGoblin) == 3);
    // Two goblins of the player and three of the squad.
    CHECK(goblins->all().size() == 5);
    player.seconds(90);
    // Exactly four: no lump was lost by the save, and none was brought home twice.
    CHECK(Data->ofOr("team1.inventory.iron", 0).real() == 4);
    CHECK(goblins->all().size() == 2);
}
