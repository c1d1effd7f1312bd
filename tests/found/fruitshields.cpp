// In a duel the Kolv that falls takes its fruit shields along.
#include "content/gadgets/orchard/Orchard.h"
#include "content/kolv/Kolv.h"
#include "tests/modes/Arena.h"

TEST_CASE("no fruit shield hangs in the air where the loser's Kolv stood") {
    Arena arena(
        {"versus", {{"versus-wincondition", "deathmatch"}}, 2, 2, "", "tarrow1", [](LevelStartData& data) {
             // Index 1 is the Kolv of team2: the lookup of its orchard below relies on that.
             data.loadout->kolvs[1]->primaryGadgetId = "orchard";
         }});
    // One shield, one use and one remaining use are given by hand before the ability is called.
    Data->apply("team2.orchard.battleshields", 1), Data->apply("team2.orchard.battleabilityuses", 1);
    Data->apply("team2.orchard.remainingbattleuses", 1);
    auto orchard = Level->getKolv("team2")->descendant<Orchard>("Orchard*");
    REQUIRE(orchard);
    CHECK(orchard->executeBattle1());
    arena.seconds(2);
    arena[0];
    // Without a shield before the fall, the empty group at the end would prove nothing.
    REQUIRE(!tree().group("team2-orchard-shield").empty());
    Data->apply("team2.kolv.health", 0);
    arena.seconds(9);
    arena[0];
    CHECK(Level->getKolv("team2")->collapsed);
    CHECK(tree().group("team2-orchard-shield").empty());
}
