// Runs that end in each possible way, while all gadgets and monsters are busy. Behind the panel nothing may
// fight or work, a fallen Kolv must be still and silent, and the next run must begin as clean as the first.
#include "content/kolv/station/KolvStation.h"
#include "content/monster/MonsterProjectile.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Layer.h"
#include "tests/Left.h"
#include "tests/modes/Arena.h"
#include "tests/run/Bustle.h"

namespace {
// One machine plays all ends in a row, each from a new level back to the title, so whatever one
// run leaves behind can show up after the next.
struct Evening : Night {
    void start(const std::string& mode, const Dict& config, int turn) {
        // A player may still be in the lobby from the run before, and a second one would be too
        // many.
        if (Lobby->members.empty()) Lobby->simpleAdd(ANY_DEVICE);
        int teams = mode == "versus" ? 2 : 1;
        auto data = runInSmallMine(teams, teams, [&](Loadout& loadout) {
            loadout.modeId = mode;
            loadout.modeConfig = config;
        });
        // prepare changes the start data and so must come before the stage starts, while begin
        // comes when the level is running.
        bustle::prepare(*data, turn);
        StageManager->startStage("stages/level/level", data);
        seconds(4);
        // Up to three pages may pause the game at the start. The loop stops as soon as the game
        // isn't paused, so no needless tap reaches the running level.
        for (int page = 0; page < 3 && GameWorld->paused; ++page) tap("ui_accept"), seconds(0.3);
        bustle::begin(turn);
        seconds(8);
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
        seconds(0.5);
        tap("kolv_battle"), seconds(0.5);
        // The names of these actions count from one, so turn 0 presses kolv1_fire.
        press("kolv" + std::to_string(turn + 1) + "_fire");
        seconds(6);
        // If no weapon were at work here, silence behind the panel would prove nothing.
        REQUIRE(Kolv::weaponsStarted("team1", 1));
    }
    void set(const std::string& key, const Value& value, double thenWait = 0) {
        Data->apply(key, value), seconds(thenWait);
    }
    void toTitle() {
        StageManager->startStage("stages/title/title");
        seconds(4);
        REQUIRE(StageManager->isInTitle());
    }
};

struct End {
    const char *mode, *way;
    Dict config;
    std::function<void(Evening&)> cause;
};
const Dict DEATHMATCH{{"versus-wincondition", "deathmatch"}}, COUNTDOWN{{"variant", "prestige-countdown"}},
    SHOWDOWN{{"assignment", "showdown"}};
const End ENDS[] = {
    {"relichunt", "the Kolv falls", {}, [](Evening& run) { run.set("team1.kolv.health", 0); }},
    {"relichunt",
     "the last wave is beaten",
     {},
     [](Evening& run) {
         // The relic gets 8 seconds to take effect before the wave is reported as over. In the
         // next entry the Kolv falls at that point instead.
         run.set("team1.inventory.relic", 1, 8), run.set("team1.monsters.wavepresent", false);
     }},
    {"relichunt",
     "the Kolv takes all monsters along",
     {},
     [](Evening& run) { run.set("team1.inventory.relic", 1, 8), run.set("team1.kolv.health", 0); }},
    {"assignments", "fulfilled", SHOWDOWN, [](Evening& run) { run.set("game.ending", "fulfilled"); }},
    {"assignments", "time is up", SHOWDOWN, [](Evening& run) { run.set("game.ending", "failed"); }},
    {"prestige", "the Kolv falls", COUNTDOWN, [](Evening& run) { run.set("team1.kolv.health", 0); }},
    {"prestige", "the last wave is over", COUNTDOWN,
     [](Evening& run) { run.set("team1.monsters.cycle", 20); }},
    {"prestige", "the Kolv takes off", COUNTDOWN,
     [](Evening& run) { run.set("team1.upgrade.gameover", true); }},
    {"versus", "one Kolv falls", DEATHMATCH, [](Evening& run) { run.set("team1.kolv.health", 0); }},
};

// A null pointer counts as not standing, so isLeftOut can pass the result of a failed cast.
bool stands(const Kolv* kolv) { return kolv && !kolv->child<Node2D>("CollapseSprite")->isVisible(); }
bool isAtKolvThatStands(const Node2D& effect) {
    return std::ranges::any_of(Level->kolvsByTeamId, [&](auto& entry) {
        return stands(entry.second) &&
               effect.globalPosition().distanceTo(entry.second->globalPosition()) < 200;
    });
}
// Things that may go on: interfaces, cameras, weather, plants and animals, and a Kolv that still stands.
// Monsters have a check of their own.
bool isLeftOut(const Node& node) {
    // Each node given to this function must have a parent, and each child of this anchor must be a
    // Node2D, since the cast below is dereferenced. Testing isEffect first keeps other nodes away
    // from that cast.
    bool isEffect = node.parent()->name() == "ViewportTopEffectsAnchor";
    return stands(as<const Kolv>(&node)) || (isEffect && isAtKolvThatStands(*as<const Node2D>(&node))) ||
           as<const Layer>(&node) || as<const Camera>(&node) || as<const Worldd>(&node) ||
           as<const ParallaxBG>(&node) || node.name() == "Monsters" || node.name() == "Tiles";
}
} // namespace

TEST_CASE("nothing works, fights or sounds behind the panel of any end, and the next run starts clean") {
    Evening run;
    // Empty in the first turn. Later each state is compared with the one before it, so all of them
    // must equal the first.
    std::optional<Held> before;
    for (int turn = 0; auto& end : ENDS) {
        CAPTURE(std::string(end.mode));
        CAPTURE(std::string(end.way));
        run.start(end.mode, end.config, turn++ % bustle::TURNS);
        end.cause(run);
        // At most 60 waits of 0.5 seconds, so an end has 30 seconds to bring its panel.
        for (int patience = 60; patience > 0 && endPanels() == 0; --patience) run.seconds(0.5);
        REQUIRE(endPanels() == 1);
        run.seconds(10);

        bustle::Picture picture = bustle::lookAtWorld(isLeftOut);
        double time = GameWorld->runTime;
        // A monster that arrives during the next second isn't in this map and gets a distance of 0
        // on lookup, so for it only `leaving` decides.
        std::map<Monster*, double> away;
        auto distance = [](Monster& monster) {
            return std::abs(monster.globalPosition().x - Utils::getKolvPosition(monster.teamId).x);
        };
        tree().each<Monster>("monster", [&](Monster& monster) { away[&monster] = distance(monster); });
        run.seconds(1);
        std::string changed = bustle::changes(picture, bustle::lookAtWorld(isLeftOut));
        CHECK_MESSAGE(changed.empty(), changed);
        tree().each<Monster>("monster", [&](Monster& monster) {
            CHECK_MESSAGE((monster.leaving && distance(monster) >= away[&monster]), monster.techId);
        });
        for (auto& team : Level->teams) {
            CHECK(tree().group(team + "-projectile").empty());
            CHECK_FALSE(Kolv::weaponsStarted(team, 1));
        }
        CHECK(GameWorld->runTime == time);
        run.toTitle();
        if (before) CHECK(held() == *before);
        before = held();
    }
}

TEST_CASE("nothing works or fights behind the panel of an end on a guest's machine") {
    // As a constexpr it can be used in the lambda below without being captured.
    constexpr int TURN = 3;
    Arena arena({.mode = "versus",
                 .config = DEATHMATCH,
                 .teams = 2,
                 .spoil = [](LevelStartData& start) { bustle::prepare(start, TURN); }},
                {.delay = 0.1});
    size_t guest = arena.come();
    arena[0], bustle::begin(TURN);
    arena.seconds(15);
    arena.apply("team1.kolv.health", 0);
    arena.seconds(25);
    for (size_t machine : {size_t(0), guest}) {
        CAPTURE(machine);
        arena[machine];
        REQUIRE(endPanels() == 1);
        bustle::Picture picture = bustle::lookAtWorld(isLeftOut);
        arena.seconds(1);
        // Running the arena may leave another machine selected, so this one has to be chosen again
        // before its world is compared with the first picture.
        arena[machine];
        std::string changed = bustle::changes(picture, bustle::lookAtWorld(isLeftOut));
        CHECK_MESSAGE(changed.empty(), changed);
        tree().each<Monster>("monster",
                             [](Monster& monster) { CHECK_MESSAGE(monster.leaving, monster.techId); });
    }
}
