// A player in a real level sits down, reads the hints, fights with the laser and gets up again.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationPopup.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

namespace {
// Plays whole scenes in a running level through key actions and checks the state they leave. The
// constructor starts the level and lets five seconds pass, so that the Kolv has landed before a
// test asks for it. A test then seats the first Tarrow with useHit and drives the popup and the
// laser with play, which waits 0.8 seconds so that a slide is over before places are compared.
struct Evening : Night {
    Evening() {
        start();
        seconds(5);
    }
    void play(std::string_view action) {
        tap(action);
        seconds(0.8);
    }
    StationPopup* popup() { return StageManager->currentStage->descendant<StationPopup>("StationPopup"); }
};
} // namespace

TEST_CASE("a player sits down, fights and gets up, and always sees which key leads on") {
    Evening evening;
    Kolv* kolv = Level->getKolv("team1");
    REQUIRE(kolv);
    REQUIRE(kolv->getWeapons().size() == 1);
    auto laser = as<LaserWeapon>(kolv->getWeapons()[0]);
    REQUIRE(laser);

    kolv->stations[0]->useHit(Tarrows->first());
    evening.seconds(0.5);
    auto popup = evening.popup();
    REQUIRE(popup);
    // Distance from the parent's bottom edge to the popup's: 0 when it stands fully in view on
    // that edge, its own height when it has just slid out below.
    auto place = [&] {
        return popup->position().y + popup->size().y - as<Control>(popup->parent())->size().y;
    };
    CHECK(popup->isIn);
    CHECK(place() == 0);
    auto glyph = popup->descendant<Action>("kolv_battle");
    std::string key = glyph->picture()->path();
    Options->setUseGamepad(true, 0);
    CHECK(glyph->picture()->path() != key);
    Options->setUseGamepad(false);

    evening.play("kolv_battle");
    CHECK(place() == popup->size().y);
    CHECK(laser->inputReady);
    evening.press("kolv1_fire");
    evening.steps(3);
    CHECK(laser->firing);
    evening.release("kolv1_fire");

    // doctest runs the case again from its top for each subcase, so both ways out start from a
    // fighting player and meet in the checks at the end.
    SUBCASE("the player gets up with the cancel key") {
        evening.play("ui_cancel");
        CHECK(place() == 0);
        evening.play("ui_cancel");
    }
    SUBCASE("the player is thrown out during the fight") {
        kolv->stations[0]->forceTarrowExit();
        evening.seconds(0.8);
    }
    CHECK(!laser->started);
    CHECK(!Tarrows->first()->isInsideStation);
    CHECK(!evening.popup());
}

TEST_CASE("the laser kills a walker before it reaches the Kolv") {
    Evening evening;
    Kolv* kolv = Level->getKolv("team1");
    Data->apply("team1.laser.aimline", true);
    kolv->stations[0]->useHit(Tarrows->first());
    evening.seconds(0.5);
    evening.play("kolv_battle");
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    // Weak, because the walker's node can go away once it dies, and the loop below still asks for
    // it.
    Weak<Monster> walker = tree().first<Monster>("team1-monster");
    REQUIRE(walker);
    evening.press("ui_left"); // turns the laser down to the ground
    evening.press("kolv1_fire");
    for (int patience = 60; patience > 0 && walker && walker->alive(); --patience) evening.seconds(1);
    CHECK(!(walker && walker->alive()));
    // A dead walker alone would not show that it died in time; zero damage does.
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["walker"] == 0);
    evening.play("ui_cancel");
    evening.play("ui_cancel");
}
