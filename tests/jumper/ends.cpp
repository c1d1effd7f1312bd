// Events that end the moves of the third Tarrow, the jumper: afterwards no move, sound or load may go on.
#include "content/tarrow/Seat.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "engine/render/Particles.h"
#include "game/Tarrows.h"
#include "tests/Stool.h"
#include "tests/jumper/Haul.h"
#include "tests/jumper/Ride.h"

REGISTER(Stool, c) {}

namespace {
// The wall begins two cells to the right of T and reaches to the top, while the left side is open.
// A jumper can slide on the right and roll on the left.
const Rows WALL{"..........11", "..........11", "..........11", "..........11",
                "..........11", "..........11", "..........11", "..........11",
                "..........11", "........T.11", "111111111111"};
} // namespace

namespace {
// A jumper high above the floor that is sliding, rolling or riding.
std::shared_ptr<Course> courseWhile(std::string_view doing) {
    // A Ride is handed out as a Course. The shared pointer was made from a Ride and still destroys
    // it as one.
    if (doing == "ride") return std::make_shared<Ride>();
    auto course = std::make_shared<Course>(WALL);
    bool rolls = doing == "roll";
    // Both places are seven cells up. The slide starts 1.4 cells to the right of T, close against
    // the wall, and the roll one cell to the left, clear of it.
    course->jumper->setPosition(course->trial->firstPlace() + Vec2(rolls ? -CELL : 1.4 * CELL, -7 * CELL));
    // With one jump already counted, the press in the air is the second jump, and that is the one
    // that spins.
    if (rolls) course->jumper->jumpCount = 1;
    course->press(rolls ? "tarrow3_jump" : "ui_right");
    course->seconds(rolls ? 0.1 : 0.3);
    REQUIRE(course->plays(rolls ? "SpinSound" : "WallSliding"));
    return course;
}
bool hearsLoop(const Course& course) { return course.plays("SpinSound") || course.plays("WallSliding"); }
} // namespace

TEST_CASE("a seat, a teleport, a lost run or another's grip ends a jumper's slide, roll or ride") {
    for (std::string_view end : {"seat", "teleport", "lost", "held"})
        for (std::string_view doing : {"slide", "roll", "ride"}) {
            // a jumper that rides is held by the driller already
            if (end == "held" && doing == "ride") continue;
            INFO(end, " in a ", doing);
            auto course = courseWhile(doing);
            Tarrow3* jumper = course->jumper;
            Vec2 high = course->place();
            // The stool stands right where the jumper is, so taking the seat needn't move it and
            // the later fall starts from the same height.
            auto stool = course->root()->add(make<Stool>());
            stool->setPosition(high);
            if (end == "seat") jumper->enterStation(stool);
            if (end == "teleport") jumper->startTeleportation(stool, 0.3, high, high, false, false);
            if (end == "lost") jumper->onGameLost();
            if (end == "held") jumper->externallyMoved = true;
            // The keys that started the move are still down during these steps. Every step is
            // checked, as a move that ends at first could start again on a later one.
            for (int step = 0; step < 20; ++step) {
                course->steps(1);
                CHECK(!hearsLoop(*course));
                for (auto dust : {"WallSlideDust", "StepDust"})
                    CHECK(!jumper->child<Particles>(dust)->isEmitting());
                CHECK(course->speed() == Vec2());
            }
            CHECK(jumper->wallSlideDirection() == 0);
            CHECK(!jumper->drillClimbActive);
            // The cast to Ride holds only because courseWhile makes a Ride for this one case.
            if (doing == "ride") CHECK(!static_cast<Ride&>(*course).handle->rider);
            if (end == "lost") continue;

            // The keys are let go before the jumper is set free. Otherwise it could slide or spin
            // again at once, and the fall below couldn't be measured.
            for (auto key : {"ui_right", "tarrow3_jump"}) course->release(key);
            if (end == "seat") jumper->exitStation();
            if (end == "held") jumper->externallyMoved = false;
            if (end == "teleport") {
                jumper->teleportComplete();
                jumper->grow(0.2);
                jumper->teleport(high);
                course->until([&] { return !jumper->disabled; });
            }
            course->steps(1);
            // After one step the jumper must still be slow, so it starts from rest and doesn't get
            // back the speed it had before it was stopped. Ten steps later gravity alone has to
            // show.
            CHECK(course->speed().length() < 15);
            course->steps(10);
            CHECK(course->speed().y > 50); // the jumper falls
        }
}

TEST_CASE("a pause halts a jumper's slide, roll or ride, and then it goes on") {
    for (std::string_view doing : {"slide", "roll", "ride"}) {
        INFO(doing);
        auto course = courseWhile(doing);
        // A rider without a direction key stands still, so the down key is pressed to have a
        // movement that the pause can halt.
        if (doing == "ride") course->press("ui_down"), course->steps(5);
        Vec2 place = course->place(), speed = course->speed();
        // Whether a loop is heard depends on the move, so the state before the pause is kept and
        // compared, not simply expected to be on.
        bool loops = hearsLoop(*course);
        course->trial->setStill(true); // the keys stay pressed, unlike in a pause by the menu
        course->seconds(1);
        CHECK(course->place() == place);
        course->trial->setStill(false);
        course->steps(1);
        CHECK(hearsLoop(*course) == loops);
        CHECK(course->speed().distanceTo(speed) < 10);
        CHECK(course->jumper->drillClimbActive == (doing == "ride"));
    }
}

TEST_CASE("a jumper whose player leaves during a slide, roll or ride leaves no dust and holds nothing") {
    for (std::string_view doing : {"slide", "roll", "ride"}) {
        INFO(doing);
        auto course = courseWhile(doing);
        course->keys->desintegrate();
        Tarrows->unregisterTarrow(course->jumper);
        course->jumper->kill();
        // Dust that was already in the air gets three seconds to fade. After that no particles may
        // be left among the children of the trial.
        course->seconds(3);
        for (auto& node : course->trial->children()) CHECK(!as<Particles>(node.get()));
        if (doing == "ride") CHECK(!static_cast<Ride&>(*course).handle->rider);
    }
}

TEST_CASE("a load collides with other drops again after its jumper has left") {
    Haul haul({"1111111", "1.....1", "1..T..1", "1111111"});
    auto ore = haul.load(2);
    // A fresh drop that was never towed serves as the measure. Its layers are read at once, before
    // the jumper could take it.
    uint32_t layers = put(haul.place() + Vec2(40, 0))->layers();
    haul.keys->desintegrate();
    Tarrows->unregisterTarrow(haul.jumper);
    haul.jumper->kill();
    haul.seconds(1);
    for (Carryable* load : ore) CHECK(load->layers() == layers);
}

TEST_CASE("an interrupted jumper leaves no blade in the air, no looping sound and no load out of reach") {
    const Rows hall{"11111111111111111111111", "1.....................1", "1.....................1",
                    "1.....................1", "1.....................1", "1.....................1",
                    "1.....................1", "1..........T..........1", "11111111111111111111111"};
    for (std::string_view doing :
         {"a blade in flight", "a hook in flight", "pulled", "hanging", "a load in tow", "a load on its way"})
        for (std::string_view end : {"seat", "teleport", "choice", "pause", "focus", "lost", "left"}) {
            INFO(doing, ", then: ", end);
            Haul haul(hall);
            auto stool = haul.root()->add(make<Stool>());
            stool->setPosition(haul.place() + Vec2(100, -60));
            auto ore = haul.load(3);
            // A weak pointer is needed because the jumper is killed when its player leaves. The
            // check of its sounds further down is skipped once it is gone.
            Weak<Tarrow3> jumper = haul.jumper;
            jumper->aimDirectionInput = Vec2(0.5, -1).normalized();
            if (doing == "a blade in flight") jumper->startAutoShoot();
            if (doing == "a load on its way") jumper->deploySingleCarrier();
            // All three hook cases begin with the same throw and differ in how far it gets:
            // interrupted after three steps in the air, once the pull has begun, or once the
            // jumper hangs. A load in tow needs no action, as the ore is already on the line.
            if (doing == "a hook in flight" || doing == "pulled" || doing == "hanging") jumper->throwHook();
            if (doing == "pulled") haul.until([&] { return jumper->motion.gait == Tarrow3::Gait::Pulled; });
            if (doing == "hanging") haul.until([&] { return jumper->motion.gait == Tarrow3::Gait::Hanging; });
            haul.steps(3);

            if (end == "seat") jumper->enterStation(stool);
            if (end == "teleport")
                jumper->startTeleportation(stool, 0.5, haul.place(), stool->globalPosition(), false, false);
            if (end == "lost") jumper->onGameLost();
            if (end == "left") {
                haul.keys->desintegrate();
                Tarrows->unregisterTarrow(jumper);
                jumper->kill();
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
            // A choice only covers the controls and ends nothing, so a thrown hook must still hold
            // after three seconds, and without a throw none may. The hook is let go only once the
            // keys are back, and then the common checks apply here too.
            if (end == "choice") {
                bool holdsOn = doing == "a hook in flight" || doing == "pulled" || doing == "hanging";
                CHECK((jumper->motion.hook == Tarrow3::HookState::Attached) == holdsOn);
                haul.keys->becameLeaf();
                jumper->releaseHookInput();
                haul.seconds(2);
            }
            for (auto& node : haul.trial->children()) {
                CHECK(!as<Kunai>(node.get()));
                CHECK(!as<HookKunai>(node.get()));
            }
            if (jumper)
                for (auto loop : {"CarryLineStretch", "WallSliding", "SpinSound"}) CHECK(!haul.plays(loop));
            for (auto carrier : carriers()) {
                // Any carrier that is left must have found a hold, and its flying sound must be
                // off.
                CHECK(carrier->isSurfaceAnchored());
                CHECK(!carrier->child<Sound>("ThrowResources")->shouldPlay);
            }
            for (Carryable* load : ore) {
                CHECK(load->velocity().length() < 40); // loads that are pressed against each other tremble
                CHECK(!load->independent);
                // A load counts as within reach if it lies free, is towed by this jumper or
                // belongs to a carrier that still exists. One that is marked as carried by
                // something else fails.
                bool isFree = !load->isCarried() || load->isCarriedBy(jumper);
                for (auto carrier : carriers()) isFree |= load->isCarriedBy(carrier);
                CHECK(isFree);
                // A load must not have ended up inside rock, where nobody could get at it.
                CHECK(!Level->map->getTile(Level->map->getTileCoord(load->globalPosition())));
            }
        }
}

TEST_CASE("a jumper in a seat down in the mine keeps its load and shows no aim") {
    Haul haul({"1111111", "1.....1", "1.....1", "1.....1", "1.....1", "1.....1", "1.....1", "1.....1",
               "1.....1", "1..T..1", "1111111"});
    auto ore = haul.load(3);
    haul.jumper->aimDirectionInput = {0.6, -0.8};
    haul.steps(2);
    auto arrow = haul.jumper->child<Node2D>("AimIndicator");
    CHECK(arrow->opacity() == 1);
    auto stool = haul.root()->add(make<Stool>());
    // The seat is seven cells above the jumper, in the same open hall, so the load has room to
    // follow.
    stool->setPosition(haul.place() - Vec2(0, 7 * CELL));
    haul.jumper->enterStation(stool, false);
    haul.seconds(3);
    CHECK(arrow->opacity() == 0);
    // The distance is measured from the jumper's place after three seconds in the seat, so the
    // load must have stayed near it.
    for (Carryable* load : ore) CHECK(load->globalPosition().distanceTo(haul.place()) < 70);
    haul.jumper->exitStation();
    haul.seconds(1);
    CHECK(haul.towed() == 3);
}
