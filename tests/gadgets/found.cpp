// Gadgets that players find, and what each does in a run.
#include "tests/gadgets/Found.h"
#include "content/gadgets/autocannon/AutoCannon.h"
#include "content/gadgets/chainsaw/Chainsaw.h"
#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/kolvarmor/KolvArmor.h"
#include "content/gadgets/shield/ShieldBattery.h"
#include "tests/kolv/Prey.h"

REGISTER(Prey, c) {}

TEST_CASE("a condenser stops when it is full, and any player can take its water, on all machines") {
    Found cellar("condenser", 1);
    // Making one unit takes 0.9 of the time between waves. The waits below add a second, so that
    // they don't end right at the limit.
    double cycle = GameWorld->getTimeBetweenWaves("team1") * 0.9;
    cellar.seconds(cycle + 1);
    for (size_t i : {0, 1}) CHECK(cellar.at<Condenser>(i)->resourceCount == 1); // full with one unit
    // The press happens on the client's machine, but the drop and the empty condensers have to
    // show on machine 0 as well.
    CHECK(cellar.at<Condenser>(1)->useHit(Crew::tarrow(1)));
    cellar.steps(5);
    CHECK(cellar.waterDrops() == 1);
    for (size_t i : {0, 1}) CHECK(cellar.at<Condenser>(i)->resourceCount == 0);
    // Taking the unit starts a new cycle: halfway through, the client sees it producing, and after
    // the other half and a second there is one unit again.
    cellar.seconds(cycle / 2);
    CHECK(cellar.at<Condenser>(1)->producing);
    cellar.seconds(cycle / 2 + 1);
    for (size_t i : {0, 1}) CHECK(cellar.at<Condenser>(i)->resourceCount == 1);

    cellar.on(0);
    // With autocollect the finished unit goes into the inventory without a press. The water starts
    // at 0, so the 1 below is that unit.
    Base::set(".inventory.water", 0), Base::set(".condenser.autocollect", true);
    cellar.seconds(1.5);
    CHECK(Base::get(".inventory.water") == 1);
    CHECK(cellar.at<Condenser>(1)->resourceCount == 0);
}

// The time already spent counts in full: 0.5 + 0.2 = 0.7 of a wave is more than the new 0.65, but
// less than the old 0.9. If only the finished share were kept, 0.5 / 0.9 + 0.2 / 0.65 would be
// about 0.86, and the unit would not be ready.
TEST_CASE("a faster condenser also speeds up the water that it is already making") {
    Found cellar("condenser");
    double wave = GameWorld->getTimeBetweenWaves("team1");
    auto condenser = cellar.at<Condenser>(0);
    condenser->resourceCount = 0;
    cellar.seconds(wave * 0.5);
    GameWorld->addUpgrade("condenserspeed", "team1"); // takes 0.65 of the time between waves instead of 0.9
    cellar.seconds(wave * 0.2);
    CHECK(condenser->resourceCount == 1);
}

TEST_CASE("a condenser can overcharge the shield, orchard or drone yard without using the team's water") {
    // Each pair holds a gadget and its key for the strength of the overcharge, which has another
    // name for each of them.
    for (auto [gadget, strength] : {std::pair<std::string, std::string>{"shield", "overchargestrength"},
                                    {"orchard", "overchargeabilitystrength"},
                                    {"droneyard", "overchargebattledronecount"}}) {
        CAPTURE(gadget);
        Found cellar("condenser");
        GameWorld->addUpgrade(gadget, "team1");
        // With no water in the inventory, the overcharge can't be paid from there, and the last
        // check shows that the amount hasn't changed.
        Base::set(".inventory.water", 0), Base::set("." + gadget + "." + strength, 0.5);
        Base::set(".condenser.autoovercharge", true);
        cellar.steps(3);
        CHECK(bool(Data->ofOr("team1", "." + gadget + ".overcharged", false)));
        CHECK(Base::get(".inventory.water") == 0);
    }
}

TEST_CASE("the armour sends out one pulse after enough damage, and then starts anew") {
    Found hull("kolvarmor", 1);
    // Damage is dealt by lowering the health value. The armour notices the loss during the two
    // steps that follow.
    auto hurt = [&](double damage) {
        hull.on(0);
        Base::set(".kolv.health", Base::get(".kolv.health") - damage);
        hull.steps(2);
    };
    hurt(150);
    CHECK(hull.at<KolvArmor>(0)->damageReceived == 150);
    hurt(60);
    // 150 was not enough, but 150 + 60 = 210 starts the pulse. A negative damageReceived marks the
    // time in which the pulse runs.
    CHECK(hull.at<KolvArmor>(0)->damageReceived < 0);
    CHECK(hull.at<KolvArmor>(1)->isPulsing());
    hurt(300); // damage during a pulse must not start another one
    hull.seconds(4);
    // If the 300 had been counted, the sum would not be 0 here, and a second pulse could have
    // begun.
    CHECK(hull.at<KolvArmor>(0)->damageReceived == 0);
    CHECK_FALSE(hull.at<KolvArmor>(1)->isPulsing());
}

TEST_CASE("the auto cannon and the chainsaw fight only while a player is seated, unless they are upgraded") {
    struct Case {
        const char* id;
        Vec2 foe;
    };
    // Each weapon gets a foe on the left and one on the right, so that a weapon that serves only
    // one side fails.
    for (auto [id, place] : {Case{"autocannon", {-260, -90}}, Case{"autocannon", {260, -90}},
                             Case{"chainsaw", {-84, -30}}, Case{"chainsaw", {84, -30}}}) {
        INFO(id << " against " << place.x);
        Found hull(id);
        Prey* foe = put(place, 12, "team1-monster");
        foe->join("monster");
        Base::set(".monsters.wavepresent", true);
        hull.seconds(2);
        // A wave is present and the foe is in place, so the empty seat is what keeps the weapon
        // still.
        CHECK(foe->hits == 0);
        hull.sitDown(0);
        hull.seconds(18); // a saw may first go the other way
        CHECK(foe->hits > 2);
        CHECK(foe->hurt >= 18);
        Crew::station()->exitStation();
        hull.seconds(4); // until shots in the air have landed
        int before = foe->hits;
        hull.seconds(3);
        CHECK(foe->hits == before);
        // Nobody sits down again, so new hits after this can only come from the upgrade.
        Base::set("." + std::string(id) + ".autonomy", true);
        hull.seconds(18);
        CHECK(foe->hits > before);
    }
}

TEST_CASE("the auto cannon prefers neither side if monsters are equally near") {
    Found hull("autocannon");
    // Half the length of the cupola puts the cannon in the middle, so that the monsters at -260
    // and 260 are equally far away.
    hull.at<AutoCannon>(0)->deserialize({{"probeOffset", Base::kolv()->getCupolaLength() / 2}});
    hull.steps(2);
    std::map<bool, int> chosen;
    for (double x : {-260, 260}) put({x, -90}, 12, "team1-monster");
    // The key is true for the monster on the left. A fair choice gives about 30 of 60 to each side
    // with a deviation of about 4, so fewer than 16 on one side is very unlikely by chance.
    for (int i = 0; i < 60; ++i)
        ++chosen[hull.at<AutoCannon>(0)->nearest(&Hittable::canBeHit)->getCenter().x < 0];
    CHECK(chosen[true] > 15);
    CHECK(chosen[false] > 15);
}

TEST_CASE("two chainsaws keep to their own halves of the hull") {
    Found hull("chainsaw");
    Base::set(".monsters.wavepresent", true), Base::set(".chainsaw.doublechainsaw", true);
    hull.sitDown(0);
    double middle = Base::kolv()->globalPosition().x;
    // The places are checked every half second for 10 seconds, so that a saw that crosses the
    // middle on its way is noticed, too.
    for (int i = 0; i < 20; ++i) {
        hull.seconds(0.5);
        std::vector<double> places;
        // The saws are taken in the order of the path's children, so the checks below also need
        // the left one to come first.
        for (auto& node : Base::kolv()->descendant("CupolaPath")->children())
            if (auto saw = as<Chainsaw>(node.get())) places.push_back(saw->globalPosition().x - middle);
        // This has to stop the test if it fails, as the next lines read both places.
        REQUIRE(places.size() == 2);
        CHECK(places[0] < 0);
        CHECK(places[1] > 0);
    }
}
