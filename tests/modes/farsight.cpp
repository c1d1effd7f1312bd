// A guest sees the ore at the place at which the guest looks, also if the own Tarrow is far away.
#include "content/kolv/Kolv.h"
#include "content/kolv/spycam/SpyCam.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "game/CameraBase.h"
#include "tests/modes/Arena.h"

namespace {
// Without gravity the ore stays where it is laid. The UID is returned instead of the drop, because
// a guest's machine has to look up its own object by that number.
int layIron(Arena& arena, Vec2 place) { // hovers
    arena[0];
    return Level->drops->networkSpawn({.type = "iron", .position = place, .gravityScale = 0, .linearDamp = 5})
        ->UID;
}
} // namespace

TEST_CASE("a guest at the periscope sees the ore at the other Kolv") {
    Arena arena({.mode = "versus",
                 .config = {{Const::MODE_CONFIG_VERSUS_WINCONDITION, Value(std::string("deathmatch"))}},
                 .teams = 2});
    size_t guest = arena.come();
    arena.apply("team2.versus.spycam", true);
    // The ore lies at the other team's Kolv, while the guest's Tarrow is put at the seat in
    // team2's Kolv. Only the view through the periscope can bring the two together.
    int ore = layIron(arena, Level->getKolv("team1")->globalPosition() + Vec2(0, 40));
    arena.seconds(1);
    arena[guest];
    Tarrow* spy = Tarrows->local.first();
    auto seat = Level->getKolv("team2")->child<SpyCam>("SpyCam");
    spy->teleport(seat->globalPosition());
    arena.seconds(1);
    arena[guest];
    REQUIRE(seat->useHit(spy));
    arena.seconds(3);
    arena[guest];
    // Two separate questions: whether the guest's machine knows the drop at all, and whether it
    // shows it.
    REQUIRE(Level->drops->hasDrop(ore));
    CHECK(Level->drops->getDrop(ore)->isVisible());
}

TEST_CASE("a guest who looks at the mine after a run sees the ore that lies there") {
    Arena arena({.mode = "relichunt"});
    size_t guest = arena.come();
    int ore = layIron(arena, {0, 600});
    arena.seconds(2);
    arena.apply("team1.kolv.health", 0);
    arena.seconds(9);
    arena[guest];
    Level->stage->startMineView();
    // Only the camera is moved to the ore; the Tarrow is left where it was.
    Level->viewports->getPlayerCam(Tarrows->local.first()->playerId)->setPosition({0, 600});
    arena.seconds(3);
    arena[guest];
    REQUIRE(Level->drops->hasDrop(ore));
    CHECK(Level->drops->getDrop(ore)->isVisible());
}
