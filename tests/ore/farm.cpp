// Mushroom farms: one player gets the spore, the next one grows after a while, and its eater sees more.
#include "content/gadgets/mushroomfarm/MushroomEffectOverlay.h"
#include "content/gadgets/mushroomfarm/MushroomStation.h"
#include "content/shared/Carryable.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/View.h"
#include "tests/gadgets/Found.h"

// Checks mushrooms from the picking to the effect on the eater. The first two tests pick one and
// measure the time until the next is there, with a wait that ends shortly before the expected
// moment and another that ends shortly after it. The last test needs no farm: it sets the buff in
// the data and watches the overlays of two players.
TEST_CASE("when two players pick a mushroom in one step, one gets its spore, and the next takes 48 s") {
    Found farm("mushroomfarm", 1);
    // Both picks happen before a step is run, so both machines still see a mushroom. The player of
    // machine 0 must get the one spore.
    for (size_t i : {0, 1}) farm.at<MushroomStation>(i)->useHit(Crew::tarrow(i));
    farm.steps(10);
    for (size_t i : {0, 1}) {
        CHECK_FALSE(farm.at<MushroomStation>(i)->hasMushroom);
        REQUIRE(Level->drops->getAllDrops().size() == 1);
        CHECK(Level->drops->getAllDrops().begin()->second->isCarriedBy(Crew::tarrow(0)));
    }
    farm.seconds(47);
    CHECK_FALSE(farm.at<MushroomStation>(0)->hasMushroom);
    farm.seconds(1.5);
    for (size_t i : {0, 1}) CHECK(farm.at<MushroomStation>(i)->hasMushroom);

    // The comma makes machine 1 current before its count of refused messages is read.
    auto refused = (farm.on(1), net().refused);
    int client = farm.id(1);
    Call(farm.at<MushroomStation>(0)->child<StateSynchronizer>(), "_remote_set_full_sync_data",
         {Network->tickCount, Bytes{0}})
        .to(client); // a damaged state must change nothing
    farm.steps(3);
    CHECK(farm.at<MushroomStation>(1)->hasMushroom);
    CHECK(net().refused == refused + 1);
}

TEST_CASE("the upgrade for growth also speeds up a mushroom that is growing already") {
    Found farm("mushroomfarm");
    auto station = farm.at<MushroomStation>(0);
    station->useHit(Crew::tarrow(0));
    farm.seconds(24); // half of the time that a mushroom grows
    GameWorld->addUpgrade("mushroomfarmgrowth", "team1");
    // The upgrade comes after 24 s, so these waits end at 39 s and 40.5 s. Without it the mushroom
    // would need 48 s. If the growth already done were sped up as well, it would be there before
    // 39 s.
    farm.seconds(15);
    CHECK_FALSE(station->hasMushroom);
    farm.seconds(1.5);
    CHECK(station->hasMushroom);
}

TEST_CASE("only the player who ate a mushroom sees its effect") {
    Crew crew;
    std::vector<MushroomEffectOverlay*> overlays;
    for (std::string player : {"player1", "player2"}) {
        auto view = tree().root()->add(make<View>());
        // The two views differ in this mark alone, which tells whose effect belongs on which
        // overlay.
        view->setMark("playerId", player);
        overlays.push_back(view->add(make<MushroomEffectOverlay>()));
        overlays.back()->hide();
    }
    Data->apply("player2.tarrow.highbuff", 2);
    crew.seconds(1);
    // The intensity climbs by about 1 per second and stops at the buff's value of 2. Going back to
    // 0 takes as long, hence the wait of 2.1 s further down.
    CHECK(overlays[1]->currentIntensity == doctest::Approx(1).epsilon(0.05));
    crew.seconds(1.1);
    CHECK(overlays[1]->currentIntensity == 2);
    CHECK(overlays[1]->isVisible());
    CHECK_FALSE(overlays[0]->isVisible());
    Data->apply("player2.tarrow.highbuff", 0);
    crew.seconds(2.1);
    CHECK_FALSE(overlays[1]->isVisible());
}
