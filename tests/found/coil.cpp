// The coil in the cellar is for those who wear a probe.
#include "content/gadgets/probe/Probe.h"
#include "content/gadgets/probe/ProbeStation.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"

TEST_CASE("who wears no probe isn't held by the coil, which shows that nobody waits for it") {
    Hunt hunt;
    hunt[0];
    // The id names player1, so that Tarrow alone is expected to wear a Probe, and player2 stands
    // for those without one.
    GameWorld->serverAddUpgrade("player1.probe", "team1");
    hunt.seconds(2);
    for (size_t machine : {0, 1}) {
        // The index makes one machine the current one, and Level and Tarrows then mean its copies.
        // So the coil is looked up anew for each machine.
        hunt[machine];
        auto coil = Level->getKolv("team1")->descendant<ProbeStation>("ProbeStation*");
        REQUIRE(coil);
        CHECK(Tarrows->getTarrow("player1")->child<Probe>());
        Tarrow* mate = Tarrows->getTarrow("player2");
        REQUIRE(mate);
        CHECK_FALSE(mate->child<Probe>());
        CHECK_FALSE(coil->canUse(mate, 0));
        CHECK(coil->child<AnimatedSprite>("Sprite")->animation() == "off");
    }
}
