// The sword on one machine: how it swings, stabs and is thrown, and what its base does to shots.
#include "content/monster/DirectProjectile.h"
#include "content/monster/rock/WormRock.h"
#include "content/weapons/sword/JavelinBlade.h"
#include "systems/options/Options.h"
#include "tests/sword/Duel.h"

// Plays the sword on a single machine and checks its state after set times or events. A test sets
// upgrades and monsters first, then feeds input through hold, which stays in force while steps,
// seconds or until advance the game. Where the start matters, the place on the rail is written
// directly. Results are read from the sword's own fields and from the health of the monsters,
// which have just enough or far more than the blow should take.
REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}
REGISTER(Prey, c) {}
REGISTER(Straw, c) {}

TEST_CASE("a swing of the sword from end to end takes a second and kills; a nudge does no damage") {
    Duel duel;
    duel.sword->remotePosition = 0, duel.sword->pathProbe->setShare(0.01);
    duel.steps(1);
    Monster* walker = duel.straw({100, -16}, 36, 13);
    duel.hold({1, 0});
    double time = duel.until([&] { return duel.sword->pathProbe->share() > 0.95; });
    // Approx adds 1 to the larger value before it applies epsilon, so times from about 0.76 to
    // 1.27 seconds pass, not just 0.88 to 1.12.
    CHECK(time == doctest::Approx(1).epsilon(0.12));
    duel.steps(5);
    CHECK(!walker->alive());

    duel.hold({});
    duel.seconds(1);
    // The sword is put at 0.8 and brought to rest before the second walker appears, so that only
    // the nudge below can touch it.
    duel.sword->pathProbe->setShare(0.8), duel.sword->speed = 0;
    duel.steps(3);
    Monster* next = duel.straw({100, -16}, 36, 13);
    duel.sword->speed = 0.45;
    duel.hold({0.1, 0});
    // until the sword recoils from the end of its rail
    CHECK(duel.until([&] { return duel.sword->scale().x < 0.9; }) < 1);
    duel.seconds(0.5);
    CHECK(next->currentHealth == 36);
}

TEST_CASE("a slow cut of the sword kills only monsters that are nearly dead") {
    // Each case is health, speed and the health left. With 3 health a cut at 0.1 must take nothing
    // at all, while the same speed kills at 2 health.
    for (auto [health, speed, left] :
         {std::tuple(2.0, 0.1, 0.0), {1.0, 0.4, 0.0}, {3.0, 0.1, 3.0}, {3.0, 1.0, 0.0}}) {
        CAPTURE(health);
        CAPTURE(speed);
        Duel duel;
        duel.steps(3);
        Monster* monster = duel.straw({4, -110}, health);
        // The speed is written again before each of the six steps, because the sword changes it by
        // itself as it moves.
        for (int i = 0; i < 6; ++i) duel.sword->speed = speed, duel.steps(1);
        // A killing blow can push the health below zero, so it is clamped before the comparison
        // with 0.
        CHECK(std::max(0.0f, monster->currentHealth) == left);
    }
}

TEST_CASE("a stab lasts half a second, follows the stick, comes home and has to recharge") {
    // Of held only zero or not counts: 0 lets go of the key as soon as the blade extends, 3 keeps
    // it pressed until the stab ends by itself.
    struct {
        const char* what;
        double held, steering, budgetLeft, rest;
    } cases[] = {
        {"to the end", 3, 0, 30, 1.6}, {"called back at once", 0, 0, 30, 0.8}, {"steered", 3, 1, 30, 1.6}};
    for (auto& test : cases) {
        CAPTURE(test.what);
        Duel duel;
        Base::set(".sword.stabrange", 150);
        duel.hold({float(test.steering), 0}, 1);
        duel.until([&] { return duel.sword->extending; });
        if (test.held == 0) duel.hold({}, 0);
        double out = duel.until([&] { return !duel.sword->extending; });
        // The tip has to be read here, between the end of the stab and the way home, since at home
        // it is back at (0, -4) in every case.
        Vec2 tip = duel.sword->blade->position();
        if (test.held > 0) CHECK(out == doctest::Approx(0.5).epsilon(0.1));
        CHECK((tip.x > 20) == (test.steering > 0));
        duel.hold({}, 0);
        double home = duel.until([&] { return !duel.sword->retracting; });
        if (test.held > 0) CHECK(home == doctest::Approx(0.3).epsilon(0.1));
        CHECK(nearly(duel.sword->blade->position(), Vec2(0, -4)));
        CHECK(duel.sword->blade->rotation() == 0);
        // Read in the very step in which the blade is home, before the cooldown has run down. A
        // full stab costs about 1.6 and one called back at once about 0.8.
        CHECK(duel.sword->cooldown == doctest::Approx(test.rest).epsilon(0.03));
    }
}

TEST_CASE("a stab without upgrades reaches every place where monsters wait") {
    struct {
        const char* who;
        Vec2 place;
        double from; // where the sword starts, as a share of the rail
    } cases[] = {{"a flyer above the corner", {190, -190}, 0.75},
                 {"the farthest flyer", {415, -350}, 0.75},
                 {"a flyer above the roof", {0, -305}, 0.5},
                 {"a stingray", {-400, -90}, 0.05},
                 {"a worm", {-580, -20}, 0.05}};
    for (auto& test : cases) {
        CAPTURE(test.who);
        Duel duel;
        duel.sword->pathProbe->setShare(test.from), duel.sword->remotePosition = test.from;
        Monster* monster = duel.straw(test.place, 30, 11);
        duel.steps(2);
        // the stick points at the monster, as a player's would
        for (int step = 0; step < 3 * 60 && monster->alive(); ++step) {
            // In the blade's own frame the angle to the monster shrinks to zero as the blade turns
            // toward it. Within 0.04 radians, about 2.3 degrees, the stick is let go so that the
            // blade doesn't swing to and fro; at 0.1 it is pushed fully to the right.
            Vec2 way = duel.sword->blade->toLocal(test.place);
            double aside = Vec2::UP.angleTo(way);
            duel.hold({std::fabs(aside) < 0.04 ? 0.f : aside > 0 ? 1.f : -1.f, 0}, 1);
            duel.steps(1);
        }
        CHECK(!monster->alive());
    }
}

TEST_CASE("a stab that is steered into the ground slides along it") {
    Duel duel;
    duel.sword->pathProbe->setShare(0.95), duel.sword->remotePosition = 0.95;
    Monster* walker = duel.straw({350, -16}, 30, 13);
    duel.hold({1, 0}, 1);
    double lowest = -100;
    duel.until([&] {
        // The y axis points down, so the largest y is the deepest point of the blade. The
        // condition of until runs as the stab goes on, which makes it the place to record this.
        lowest = std::max(lowest, double(duel.sword->blade->globalPosition().y));
        return !walker->alive();
    });
    CHECK(!walker->alive());
    CHECK(lowest < 0);
}

TEST_CASE("a stab or javelin goes through monsters until its strength is spent") {
    for (bool thrown : {false, true}) {
        CAPTURE(thrown);
        Duel duel;
        Base::set(".sword.javelin", thrown);
        // The strength of 40 is used up from the bottom to the top: 10 kills the first and leaves
        // 30, 15 kills the second and leaves 15, and the third drops from 40 to 25. Nothing is
        // left for the last one, which keeps its 5.
        Monster *first = duel.straw({0, -140}, 10), *second = duel.straw({0, -175}, 15),
                *third = duel.straw({0, -210}, 40), *last = duel.straw({0, -250}, 5);
        duel.hold({}, 1);
        double charged =
            duel.until([&] { return duel.sword->extending || duel.sword->javelinCharge >= 0.6; });
        if (thrown) {
            CHECK(charged == doctest::Approx(1.6).epsilon(0.05));
            // Letting go of the key is what throws a charged javelin. Two steps later its blade
            // must be in the tree.
            duel.hold({}, 0);
            duel.steps(2);
            CHECK(tree().root()->descendant("JavelinBlade*"));
            // The javelin halts at each monster, and its pieces stay in the last one.
            double flight = duel.until([] { return !tree().root()->descendant("JavelinBlade*"); });
            CHECK(flight > 0.28); // without halts it would take 0.21 seconds
            CHECK(third->child<JavelinPieces>());
        }
        duel.seconds(1.5);
        CHECK(!first->alive());
        CHECK(!second->alive());
        CHECK(third->currentHealth == 25);
        CHECK(last->currentHealth == 5);
        CHECK(!tree().root()->descendant("JavelinBlade*"));
    }
}

TEST_CASE("a stab or javelin with strength to spare also kills monsters that take less damage") {
    for (bool thrown : {false, true}) {
        CAPTURE(thrown);
        Duel duel;
        Base::set(".sword.javelin", thrown);
        // At 0.7 a monster with 10 health needs about 14.3 of the strength, which is well within
        // the 40.
        Base::set(".monstermodifiers.damagetaken", 0.7);
        Monster* weak = duel.straw({0, -140}, 10); // a stab has a strength of 40
        duel.hold({}, 1);
        // Two seconds are enough for a stab to go out and for a javelin to charge, which takes
        // about 1.6. The release after it calls the one back and throws the other.
        duel.seconds(2);
        duel.hold({}, 0);
        duel.seconds(3);
        CHECK(!weak->alive());
    }
}

TEST_CASE("a stab also hits a monster right at the blade, and an explosive one hurts its neighbours") {
    Duel duel;
    Monster* near = duel.straw({0, -112}, 12);
    duel.steps(3); // until the sword knows the monster
    duel.hold({}, 1);
    duel.seconds(0.3);
    CHECK(!near->alive());
    duel.hold({}, 0);
    // While the blade is still on its way the cooldown hasn't begun, so waiting only for it to be
    // over would return at once. Hence the wait for its start comes first.
    duel.until([&] { return duel.sword->cooldown > 0; });
    duel.until([&] { return duel.sword->cooldown <= 0; });

    Base::set(".sword.stabexplosive", 1), Base::set(".sword.stabexplosivedamage", 50);
    Monster *hit = duel.straw({0, -150}, 200), *beside = duel.straw({24, -170}, 200);
    duel.hold({}, 1);
    duel.seconds(1);
    // The blade and the blast both hurt this one, so it may have lost more than 50. Its neighbour,
    // about 31 pixels away, must lose exactly the 50 of one blast.
    CHECK(hit->currentHealth <= 200 - 50);
    CHECK(beside->currentHealth == 150);
}

TEST_CASE("the sword's base destroys shots, or with an upgrade sends them back with double damage") {
    for (int level : {0, 2, 3}) {
        CAPTURE(level);
        Duel duel;
        // Level 0 sets neither upgrade, 2 only the first and 3 both. The shot's damage of 10 must
        // therefore cost the shooter 0, then 20, then more than 20 because of the explosion.
        Base::set(".sword.reflectprojectiles", level > 1),
            Base::set(".sword.reflectprojectilesexplosive", level > 2);
        Monster* shooter = duel.straw({0, -260}, 500, 16);
        auto shot = makeScene<DirectProjectile>("content/monster/flyer/FlyerProjectile");
        REQUIRE(shot);
        shot->teamId = "team1", shot->damage = 10, shot->speed = 300, shot->damageSource = "flyer";
        shot->setPosition({0, -200}), shot->origin = {0, -200}, shot->target = {0, -60};
        tree().root()->add(shot);
        // The shot is deleted during the test, so a weak reference is kept that can be asked
        // afterwards whether it is gone.
        Weak<Node> gone = shot;
        duel.sword->blade->setPosition({0, -4});
        duel.seconds(4);
        CHECK(!gone);
        CHECK(Base::get(".kolv.health") == 1000);
        CHECK(tree().group("team1-projectile").empty());
        double hurt = 500 - shooter->currentHealth;
        CHECK((level == 0 ? hurt == 0 : level == 2 ? hurt == 20 : hurt > 20));
    }
}

TEST_CASE("the sword's base breaks a rock that a monster has thrown") {
    Duel duel;
    auto rock = makeScene<WormRock>("content/monster/rock/Rock");
    rock->teamId = "team1";
    // The rock takes its start and target from packed spawn data. This has to be read before the
    // rock enters the tree and begins to move.
    auto start = PackedByteStream::fromBytes(WormRock::getSpawnData(false, {0, -200}, {0, -60}, "worm"));
    REQUIRE(rock->setSpawnData(start));
    tree().root()->add(rock);
    duel.sword->blade->setPosition({0, -4});
    duel.until([&] { return rock->dead; });
    CHECK(rock->sprite->animation() == "destroyed");
    CHECK(Base::get(".kolv.health") == 1000);
}

TEST_CASE("keys or the mouse steer the sword, and a second sword mirrors the first") {
    Duel duel(2);
    SwordWeapon* second = Duel::blade(1);
    duel.hold({1, 0});
    duel.seconds(0.5);
    // The second sword runs the other way along the rail: when the first is at 0.7, it is at 0.3.
    CHECK(duel.sword->pathProbe->share() == doctest::Approx(1 - second->pathProbe->share()));
    CHECK(duel.sword->pathProbe->share() > 0.6);

    Options->useMouseKolvGameplay = Options->swordSliceWithMouse = true;
    Vec2 pointer(-300, -60);
    // The pointer is passed with each step, for four seconds in all. It lies far to the left, so
    // the first sword must go left and its mirror image right.
    for (int i = 0; i < 240; ++i) duel.hold({}, 0, 0, pointer), duel.steps(1);
    CHECK(duel.sword->globalPosition().x < -60);
    CHECK(second->globalPosition().x > 60);
    for (int i = 0; i < 24; ++i) duel.hold({}, 1, 0, {-220, -300}), duel.steps(1);
    CHECK(duel.sword->blade->rotation() > 0.3); // the blade was level, and turns toward the pointer above it
    CHECK(second->blade->rotation() == doctest::Approx(-duel.sword->blade->rotation()).epsilon(0.05));
}

TEST_CASE("a gamepad's stick swings the sword and steers its stab") {
    Crew crew(0, "kolv2");
    Crew::tarrow(0)->deviceId = ANY_DEVICE;
    crew.sitDown(0);
    crew.tap(0, "kolv_battle");
    SwordWeapon* sword = Duel::blade();
    input().moveStick({0.9, 0});
    crew.seconds(0.8);
    CHECK(sword->pathProbe->share() > 0.9);
    // The stick stays where it was put until it is moved again. So it first pulls the sword away
    // from the right end, and then, still held to the left, turns the stab to the left.
    input().moveStick({-0.9, 0});
    crew.seconds(0.4);
    input().press("kolv2_fire", 1);
    crew.seconds(0.5);
    CHECK(sword->extending);
    CHECK(sword->blade->rotation() < -0.3);
    input().release("kolv2_fire", 1);
    crew.seconds(2);
    CHECK(!sword->retracting);
}

TEST_CASE("an invalid state from another machine doesn't change the sword") {
    Duel duel;
    Bytes good = duel.sword->getDeltaData();
    CHECK(good.size() == 24);
    Bytes cut = good, odd = good;
    cut.pop_back(), cut[7] = 0;
    // Four bytes of 0xff are a NaN as a float in either byte order.
    for (size_t i = 7; i < 11; ++i) odd[i] = 0xff; // not a number
    for (auto& bad : {cut, odd, Bytes(17, 1)}) {
        duel.sword->setDeltaData(bad);
        // 0.5 and 0 are the values of a fresh sword. If a bad state were applied even in part, one
        // of them could change.
        CHECK(duel.sword->remotePosition == 0.5);
        CHECK(duel.sword->speed == 0);
    }
}

TEST_CASE("a minute of stabs, throws, bangs and swings leaves nothing behind") {
    for (bool thrown : {false, true}) {
        CAPTURE(thrown);
        Duel duel;
        Base::set(".sword.javelin", thrown), Base::set(".sword.stabexplosive", 2);
        Base::set(".sword.electricdamage", 1), Base::set(".sword.stabcooldown", 0.5);
        // A million health keeps the three targets alive to the end, so the count of nodes can't
        // fall because a monster has died.
        for (double x : {-100.0, 0.0, 100.0}) duel.straw({float(x), x == 0 ? -140.f : -16.f}, 1e6, 14);
        auto fight = [&](int seconds) {
            for (int step = 0; step < seconds * 60; ++step) {
                // The key is down for 110 of every 150 steps, about 1.8 seconds, which is longer
                // than a javelin needs to charge. The direction changes every 90 steps, so the
                // stabs and throws meet the swing at different points: at step 100 the key is down
                // and the stick points right, at step 120 it is up.
                bool held = step % 150 < 110;
                duel.hold({step / 90 % 2 ? 1.f : -1.f, 0}, held);
                duel.steps(1);
            }
            duel.hold({});
            duel.seconds(3);
            int count = 0;
            // A lambda can't name itself, so it is handed to itself as an argument to walk down
            // the tree.
            auto walk = [&](auto& walk, const Node& node) -> void {
                ++count;
                for (auto& child : node.children()) walk(walk, *child);
            };
            walk(walk, *tree().root());
            return count;
        };
        // The first ten seconds set the measure, so nodes that are made once and then kept don't
        // count as a leak. Both counts are taken after three idle seconds, when shots and effects
        // have had time to end.
        int early = fight(10);
        CHECK(fight(50) <= early);
    }
}
