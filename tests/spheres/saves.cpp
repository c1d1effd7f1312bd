// Spheres and bundles in a saved run.
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "engine/scene/Scene.h"
#include "tests/spheres/Range.h"

TEST_CASE("a sphere in flight is saved, unless it is vanishing or its player is missing") {
    Range range;
    Pinball* sphere = range.shoot({1, 0});
    range.seconds(0.5);
    // Must be taken before destroy(), after which the sphere no longer counts as saveable.
    Dict saved = sphere->serialize();
    Vec2 place = sphere->globalPosition(), speed = sphere->velocity();
    double life = sphere->lifeTime;
    CHECK(sphere->isIn("saveable"));
    sphere->destroy();
    // The sphere leaves the group at once, while its node may take up to two seconds more to go.
    CHECK(!sphere->isIn("saveable"));
    range.seconds(2);
    CHECK(!range.trial->child<Pinball>());

    auto restored = makeScene<Pinball>(Pinball::SCENE);
    // The test places the sphere itself and adds it to the scene before deserialize() fills in the
    // rest.
    restored->setPosition(place);
    range.trial->add(restored);
    restored->deserialize(saved);
    range.steps(1);
    CHECK(restored->velocity() == speed);
    // One step has passed since loading, so the life is shorter by one STEP.
    CHECK(restored->lifeTime == doctest::Approx(life - STEP));
    // Loading also has to list the sphere with its Tarrow again.
    CHECK(spheresOf(*range.tarrow).size() == 1);

    saved.set("playerId", "player7");
    auto lost = range.trial->add(makeScene<Pinball>(Pinball::SCENE));
    // A plain pointer would dangle once the sphere frees itself; this one turns empty.
    Weak<Pinball> alive = lost;
    lost->deserialize(saved);
    range.steps(2);
    CHECK(!alive);
}

TEST_CASE("a saved sphere shooter keeps its spheres and its recharging times") {
    Range range;
    // Three different numbers, so that fields swapped in the save would be noticed.
    range.tarrow->remainingSpheres = 3;
    range.tarrow->currentSphereReload = 4;
    range.tarrow->ballActionCooldown = 5;
    Dict saved = range.tarrow->serialize();
    // Cleared first, so the values checked below can only come from the save.
    range.tarrow->remainingSpheres = 0, range.tarrow->currentSphereReload = 0,
    range.tarrow->ballActionCooldown = 0;
    range.tarrow->deserialize(saved);
    CHECK(range.tarrow->remainingSpheres == 3);
    CHECK(range.tarrow->currentSphereReload == 4);
    CHECK(range.tarrow->ballActionCooldown == 5);
}

TEST_CASE("a saved bundle is loaded with its members") {
    Range range;
    std::vector<Carryable*> loads;
    for (int i = 0; i < 3; ++i) {
        loads.push_back(spawn("iron", range.at() + Vec2(i * 4, 5)));
        range.steps(1);
        range.tarrow->attachCarry(loads.back());
    }
    range.fly({1, 0});
    range.tarrow->ballHit();
    range.seconds(1);
    auto bundle = as<Bundle>(Level->drops->bundles.begin()->second);
    REQUIRE(bundle);
    Dict saved = bundle->serialize();
    // Frees the bundle but not its ore, which the restored bundle has to find again.
    bundle->freeNow();
    auto restored = as<Bundle>(makeScene("content/tarrow/tarrow2/Bundle"));
    Level->drops->add(restored);
    restored->deserialize(saved);
    range.seconds(0.5);
    // Compares pointers: the members must be the very same pieces, in the order in which they were
    // attached.
    CHECK(restored->members() == loads);
    CHECK(restored->direction == Vec2(1, 0));
}

TEST_CASE("a saved disc and a saved implosion go on for their remaining time") {
    Range range;
    range.tarrow->putReflectArea(range.at(), 7);
    range.seconds(1);
    Dict disc = range.tarrow->ballReflectArea->serialize();
    // The first disc is gone before the second is loaded, so the Tarrow can point to the restored
    // one only if loading connected them.
    range.tarrow->ballReflectArea->freeNow();
    auto restored = range.trial->add(makeScene<BallReflectArea>(BallReflectArea::SCENE));
    restored->deserialize(disc);
    range.steps(1);
    CHECK(range.tarrow->ballReflectArea == restored);
    CHECK(restored->lifetime == doctest::Approx(6).epsilon(0.01));

    range.set("explodespheresradius", 1.8);
    auto implosion = range.trial->add(makeScene<Explode>(Explode::SCENE));
    implosion->playerId = "player1";
    // Saved after 5 seconds. The restored implosion still exists at 5 + 1.9 = 6.9 seconds and is
    // gone at 7.1; one that began anew would outlive both checks.
    range.seconds(5);
    Dict saved = implosion->serialize();
    implosion->freeNow();
    Weak<Explode> again = range.trial->add(makeScene<Explode>(Explode::SCENE));
    again->deserialize(saved);
    range.seconds(1.9);
    CHECK(again);
    range.seconds(0.2);
    CHECK(!again);
}
