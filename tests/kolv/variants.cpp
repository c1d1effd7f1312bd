// Differences between the kinds of Kolvs, and the shots of monsters at each of them.
#include "content/effects/SlimeExplosionDebris.h"
#include "content/kolv/kolv1/RocketKolv1.h"
#include "content/kolv/kolv2/SwordBombExplosion.h"
#include "content/kolv/kolv4/Station4.h"
#include "content/kolv/kolv4/TeslaKolvCap.h"
#include "content/kolv/kolv5/WeaponMountingPoints.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/PathProjectile.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"

namespace {
// The straight shot needs its origin and target before it enters the tree, while the one on a path
// is started once it is inside. The casts return null for the other kind, so just one of the two
// branches applies.
MonsterProjectile* shoot(bool direct) { // a shot from the left: straight, or along a path
    const Vec2 from{-200, -40}, to{-70, -40};
    auto shot = makeScene<MonsterProjectile>(direct ? "content/monster/flyer/FlyerProjectile"
                                                    : "content/monster/PathProjectile");
    shot->teamId = "team1", shot->damageSource = "foe", shot->damage = 20, shot->speed = 200;
    shot->setPosition(from);
    if (auto straight = as<DirectProjectile>(shot)) straight->origin = from, straight->target = to;
    tree().root()->add(shot);
    if (auto lobbed = as<PathProjectile>(shot)) lobbed->start(Curve({{from}, {to}}));
    return shot;
}
} // namespace

TEST_CASE("a monster's shot hurts the Kolv, is absorbed, or is thrown back at monsters") {
    struct {
        const char* what;
        double reduction, health;
        bool comesBack;
    } cases[] = {{"nothing in its way", 0, 980, false}, {"all of it absorbed", 1, 1000, false}};
    for (auto& test : cases)
        for (bool direct : {true, false}) {
            CAPTURE(test.what);
            CAPTURE(direct);
            Base base;
            // The damage of 20 is cut by this share: with 0 the health falls from 1000 to 980,
            // with 1 it stays at 1000.
            Base::set(".kolv.projectiledamagereduction", test.reduction);
            // A weak pointer, as the shot removes itself and the test checks for that at the end.
            Weak<MonsterProjectile> shot = shoot(direct);
            // The way from x = -200 to x = -70 is 130 long and takes 0.65 seconds at speed 200, so
            // the shot has arrived by now.
            base.seconds(0.8);
            CHECK(Base::get(".kolv.health") == test.health);
            base.seconds(1.5);
            CHECK(!shot);
        }

    for (bool direct : {true, false}) {
        CAPTURE(direct);
        Base base;
        auto target = put({-210, -40}, 12); // a target behind the shot
        MonsterProjectile* shot = shoot(direct);
        // The shot is on its way but hasn't reached the Kolv yet, so it can still be turned round.
        base.steps(6);
        shot->kolvReflectsDamage(0, 2, 2);
        CHECK(shot->speed == 400);
        // Once reflected, the shot leaves both groups, so code that looks for monsters' shots
        // through them no longer finds it.
        CHECK(!shot->isIn("team1-projectile"));
        CHECK(!shot->isIn("projectile"));
        base.seconds(1);
        // The reflection doubles the shot's damage as well as its speed: 20 * 2 = 40. The target
        // stands at x = -210, behind the starting point, so only a shot that really flies back can
        // reach it.
        CHECK(target->hurt == 40);
        CHECK(Base::get(".kolv.health") == 1000);
    }
}

TEST_CASE("an explosion hurts each monster once and nothing else, and ends with its picture and sound") {
    Base base;
    // The friend stands in the very centre of the blast and still must not be hurt; its group
    // makes the difference, not its distance.
    auto monster = put({10, -300}), other = put({0, -300}, 10, "friend");
    Weak<Explosion> blast = makeScene<Explosion>("content/shared/explosions/Explosion");
    blast->setPosition({0, -300});
    tree().root()->add(blast.get());
    base.seconds(1);
    // One hit is worth 50. A monster that was hit again while the blast lasts would show 100 or
    // more.
    CHECK(monster->hurt == 50);
    CHECK(monster->stunned == 5);
    CHECK(other->hurt == 0);
    base.seconds(2);
    CHECK(!blast);

    auto sword = makeScene<SwordBombExplosion>("content/kolv/kolv2/SwordBombDirectionalExplosion1");
    double told = 0;
    sword->hitMonster.connect(sword, [&](Hittable*, std::string, double damage, double) { told += damage; });
    sword->setPosition({-30, -300});
    tree().root()->add(sword);
    base.seconds(1);
    CHECK(told == 50);
    CHECK(monster->hurt == 50); // this explosion only reports hits; the weapon does the damage
}

TEST_CASE("the fourth Kolv's seat rides up with its player, and its cap opens for the first weapon") {
    Crew crew;
    auto seat = makeScene<Station4>("content/kolv/kolv4/Station4");
    Base::kolv()->add(seat);
    // Adding the node doesn't list it as a station, so the test does that. It comes after the two
    // stations the Kolv already has, which is why the player later sits down at index 2.
    Base::kolv()->stations.push_back(seat);
    auto cap = makeScene<TeslaKolvCap>("content/kolv/kolv4/TeslaKolvCap");
    Base::kolv()->add(cap);
    Base::set(".tesla.schnabelsprite", 2);
    cap->init("team1");
    cap->join("team1-battle-start-stop-listener");
    int top = 0;
    seat->stationHitTop.connect(seat, [&] { ++top; });
    // Upwards is negative: a value above -1 means the seat is down, one below -60 that it has
    // ridden up.
    auto height = [&] { return seat->child<Node2D>("SeatPath/Seat")->position().y; };
    // The left mount turns in the negative direction when it opens. The sign is flipped and
    // radians become degrees, so that fully open reads as 65 and closed as 0.
    auto opened = [&] { return -cap->descendant<Node2D>("MountL")->rotation() / DEGREE; };

    crew.sitDown(0); // the player sits in the first seat, so the other one stays down
    crew.tap(0, "kolv_battle");
    crew.seconds(1.5);
    CHECK(height() > -1);
    CHECK(opened() == doctest::Approx(65));
    CHECK(cap->descendant<Node2D>("CapLeftOpen")->isVisible());
    crew.tap(0, "ui_cancel");
    crew.seconds(1.5);
    CHECK(opened() == doctest::Approx(0));
    crew.tap(0, "ui_cancel");

    crew.sitDown(0, 2);
    crew.tap(0, "kolv_battle");
    crew.seconds(0.8);
    CHECK(height() < -60);
    // The signal must come once per ride, not on every step that the seat spends at the top.
    CHECK(top == 1);
    crew.tap(0, "ui_cancel");
    crew.seconds(0.8);
    CHECK(height() > -1);
}

TEST_CASE("slime flies through a pause unchanged and splashes on the ground; a flash ends by itself") {
    Base base;
    Weak<SlimeExplosionDebris> blob = makeScene<SlimeExplosionDebris>("content/effects/SlimeExplosionDebris");
    blob->setPosition({0, -30});
    auto world = tree().root()->add(make<Node2D>());
    world->join("world");
    world->add(blob.get());
    blob->impulse({10, -100});
    base.steps(3);
    // Taken before the pause and compared exactly afterwards. If the blob went on falling during
    // the paused second, its speed would differ.
    Vec2 speed = blob->velocity();
    GameWorld->pause();
    base.seconds(1);
    GameWorld->unpause();
    CHECK(blob->velocity() == speed);
    Weak<Node> flash = tree().root()->add(makeScene("content/effects/explosions/Explosion"));
    base.seconds(2.4);
    CHECK(!blob);
    CHECK(!flash);
}

TEST_CASE("once the run is won the little rocket beside the first Kolv flies away") {
    Base base;
    auto rocket = Base::kolv()->descendant<RocketKolv1>("Rocket");
    double ground = rocket->position().y;
    // The order matters: the check at the start of the second round shows that a lost run left the
    // rocket on the ground. Only then is the run won.
    for (auto end : {"lost", "won"}) {
        CHECK(rocket->position().y == ground);
        Data->apply("game.over", end);
        base.seconds(6);
    }
    CHECK(rocket->animation() == "fly");
    CHECK(rocket->position().y == doctest::Approx(ground - 500));

    auto points =
        tree().root()->add(makeScene<WeaponMountingPoints>("content/kolv/kolv5/WeaponMountingPoints"));
    // The flag picks the side and the number the place, which together form the node's name: true
    // and 2 give "2left".
    CHECK(points->getMountingPoint(false, 0)->name() == "0right");
    CHECK(points->getMountingPoint(true, 2)->name() == "2left");
}

TEST_CASE("a supplement's part on the hull shows until the supplement is used up or the Kolv falls") {
    Base base(1);
    auto shows = [](const char* sign) { return Base::kolv()->descendant<Node2D>(sign)->isVisibleInTree(); };
    auto everybodySees = [&](bool heart) {
        base.seconds(0.5);
        // The guest is looked at first and the host last, so that the host is the current machine
        // again for the changes that follow.
        for (size_t machine : {1, 0}) {
            base.on(machine);
            CHECK(shows("Heart") == heart);
        }
    };
    everybodySees(false);
    Base::set(".kolv.resurrectcharges", 1);
    everybodySees(true);
    // More than the whole health is taken away. The one charge is spent on this, so the heart goes
    // out.
    Data->changeKolvHealth(-2000, "team1");
    everybodySees(false);
    Base::set(".kolv.autorepair", true);
    CHECK(shows("Sandbags"));
    // The value for the sandbags is still true here, so they have to vanish because of the fall
    // itself.
    Base::kolv()->onGameLost();
    CHECK_FALSE(shows("Sandbags"));
}
