// Holes for goblins: they close on all machines, shake when a player knocks, and send their squad to the
// player who dug them.
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "engine/render/AnimatedSprite.h"
#include "tests/goblins/Colony.h"

namespace {
// Unlike dugHole, this returns right after the sixth punch, while the digging still goes on, and
// the hole belongs to the digger's machine. The owner is moved on all machines first, so that each
// sees the digger at the hole.
GoblinBurrow* punched(Colony& colony, size_t digger = 0) {
    const std::string owner = "player" + std::to_string(digger + 1);
    for (size_t machine = 0; machine < colony.size(); ++machine) {
        colony.on(machine);
        Tarrows->getTarrow(owner)->setPosition(Level->map->getTilePos({2, 4}));
    }
    colony.on(digger).spawnHole(owner, Level->map->getTilePos({2, 4}));
    colony.seconds(0.5);
    colony.on(digger);
    auto hole = tree().first<GoblinBurrow>("goblin_holes");
    REQUIRE(hole);
    for (int i = 0; i < 6; ++i) hole->receivePunch();
    return hole;
}
} // namespace

TEST_CASE("a goblin hole also closes if the host has finished it while a goblin was still digging") {
    Colony colony;
    auto hole = punched(colony);
    // on a client the goblin may still be digging when the host says that the hole is finished
    colony.seconds(2.5);
    colony.on(0);
    // If the digging were already over, the test would no longer cover the case it is meant for.
    REQUIRE(hole->digAnimationPending);
    // The stages are set from outside, ahead of the animation, with CLOSING a second after DUG.
    // The hole must still vanish from its group.
    hole->reach(GoblinBurrow::DUG);
    colony.seconds(1);
    colony.on(0);
    hole->reach(GoblinBurrow::CLOSING);
    colony.seconds(10);
    colony.on(0);
    CHECK(tree().group("goblin_holes").empty());
}

TEST_CASE("a goblin hole shakes when a player knocks on it") {
    Colony colony;
    auto sprite = colony.dugHole({2, 4})->child<AnimatedSprite>("Sprite");
    as<GoblinBurrow>(sprite->parent())->pulse();
    // The sprite swings to both sides, so a single look could catch it near the middle. The
    // largest distance in 20 steps counts, and after them it must be back at exactly 0.
    double farthest = 0;
    for (int i = 0; i < 20; ++i) {
        colony.steps(1);
        colony.on(0);
        farthest = std::max(farthest, std::abs(double(sprite->position().x)));
    }
    CHECK(farthest > 0.5); // the hole shakes by 1 pixel to each side
    CHECK(sprite->position().x == 0);
}

TEST_CASE("a squad that comes without a knock belongs to the player who has dug the hole") {
    // Digger 0 is the host's player and digger 1 the client's, so an owner that is always taken
    // from the host would fail the second pass.
    for (size_t digger : {0, 1}) {
        Colony colony(TUNNEL, 1);
        colony.on(0);
        // Both players get the same squad settings. Either could own a squad, and only the digger
        // decides.
        for (auto player : {"player1", "player2"}) {
            for (auto [name, value] :
                 {std::pair{".holesquad", 2}, {".holesquadduration", 20}, {".squadcount", 1}})
                Data->apply(player + std::string(".tarrow4"), name, value);
            Data->apply(player, ".tarrow4.autospawnminers", true);
        }
        colony.steps(10);
        punched(colony, digger);
        std::string squad;
        // Polls for up to 100 × 0.1 = 10 seconds. If no squad comes, the name stays empty and the
        // check fails.
        for (int i = 0; i < 100 && squad.empty(); ++i) {
            colony.seconds(0.1);
            for (auto goblin : colony.on(0).all())
                if (goblin->isSquadGoblin) squad = goblin->playerId;
        }
        CHECK(squad == "player" + std::to_string(digger + 1));
    }
}

TEST_CASE("a client hears the horn only for squads that the host accepts") {
    Colony colony(TUNNEL, 1);
    colony.on(0);
    for (auto [name, value] : {std::pair{".holesquad", 6}, {".holesquadduration", 30}, {".squadcount", 2}})
        Data->apply("player2.tarrow4", name, value);
    Vec2 beside = colony.dugHole({2, 4})->globalPosition() + Vec2(6, 0);
    // Player 2 is put beside the hole on host and client alike, so that both agree that the knock
    // is within reach.
    for (size_t machine : {0, 1}) colony.on(machine), Tarrows->getTarrow("player2")->setPosition(beside);
    colony.seconds(1);
    // Selects the client on every call, as letting time pass may leave another machine selected.
    auto foreman = [&] { return colony.on(1), as<Tarrow4>(Tarrows->getTarrow("player2")); };
    int horns = 0;
    foreman()->squadTriggered.connect(foreman(), [&] { ++horns; });
    // Three knocks are made with a squad count of 2, so there are more requests than squads.
    // Sounding the horn for each knock would give 3.
    for (int i = 0; i < 3; ++i) {
        foreman()->networkStartHolePunch();
        colony.seconds(1);
        foreman()->networkStopHolePunch();
        colony.seconds(0.2);
    }
    // The host's list of squads is the measure: one horn on the client for each entry there.
    CHECK(horns == int(colony.on(0).getSquadData("player2").size()));
}
