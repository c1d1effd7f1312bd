// What ends what the climber does: nothing goes on behind its back.
#include "content/tarrow/Seat.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "game/Tarrows.h"
#include "tests/climber/Haul.h"

namespace {
// A seat without any behaviour of its own: a forced exit does nothing here, so the climber leaves
// it only where the test calls exitStation.
struct Stool : Node2D, Seat {
    NODE(Stool, Node2D)
public:
    Vec2 getTarrowPosition() const override { return globalPosition(); }
    void forceTarrowExit() override {}
};
REGISTER(Stool, c) {}
// The open shaft has its rock from column 10 on, and T stands in column 8 near the floor. The
// tests start seven cells above T, so a slide or a roll has room to go on and is not ended by a
// landing.
const Rows WALL{"..........11", "..........11", "..........11", "..........11",
                "..........11", "..........11", "..........11", "..........11",
                "..........11", "........T.11", "111111111111"};
} // namespace

TEST_CASE("a seat, a teleport, a lost run: no slide and no roll goes on, and it begins anew from rest") {
    // Each of the five ends meets both a slide and a roll, in a fresh Course, so nothing is
    // carried over from one of the ten cases to the next.
    for (std::string_view end : {"seat", "teleport", "lost", "pause", "held"})
        for (bool rolls : {false, true}) {
            INFO(end, (rolls ? " in a roll" : " in a slide"));
            Course course(WALL);
            auto stool = course.root()->add(make<Stool>());
            // 1.4 cells to the right of T brings the climber up against the rock for a slide; one
            // cell to the left keeps it clear of the wall, so that the press below starts a roll
            // and no wall jump.
            Vec2 high = course.trial->firstPlace() + Vec2(rolls ? -CELL : 1.4 * CELL, -7 * CELL);
            stool->setPosition(high);
            course.climber->setPosition(high);
            if (rolls) {
                // With one jump already counted, the press in mid-air is a further jump, and that
                // is the one that rolls.
                course.climber->jumpCount = 1;
                course.press("tarrow3_jump");
                course.steps(2);
            } else {
                course.press("ui_right");
                course.seconds(0.3);
            }
            std::string_view loop = rolls ? "SpinSound" : "WallSliding";
            // Without this the later checks for silence would also pass if the slide or roll had
            // never begun.
            REQUIRE(course.plays(loop));
            if (end == "seat") course.climber->enterStation(stool);
            if (end == "teleport") course.climber->startTeleportation(stool, 1, high, high, false, false);
            if (end == "lost") course.climber->onGameLost();
            if (end == "held") course.climber->externallyMoved = true;
            // A pause is the one case that must not end the movement: the loop falls silent and
            // the speed is kept, then both go on. The checks for rest below do not fit it, hence
            // the continue.
            if (end == "pause") {
                Vec2 before = course.speed();
                GameWorld->paused = true;
                // The flag was written directly, so the climber has to be told of the change by
                // hand, here and after the pause.
                course.climber->pauseChanged();
                course.seconds(1);
                CHECK(!course.plays(loop));
                CHECK(course.speed() == before);
                GameWorld->paused = false;
                course.climber->pauseChanged();
                course.steps(1);
                CHECK(course.plays(loop));
                continue;
            }
            course.steps(2);
            CHECK(!course.plays(loop));
            CHECK(course.speed() == Vec2());
            CHECK(course.climber->wallSide() == 0);
            if (end == "seat") {
                // The climber must fall from rest when it gets up. One step of falling gives less
                // than 10, so a higher speed would be left over from before the seat.
                course.climber->exitStation();
                course.steps(1);
                CHECK(std::abs(course.speed().y) < 10);
            }
        }
}

TEST_CASE("whatever ends it, nothing stays in the air, no loop sounds on, and no load is out of reach") {
    // A room closed on all sides, so whatever is thrown meets rock within the three seconds that
    // the test waits.
    const Rows hall{"11111111111111111111111", "1.....................1", "1.....................1",
                    "1.....................1", "1.....................1", "1.....................1",
                    "1.....................1", "1..........T..........1", "11111111111111111111111"};
    // Six things to do times seven ends make 42 cases, each with its own Haul.
    for (std::string_view doing :
         {"a blade in flight", "a hook in flight", "pulled", "hanging", "a load in tow", "a load on its way"})
        for (std::string_view end : {"seat", "teleport", "choice", "pause", "focus", "lost", "left"}) {
            INFO(doing, ", then: ", end);
            Haul haul(hall);
            auto stool = haul.root()->add(make<Stool>());
            stool->setPosition(haul.place() + Vec2(100, -60));
            auto ore = haul.load(3);
            // In the case "left" the climber is killed while the test still refers to it. The weak
            // pointer then turns empty, which the check of the loops relies on.
            Weak<Tarrow3> climber = haul.climber;
            // Upwards and a little to the right, as y grows downwards: blade, hook and carrier all
            // head for the ceiling.
            climber->aimDirectionInput = Vec2(0.5, -1).normalized();
            if (doing == "a blade in flight") climber->startAutoShoot();
            if (doing == "a load on its way") climber->deploySingleCarrier();
            if (doing == "a hook in flight" || doing == "pulled" || doing == "hanging") climber->throwHook();
            // Only "pulled" and "hanging" wait for their gait. "a hook in flight" goes straight on
            // to the three steps below, so the end comes while the hook is still on its way.
            if (doing == "pulled") haul.until([&] { return climber->motion.gait == Tarrow3::Gait::Pulled; });
            if (doing == "hanging")
                haul.until([&] { return climber->motion.gait == Tarrow3::Gait::Hanging; });
            haul.steps(3);

            if (end == "seat") climber->enterStation(stool);
            if (end == "teleport")
                climber->startTeleportation(stool, 0.5, haul.place(), stool->globalPosition(), false, false);
            if (end == "lost") climber->onGameLost();
            // Leaving takes three steps: the input goes first, then the entry in Tarrows, and the
            // climber itself last.
            if (end == "left") {
                haul.keys->desintegrate();
                Tarrows->unregisterTarrow(climber);
                climber->kill();
            }
            if (end == "focus") haul.keys->clearInput();
            if (end == "choice") haul.keys->notLeaf();
            if (end == "pause") {
                GameWorld->pause();
                haul.keys->clearInput();
                haul.seconds(1);
                GameWorld->unpause();
            }
            haul.seconds(3);
            if (end == "choice") {
                // While a choice has the keys, a rope is kept: a hook thrown before must be
                // attached after the three seconds, even if it was still flying when the choice
                // came. In the other three cases there must be no attached hook. Once the keys are
                // back the hook is let go, and two more seconds pass before the common checks.
                bool holdsOn = doing == "a hook in flight" || doing == "pulled" || doing == "hanging";
                CHECK((climber->motion.hook == Tarrow3::HookState::Attached) == holdsOn);
                haul.keys->becameLeaf();
                climber->releaseHookInput();
                haul.seconds(2);
            }
            for (auto& node : haul.trial->children()) {
                CHECK(!as<Kunai>(node.get()));
                CHECK(!as<HookKunai>(node.get()));
            }
            if (climber)
                for (auto loop : {"CarryLineStretch", "WallSliding", "SpinSound"}) CHECK(!haul.plays(loop));
            for (auto carrier : carriers()) {
                // A carrier may remain, but only fixed to a surface and with its throwing sound
                // stopped.
                CHECK(carrier->is_surface_anchored());
                CHECK(!carrier->child<Sound>("ThrowResources")->shouldPlay);
            }
            for (Carryable* load : ore) {
                CHECK(load->velocity().length() < 30);
                CHECK(!load->independent);
                // A load is within reach if nobody carries it, or if its carrier is the climber or
                // one of the carriers still present. Any other holder would keep it for good.
                bool isFree = !load->isCarried() || load->isCarriedBy(climber);
                for (auto carrier : carriers()) isFree |= load->isCarriedBy(carrier);
                CHECK(isFree);
                // A load inside a solid tile could not be fetched, so its place must have no tile.
                CHECK(!Level->map->getTile(Level->map->getTileCoord(load->globalPosition())));
            }
        }
}
