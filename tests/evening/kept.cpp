// A gadget that was found in a lost run is available in the next one.
#include "content/gamemode/relichunt/GadgetOption.h"
#include "engine/math/Random.h"
#include "engine/ui/Surface.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/stage/StageManager.h"
#include "tests/play/Run.h"

TEST_CASE("a gadget that was kept from a lost run is there in the next one") {
    Run run(2);
    Robot digger;
    run.until(60, {&digger});
    Level->stage->queueChoice("gadget", "team1", "player1"); // as if a player had brought a find home
    auto chosen = [] { return GameWorld->runStats["team1.gadgets_chosen"].whole(); };
    for (int patience = 10; patience > 0 && chosen() == 0; --patience) run.until(30, {&digger});
    REQUIRE(chosen() > 0);
    Robot idler(Robot::Plan::Hide);
    run.until(30 * 60, {&idler});
    REQUIRE(GameWorld->lost);
    run.seconds(10);

    Random dice(1);
    auto press = [&](auto isIt) { // presses random arrows until the focus is right, then confirms
        for (int patience = 300; patience > 0; --patience) {
            auto focused = Surface::of(StageManager->currentStage).focused();
            if (focused && isIt(focused)) return run.tap("ui_accept"), run.seconds(1), true;
            run.tap(dice.pick({"ui_up", "ui_down", "ui_left", "ui_right"}));
            run.steps(10);
        }
        return false;
    };
    REQUIRE(press([](Control* it) { return bool(as<GadgetOption>(it)); }));
    std::string kept = GameWorld->gadgetToKeep;
    REQUIRE_FALSE(kept.empty());
    REQUIRE(press([](Control* it) { return it->name() == "AnotherRunButton"; }));
    run.seconds(3);
    REQUIRE(StageManager->isInLoadout());
    Robot next;
    run.until(5, {&next});
    REQUIRE(StageManager->isInLevel());
    CHECK(std::ranges::any_of(GameWorld->boughtUpgrades, [&](auto& id) { return plainOf(id) == kept; }));
}
