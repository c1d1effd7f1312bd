// The wave meter that players buy.
#include "content/hud/wavemeter/WaveMeter.h"
#include "content/tarrow/Tarrow.h"
#include "tests/modes/Arena.h"

TEST_CASE("the wave meter tells players when to head home, in each mode") {
    const Arena::Kind kinds[] = {
        {"relichunt", {}},
        {"assignments", {{"assignment", "maze"}}},
        {"prestige", {{"variant", "prestige-countdown"}}},
        {"versus", {{"versus-wincondition", "deathmatch"}}, 2},
    };
    for (auto& kind : kinds) {
        Arena arena(kind);
        GameWorld->serverAddUpgrade("team1.kolvwavemeter", "team1");
        auto meter = tree().root()->descendant<WaveMeter>("WaveMeter*");
        REQUIRE(meter);
        Tarrow* tarrow = Tarrows->getTarrow("player1");
        tarrow->setPosition({tarrow->globalPosition().x, 1000});
        // No step runs between these values or before the check, so the meter has to notice the
        // falling countdown from the changes themselves. The tarrow is moved down first, as
        // someone at home needs no call to return.
        for (double left : {30, 10, 1}) Data->apply("team1.monsters.wavecooldown", left);
        CHECK_MESSAGE(meter->hasWarned(), kind.mode);
    }
}
