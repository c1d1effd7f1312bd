// The cobalt bomb: which monsters it stuns and kills, and when.
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "content/view/Viewports.h"
#include "engine/render/Line.h"
#include "engine/scene/Scene.h"
#include "tests/level/Night.h"

// Puts the bomb among two walkers, adds a flyer a second later, and follows all three until
// monsters, bomb and sound are gone. Times add up from the moment the bomb enters the viewports:
// targets are checked after 2 seconds, deaths after 4, and the bomb's own end after 5.5.
TEST_CASE("the cobalt bomb stuns every monster of its team, and kills them all within four seconds") {
    Night night;
    night.start();
    night.seconds(3);
    auto waves = Monsters::of("team1");
    for (auto side : {"left", "right"}) waves->networkSpawnMonster("walker", side);
    night.steps(5);
    // Ordinary damage must not be what kills the walkers. The flyer comes later and doesn't get
    // this mark.
    tree().each<Monster>("team1-monster", [](Monster& monster) { monster.invulnerable = true; });
    auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
    bomb->teamId = "team1";
    Level->viewports->addElement(bomb);
    night.seconds(1);
    waves->networkSpawnMonster("flyer", "left"); // a monster that comes later
    night.seconds(1);
    REQUIRE(bomb->monsters.size() == 3);
    for (auto& target : bomb->monsters) {
        CHECK(target.line->points[1].distanceTo(target.monster->globalPosition()) < 5);
        if (target.monster->canBeHit()) CHECK(target.monster->goalStunIntensity >= 9);
    }
    night.seconds(2);
    // A target whose monster no longer exists counts as dead.
    CHECK(std::ranges::none_of(bomb->monsters,
                               [](auto& target) { return target.monster && target.monster->alive(); }));
    // A weak reference, so that the test itself doesn't keep the bomb alive.
    Weak<CobaltBomb> rest = bomb;
    night.seconds(1.5);
    CHECK_FALSE(rest);
    CHECK(tree().group("team1-monster").empty());
    night.seconds(2);
    CHECK_FALSE(Level->viewports->descendant("BombSound")); // the sound ends with the bomb
}
