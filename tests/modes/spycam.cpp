// The periscope shows the other team's Kolv to the player who uses it, and lets the player go again.
#include "content/kolv/spycam/SpyCam.h"
#include "content/hud/HealthMeter.h"
#include "content/hud/Hud.h"
#include "content/hud/Inventory.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/spycam/SpyCamInventoryPopup.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "game/Tarrows.h"
#include "tests/modes/Arena.h"

namespace {
// An arena whose player already stands at team1's periscope. With one team it plays relichunt,
// where there is no other Kolv to look at.
struct Spy : Arena {
    explicit Spy(int teams)
        : Arena({.mode = teams == 2 ? "versus" : "relichunt",
                 .config = config(teams),
                 .teams = teams,
                 .seats = 1}) {
        Data->apply("team1.versus.spycam", true);
        tarrow = Tarrows->first();
        // The next line uses the seat's position, so the child must be there as soon as the flag
        // is set, without a step in between.
        seat = Level->getKolv("team1")->child<SpyCam>("SpyCam");
        tarrow->teleport(seat->globalPosition());
        seconds(1);
        (*this)[0];
    }
    // Static because it is called for the base class's arguments, before the members of Spy exist.
    static Dict config(int teams) {
        return teams == 2 ? Dict{{Const::MODE_CONFIG_VERSUS_WINCONDITION, Value(std::string("deathmatch"))}}
                          : Dict();
    }
    // Looks the camera up anew on each call. The tests compare x alone, since a look at the other
    // Kolv shows as a move of more than 300 to the right.
    double camera() { return Level->viewports->getViewportContainer(tarrow)->getCam()->globalPosition().x; }
    // Finds a second Hud beside the canvas's own one. A Hud that is dying may still be among the
    // children, so it is skipped, and null means that none is shown.
    Hud* otherHud() {
        auto canvas = Level->viewports->getViewportContainer(tarrow)->getPlayerUICanvas();
        for (auto& node : canvas->child("AreaLimiter")->children())
            if (auto hud = as<Hud>(node.get()); hud && hud != canvas->getHud() && !hud->isDying()) return hud;
        return nullptr;
    }
    Tarrow* tarrow;
    SpyCam* seat;
};
} // namespace

TEST_CASE("the periscope shows the other Kolv and its health, and its stock only with the upgrade") {
    for (bool hasInventory : {false, true}) {
        Spy spy(2);
        Data->apply("team1.versus.spyinventory", hasInventory);
        Data->apply("team2.kolv.health", 321);
        double home = spy.camera();
        REQUIRE(spy.seat->useHit(spy.tarrow));
        CHECK(!spy.seat->canFocusUse(spy.tarrow));
        // The view travels first: after 1.2 seconds it is far away, but the other Hud is still
        // transparent. After 2.4 seconds the Hud is opaque.
        spy.seconds(1.2);
        CHECK(spy.camera() - home > 300);
        REQUIRE(spy.otherHud());
        CHECK(spy.otherHud()->opacity() == 0);
        spy.seconds(1.2);
        CHECK(spy.otherHud()->opacity() == 1);
        CHECK(spy.otherHud()->teamId == "team2");
        CHECK(bool(spy.otherHud()->descendant<HealthMeter>("HealthMeter")) == true);
        CHECK(bool(spy.otherHud()->descendant<Inventory>("Inventory")) == hasInventory);
        spy[0].tap("ui_cancel");
        spy.seconds(1.7);
        // The camera needn't return to the exact spot, but 60 is far less than the 300 that it
        // went away.
        CHECK(std::abs(spy.camera() - home) < 60);
        CHECK(!spy.otherHud());
        CHECK(!spy.tarrow->isInsideStation);
        CHECK(spy.seat->canFocusUse(spy.tarrow));
    }
}

TEST_CASE("a player can use the periscope by keys alone, and keeps the load in tow") {
    Spy spy(2);
    spy.tarrow->teleport(Level->getKolv("team1")->getTarrowPosition());
    spy.seconds(1);
    // Presses a key for some seconds of play, so that walking and picking up take the same path as
    // a player's input.
    auto hold = [&](const char* key, double time) {
        spy[0].press(key), spy.seconds(time), spy[0].release(key);
    };
    hold("ui_down", 1);
    // The iron appears where the player stands after the walk down, so the pickup key can reach it
    // without aiming.
    Level->drops->networkSpawn({.type = "iron", .position = spy.tarrow->globalPosition()});
    hold("tarrow1_pickup", 0.6);
    REQUIRE(spy.tarrow->carriedCarryables.size() == 1);
    hold("ui_right", 1);
    // Read after the walk, so that the walk itself doesn't count as a move of the view.
    double home = spy.camera();
    spy[0].tap("ui_select");
    spy.seconds(1.1);
    CHECK(spy.seat->getTarrowInStation() == spy.tarrow);
    CHECK(spy.camera() - home > 300);
    spy[0].tap("ui_cancel");
    spy.seconds(1.6);
    CHECK(std::abs(spy.camera() - home) < 60);
    CHECK(!spy.seat->getTarrowInStation());
    CHECK(spy.tarrow->carriedCarryables.size() == 1);
}

TEST_CASE("a player can leave the periscope at once, and a player who vanishes frees the seat") {
    Spy spy(2);
    double home = spy.camera();
    REQUIRE(spy.seat->useHit(spy.tarrow));
    // Six steps are a tenth of a second, so the cancel comes while the view is still on its way.
    spy.steps(6);
    spy[0].tap("ui_cancel");
    spy.seconds(1.8);
    CHECK(std::abs(spy.camera() - home) < 60);
    REQUIRE(spy.seat->useHit(spy.tarrow));
    spy.seconds(0.5);
    // The registry has to forget the tarrow before it is freed. From here on the pointer in Spy is
    // dead, so only the seat may be asked.
    Tarrows->unregisterTarrow(spy.tarrow);
    spy.tarrow->free();
    spy.seconds(1);
    CHECK(!spy.seat->getTarrowInStation());
}

TEST_CASE("the periscope can't be used when there is no other team") {
    Spy spy(1);
    CHECK(!spy.seat->useHit(spy.tarrow));
}

TEST_CASE("the periscope's panel shows the other team's stock and health after a short delay") {
    Spy spy(2);
    Data->apply("team2.kolv.maxhealth", 1600), Data->apply("team2.kolv.health", 800);
    auto canvas = Level->viewports->getViewportContainer(spy.tarrow)->getPlayerUICanvas();
    // The weak handle turns false once the popup is destroyed, which is how the end of this test
    // sees that moving out also removes it.
    Weak<SpyCamInventoryPopup> popup =
        canvas->add(makeScene<SpyCamInventoryPopup>("content/kolv/spycam/spy_cam_inventory_popup"));
    popup->setTeam("team2");
    popup->moveIn();
    // The two checks enclose the delay: nothing is visible after 1.9 seconds, and everything is
    // after 2.3.
    spy.seconds(1.9);
    CHECK(popup->opacity() == 0);
    spy.seconds(0.4);
    CHECK(popup->opacity() == 1);
    CHECK(popup->child<Control>("HealthMeter")->size().x > popup->child<Control>("Inventory")->size().x);
    popup->moveOut(true);
    spy.seconds(0.4);
    CHECK(popup);
    spy.seconds(0.3);
    CHECK(!popup);
}
