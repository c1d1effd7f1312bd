// Assignments: how they are won and lost, and the badges that they give.
#include "content/gamemode/assignments/Assignments.h"
#include "content/monster/Monster.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "engine/physics/Physics.h"
#include "systems/options/Options.h"
#include "tests/modes/Arena.h"

namespace {
Arena::Kind assignment(const std::string& id, bool challenge = false) {
    return {"assignments", {{"assignment", id}, {"challenge-mode", challenge}}};
}
// GameWorld is that of the machine chosen last, so select one with arena[i] before calling this.
int badges(const std::string& id) { return GameWorld->assignmentProgress[id]; }
} // namespace

// Each course has an arena of its own with one guest. The deed happens on the host; the panel, the
// result and the badges must then agree on both machines.
TEST_CASE("each goal and each trigger ends a run once, on all machines alike") {
    struct Course {
        std::string id;
        std::function<void(Arena&)> deed;
        std::string ending;
        bool isWon;
        std::string why{}; // a text that the panel shows as the reason
    };
    // The returned function copies key and value, because it runs long after this call is over.
    auto set = [](const char* key, Value value) { return [=](Arena& arena) { arena.apply(key, value); }; };
    const Course courses[] = {
        {"ironcontribution", set("team1.assignments.ironcontribution", 80), "fulfilled", true},
        {"ironcontribution", set("team1.monsters.cycle", 10), "failed", false},
        {"ironcontribution", set("team1.kolv.health", 0), "fallen", false},
        {"emergency", [](Arena& arena) { arena[0], GameWorld->runTime = 15 * 60; }, "failed", false},
        {"logistics", set("team1.monsters.cycle", 3), "failed", false, "Overdue: First delivery"},
        {"showdown",
         [](Arena& arena) {
             // The four seconds let the game react to the new wave count before the wave is
             // reported as gone.
             arena.apply("team1.monsters.cycle", 8);
             arena.seconds(4);
             arena.apply("team1.monsters.wavepresent", false);
         },
         "won", true},
        {"heavyhitters",
         [](Arena& arena) {
             arena.apply("team1.inventory.relic", 1);
             arena.seconds(4);
             arena.apply("team1.monsters.wavepresent", false);
         },
         "won", true},
        {"cobaltcontribution", // two loads arrive in one step
         [](Arena& arena) {
             // No step runs between these two changes, so the game meets the reached goal and the
             // fallen Kolv together. The run must count as fulfilled, not as fallen.
             arena.apply("team1.assignments.cobaltcontribution", 8);
             arena.apply("team1.kolv.health", 0);
         },
         "fulfilled", true}};
    for (auto& course : courses) {
        CAPTURE(course.id);
        CAPTURE(course.ending);
        Arena arena(assignment(course.id));
        size_t guest = arena.come();
        course.deed(arena);
        // Two steps must be enough to decide the ending, while the panel gets some seconds more to
        // appear.
        arena.steps(2);
        CHECK(arena.of("game.ending") == Value(course.ending));
        arena.seconds(9);
        checkOnePanelEach(arena);
        for (size_t i : {size_t(0), guest}) {
            arena[i];
            CHECK(GameWorld->won == course.isWon);
            CHECK(GameWorld->lost == !course.isWon);
            // The bool counts as 0 or 1: without the challenge a win gives exactly one badge, and
            // a defeat gives none.
            CHECK(badges(course.id) == course.isWon);
            if (!course.why.empty())
                CHECK(Arena::panel()->descendant<Label>("NewBadgesLabel")->text() == course.why);
        }
    }
}

TEST_CASE("a late guest sees how much time is left for an assignment") {
    Arena arena(assignment("emergency"));
    arena[0];
    // The time is set before the guest comes, so the guest has to learn it from the host on
    // arrival.
    GameWorld->runTime = 600;
    size_t guest = arena.come();
    // Read after the guest has come, since the host's clock may run on meanwhile. The comma
    // selects the host first.
    double host = (arena[0], GameWorld->runTime);
    arena[guest];
    // Near 600 this lets the two clocks differ by about 0.6 seconds.
    CHECK(GameWorld->runTime == doctest::Approx(host).epsilon(0.001));
    CHECK(tree().root()->descendant("FixedTimeLimitHud*"));
}

TEST_CASE("an assignment's reversed gravity holds on all machines") {
    Arena arena(assignment("inversegravity"));
    // Both entries of the list are evaluated before the first pass, so the guest is already there
    // when the host is checked.
    for (size_t machine : {size_t(0), arena.come()}) {
        arena[machine];
        CHECK(physics().gravityStrength == -98);
    }
}

TEST_CASE("winning an assignment gives one badge, and winning its challenge gives both") {
    struct Try {
        bool challenge;
        int before, earned, after;
    };
    // Each row gives the badges before, those newly earned and those after. A challenge won with
    // one badge adds the missing one (1 + 1 = 2); with two badges nothing is added.
    for (Try each :
         {Try{false, 0, 1, 1}, {true, 1, 1, 2}, {true, 0, 2, 2}, {false, 2, 0, 2}, {true, 2, 0, 2}}) {
        Arena arena(assignment("ironcontribution", each.challenge));
        arena[0];
        GameWorld->assignmentProgress["ironcontribution"] = each.before;
        arena.apply("team1.assignments.ironcontribution", 80);
        arena.seconds(5);
        arena[0];
        CHECK(badges("ironcontribution") == each.after);
        // For these rows the label must show in the first three tries and be hidden in the last
        // two, where both badges were there before.
        CHECK(Arena::panel()->descendant<Control>("NewBadgesLabel")->isVisible() ==
              (each.earned > 0 || !each.challenge && each.before < 2));
    }
}

TEST_CASE("every property that an assignment changes exists in the game") {
    Game game;
    makeServices(game);
    CHECK(Data->assignments.size() == 25);
    for (auto [id, record] : Data->assignments) {
        CAPTURE(id);
        LevelStartData data{.loadout = Loadout::default_()};
        data.loadout->loadTarrows();
        data.loadout->modeId = "assignments";
        data.loadout->modeConfig = {{"assignment", id}};
        GameWorld->prepareLevelStart(data);
        for (auto& change : record->propertyChanges) {
            // A change may name its key in full or without the team, so the key is tried as it is
            // and then behind "team1.".
            Value now = Data->ofOr(change.key, Data->ofOr("team1.", change.key, Value()));
            CHECK_MESSAGE(!now.isNone(), change.key, " is not there");
            // A factor applied to zero would leave zero, and the change would have no effect.
            if (change.multiplicative) CHECK(now.real() != 0);
        }
        CHECK(data.mapArchetype->relics == (record->goaltype == "relic"));
        for (auto& modifier : record->worldModifiers) CHECK(Data->find(Data->worldModifiers, modifier));
        game.takeErrors();
    }
    CHECK(Data->find(Data->assignments, "logistics")); // the last assignment in the file
}

TEST_CASE("the assignment with low light darkens the mine on all machines, whatever their options say") {
    Arena arena(assignment("minorvision"));
    for (size_t machine : {size_t(0), arena.come()}) {
        arena[machine];
        // The option and the later hide() both ask for the darkness to go; in this assignment
        // neither may succeed.
        Options->disableVignette = true;
        Tarrow* tarrow = Tarrows->first();
        Vignette* dark = Level->viewports->getViewportContainer(tarrow)->getVignette();
        tarrow->setPosition({0, 400});
        // No step runs after the move, so the vignette gets a frame of its own, in which no time
        // passes.
        dark->frame(0);
        CHECK(dark->darkness() > 0.9);
        dark->hide();
        CHECK(dark->isVisible());
    }
}

TEST_CASE("an unknown assignment is replaced by a known one") {
    Arena arena(assignment("nonsense"));
    arena[0];
    CHECK(as<Assignments>(Level->mode.get())->assignment->id == "showdown");
}

TEST_CASE("in the assignment of flying monsters none comes on foot, however long a battle takes") {
    Arena arena(assignment("projectilehell"));
    // So much health lets the Kolv outlast 135 seconds of waves, which the tiny cooldown brings on
    // quickly.
    for (auto key : {"maxhealth", "health"}) arena.apply(std::string("team1.kolv.") + key, 1e6);
    GameWorld->runStarted = true;
    arena.apply("team1.monsters.wavecooldown", 0.01);
    std::set<std::string> kinds;
    for (int second = 0; second < 135; ++second) {
        arena.seconds(1), arena[0];
        tree().each<Monster>("team1-monster", [&](Monster& monster) { kinds.insert(monster.techId); });
    }
    for (auto kind : {"walker", "rockman", "mucker", "worm", "tick"})
        CHECK_MESSAGE(!kinds.contains(kind), kind);
}

TEST_CASE("nobody pays for a wave counter that shows anyway") {
    for (auto id : {"showdown", "ironcontribution", "logistics"}) {
        Arena arena({"assignments", {{"assignment", id}}});
        arena[0];
        // If the counter weren't showing already, the check below would prove nothing.
        REQUIRE(Data->flag("team1.wavemeter.showcounter"));
        CHECK_FALSE(GameWorld->isUpgradeAddable("team1.kolvwavecount"));
    }
}
