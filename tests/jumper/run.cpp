// A real run of two jumpers (the third Tarrow) on two machines, and a third that joins later.
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "stages/level/GadgetChoicePopup.h"
#include "stages/level/LevelStage.h"
#include "tests/Until.h"
#include "tests/jumper/Descent.h"

// Player 2 is steered on machine 1, so jumper(1, 2) is the player's own copy and jumper(0, 2) the
// host's. The load must be at rest and the jumper on its hook before the third machine joins,
// since the newcomer then has to learn both from the present state and not from the throws.
TEST_CASE("a player who joins late sees a client's thrown load, and its jumper on the hook") {
    Descent run;
    Tarrow3* player = run.jumper(1, 2);
    REQUIRE(player);
    player->setGlobalPosition(Level->map->getTilePos({0, 8}));
    run.seconds(1);
    for (int i = 0; i < 3; ++i) {
        // Reads the host's copy anew for each load, so that the iron appears where the jumper is
        // now; the pause lets it be picked up before the next one comes.
        Vec2 place = run.jumper(0, 2)->globalPosition();
        Level->drops->networkSpawn({.type = "iron", .position = place});
        run.seconds(0.8);
    }
    player = run.jumper(1, 2);
    // Counted before the throw, which takes the loads off the jumper. Later checks compare with
    // this number, so more than three loads would do as well.
    size_t towed = player->carriedCarryables.size();
    REQUIRE(towed >= 3);
    player->aimDirectionInput = Vec2(-1, -0.5).normalized();
    player->deploySingleCarrier();
    run.seconds(2);
    REQUIRE(run.carriers(0).size() == 1);
    CHECK(run.carriers(0)[0]->state == KunaiCarrier::State::OnRock);
    run.jumper(1, 2)->setGlobalPosition(Level->map->getTilePos({2, 8})); // its hook reaches the rock above
    run.seconds(1);
    player = run.jumper(1, 2);
    player->aimDirectionInput = Vec2::UP;
    player->throwHook();
    run.seconds(2);
    REQUIRE(run.jumper(1, 2)->motion.gait == Tarrow3::Gait::Hanging);

    size_t late = run.join();
    REQUIRE(run.reach(LEVEL_STAGE_SYNC));
    run.seconds(3);
    // The load is compared with the host's copy, but the hook further down with the one on the
    // player's own machine.
    for (size_t machine : {size_t(1), late}) {
        INFO(machine);
        REQUIRE(run.carriers(machine).size() == 1);
        KunaiCarrier* shown = run.carriers(machine)[0];
        CHECK(shown->carriedCarryables.size() == towed);
        CHECK(shown->state == KunaiCarrier::State::OnRock);
        Vec2 place = shown->globalPosition();
        CHECK(place.distanceTo(run.carriers(0)[0]->globalPosition()) < 1);
    }
    CHECK(run.jumper(late, 2)->motion.gait == Tarrow3::Gait::Hanging);
    Vec2 hook = run.jumper(late, 2)->motion.hookPlace;
    CHECK(hook.distanceTo(run.jumper(1, 2)->motion.hookPlace) < 0.1);
}

TEST_CASE("all machines see how sharp a guest's blades are, and that its load flies by rocket") {
    Descent run;
    // Makes the host the current machine, as GameWorld in the loop means that of the current one.
    run[0];
    // The name is joined without a dot before the upgrade: "kunaidamage1" becomes
    // "player2.tarrow3kunaidamage1".
    for (auto upgrade : {"kunaidamage1", "kunaidamage2", "carry1", "carry2", "rocket"})
        GameWorld->serverAddUpgrade("player2.tarrow3" + std::string(upgrade), "team1");
    run.jumper(1, 2)->setGlobalPosition(Level->map->getTilePos({0, 8}));
    run.seconds(1);
    Vec2 place = run.jumper(0, 2)->globalPosition();
    Level->drops->networkSpawn({.type = "iron", .position = place});
    run.seconds(1);
    Tarrow3* guest = run.jumper(1, 2);
    guest->aimDirectionInput = {0, -1};
    guest->startAutoShoot();
    guest->deploySingleCarrier();
    // A flag stays set once its machine has shown the thing. Blade and flames may be gone again
    // soon, and the two machines need not show them in the same step.
    bool blades[2] = {}, rockets[2] = {}; // whether each machine has shown them
    CHECK(until(run, [&] {
        for (size_t machine : {0, 1}) {
            for (auto& node : run.jumper(machine, 2)->parent()->children())
                if (auto blade = as<Kunai>(node.get())) blades[machine] |= blade->sharpness == 2;
            for (auto carrier : run.carriers(machine))
                rockets[machine] |= carrier->descendant<Node2D>("Flames")->isVisible();
        }
        return blades[0] && blades[1] && rockets[0] && rockets[1];
    }));
}

TEST_CASE("all machines see where a client rides on a side driller") {
    Descent run;
    for (size_t i : {0, 1}) run[i], GameWorld->addUpgrade("drillingrig", "team1");
    // Machine 0 comes last on purpose: it stays the current one, so the change to Data after the
    // loop is made on the host.
    for (size_t i : {1, 0}) { // puts the driller nine rows down
        run[i];
        TileToucher* head = Level->map->descendant<Drill>("team1-*")->shafts[0]->head;
        auto motion = head->motion();
        // Nine rows of 24 units put the head at y = 216.
        motion.position = {0, 9 * 24.0};
        head->setMotion(motion);
    }
    Data->apply("team1.drill.sides", 1);
    run.seconds(3);
    // Also makes the given machine current, because Level refers to that machine's own map.
    auto driller = [&](size_t machine) {
        run[machine];
        return Level->map->descendant<Drill>("team1-*")->sideDrillers.at(0);
    };
    Vec2 place = driller(1)->globalPosition();
    run.jumper(1, 2)->setGlobalPosition(place);
    run.steps(3);
    // The key stays down during the whole ride; its release further down must free the driller on
    // both machines.
    run[1].press("tarrow3_pickup");
    run.jumper(1, 2)->useHold();
    CHECK(run.jumper(1, 2)->drillClimbActive);
    for (int i = 0; i < 60; ++i) { // steers without keys, as the Tarrow's introduction may take them
        run.jumper(1, 2)->moveDirectionInput = {0, 1};
        run.steps(1);
    }
    CHECK(run.jumper(1, 2)->drillClimbActive);
    for (size_t machine : {0, 1}) {
        INFO(machine);
        // Each machine has objects of its own, so the grabber is compared with that machine's copy
        // of the jumper.
        CHECK(driller(machine)->grabber == run.jumper(machine, 2));
        CHECK(driller(machine)->globalPosition().y > place.y + 10);
    }
    run[1].release("tarrow3_pickup");
    run.seconds(1);
    for (size_t machine : {0, 1}) CHECK(!driller(machine)->grabber);
}

TEST_CASE("a jumper whose player must choose in mid-air hangs on its hook until then") {
    using Gait = Tarrow3::Gait;
    Descent run;
    // Makes the client current and returns null also for a popup that exists but is not in, so one
    // on its way out counts as closed.
    auto popup = [&]() -> GadgetChoicePopup* {
        run[1];
        auto open = as<LevelStage>(Level->stage)->descendant<GadgetChoicePopup>("GadgetChoicePopup*");
        return open && open->isIn ? open : nullptr;
    };
    auto stands = [&] { return run.jumper(1, 2)->motion.gait == Gait::Ground; };
    run.jumper(1, 2)->setGlobalPosition(Level->map->getTilePos({-2, 8})); // its hook reaches the rock above
    run.seconds(1);
    // The first round leaves the jumper standing when the choice comes, the second keeps it
    // jumping, so that the popup can open in mid-air.
    for (bool jumps : {false, true}) {
        INFO("jumps: ", jumps);
        REQUIRE(until(run, stands));
        run[0];
        as<LevelStage>(Level->stage)->queueChoice("powercore", "team1", "player2");
        REQUIRE(until(run, [&] { // the jumper jumps until the client hears of the choice
            // Releases the key first, since it is still down from the jump before and a new jump
            // needs a new press. After the last jump it stays down until the popup has closed.
            if (jumps && stands()) run[1].release("tarrow3_jump"), run[1].press("tarrow3_jump");
            return popup();
        }));
        run.seconds(2);
        Gait expected = jumps ? Gait::Hanging : Gait::Ground;
        CHECK(until(run, [&] { return run.jumper(1, 2)->motion.gait == expected; }));
        run[1].tap("tarrow3_rope"); // the popup gets this key now
        run.seconds(1);
        // The rope key tapped under the popup must change nothing: a hanging jumper still hangs,
        // and a standing one still stands.
        for (size_t machine : {0, 1}) CHECK(run.jumper(machine, 2)->motion.gait == expected);
        run[1].tap("ui_accept");
        run.seconds(1);
        CHECK(!popup());
        run[1].release("tarrow3_jump");
        // The same key reaches the jumper again now. In both rounds it must end on the ground with
        // its hook idle, which is also where the next round starts.
        run[1].tap("tarrow3_rope");
        CHECK(until(run, stands));
        CHECK(run.jumper(1, 2)->motion.hook == Tarrow3::HookState::Idle);
    }
}
