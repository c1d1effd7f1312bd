// One of several players at a screen leaves. The views of the others move up, with all that is open in them.
#include "content/hud/HealthMeter.h"
#include "content/hud/Hud.h"
#include "content/hud/Inventory.h"
#include "content/hud/wavemeter/WaveMeter.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/techtree/TechTreePopup.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "engine/ui/Surface.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "tests/level/Night.h"

namespace {
// Starts a split-screen run with one player per device, lets one of them leave and looks at what
// the others still have on their screens. The players must be in the Lobby before the run starts,
// and whatever should survive has to be open before leave is called. Views are found anew through
// the device number each time, because a view can change its place and size when somebody goes.
// The last test starts a Night for two instead and borrows only the lookup of views.
struct Party : Night {
    explicit Party(int players) {
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(device);
        start();
        seconds(3);
    }
    void leave(int device) {
        // The count is taken while the leaver is still among the local players, so it is 3 when
        // one of three goes.
        Lobby->remove(device, int(Tarrows->local.getCount()));
        seconds(0.5);
    }
    static ViewportContainer* viewOf(int device) {
        return Level->viewports->getViewportContainer(Tarrows->getLocalTarrowByDeviceId(device));
    }
    // an element of the HUD in the corner of a player's view
    template <class T> static T* element(int device) {
        // Gives the first element of the wanted type in this view, or null. Callers use the result
        // unchecked, so the element must have been added to the HUD before.
        for (auto each : viewOf(device)->getPlayerUICanvas()->getHud()->elements())
            if (T* found = as<T>(each)) return found;
        return nullptr;
    }
    static Node* openTree(int device) {
        return viewOf(device)->getPlayerUICanvas()->descendant("TechTreePopup");
    }
    void sitDown(int device) {
        // Hits the first station in the player's name, which spares the walk there. The Kolv must
        // have at least one station.
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->getLocalTarrowByDeviceId(device));
        seconds(1);
    }
    void buy(int device) {
        sitDown(device);
        tap("kolv_upgrades", device);
        seconds(1);
        REQUIRE(openTree(device));
    }
};
} // namespace

TEST_CASE("the HUD stays up to date when a player's view moves to another row") {
    Party party(3);
    // The counters and the health meter are upgrades and have to be in the HUD before the player
    // leaves, as the test is about elements that move along.
    for (auto meter : {"kolvresourcecounters", "kolvhealthmeter"}) GameWorld->addUpgrade(meter, "team1");
    party.seconds(0.2);
    party.leave(0);
    // Two rounds with different values catch a display that is refreshed once by the move and then
    // stands still. Iron goes 55, 110 and the wave counter 9, 8.
    for (int change : {1, 2}) {
        Data->apply("team1.inventory.iron", 55 * change);
        Data->apply("team1.kolv.health", 200 * change);
        Data->apply("team1.run.durationcycles", 10);
        Data->apply("team1.monsters.cycle", change);
        party.seconds(0.5);
        for (int device : {1, 2}) {
            CAPTURE(device);
            CHECK(party.element<Inventory>(device)->counts()[0] == 55 * change);
            auto& bars = party.element<HealthMeter>(device)->bars();
            // The bar is measured against its own length, so the size of the view doesn't matter.
            CHECK(bars.health / bars.length ==
                  doctest::Approx(200 * change / Data->real("team1.kolv.maxhealth")));
            CHECK(party.element<WaveMeter>(device)->shownCounter() == 10 - change);
        }
    }
}

TEST_CASE("a player in the upgrade tree can go on buying when another player leaves") {
    struct Case {
        int players, buyer, leaver;
    };
    // The leaver sits before the buyer in some cases and behind in the last, where the buyer's
    // view keeps its place in the order but still changes its size.
    for (auto [players, buyer, leaver] : {Case{2, 1, 0}, {3, 2, 1}, {3, 2, 0}, {3, 1, 0}, {2, 0, 1}}) {
        CAPTURE(players);
        CAPTURE(buyer);
        CAPTURE(leaver);
        Party party(players);
        party.buy(buyer);
        party.leave(leaver);
        REQUIRE(party.openTree(buyer));
        Surface& surface = Surface::of(party.viewOf(buyer)->getUISubViewport());
        // Read after the leaving, so the focus must have survived it. Later the pointer is only
        // compared.
        Control* before = surface.focused();
        REQUIRE(before);
        // the upgrade tree must fill the view, whose size has changed
        auto canvas = party.viewOf(buyer)->getPlayerUICanvas();
        auto tree = as<Control>(party.openTree(buyer)), keys = canvas->descendant<Control>("StationPopup");
        double edge = canvas->areaLimiter->size().y;
        // With an edge of 1000 the tree must be taller than 960, and one of 970 has to begin at 30
        // to end on the edge.
        CHECK(tree->size().y > edge * 0.96);
        CHECK(tree->position().y + tree->size().y == doctest::Approx(edge));
        // While the tree is open, the keys of the seat wait beyond the lower edge, out of view.
        CHECK(keys->position().y >= edge);
        // A moved focus proves that the buyer's input still reaches the tree.
        party.tap("ui_down", buyer);
        party.seconds(0.2);
        CHECK(surface.focused() != before);
        party.tap("ui_cancel", buyer); // back to the seat, then out of it
        party.seconds(1);
        CHECK_FALSE(party.openTree(buyer));
        party.tap("ui_cancel", buyer);
        party.seconds(1);
        CHECK_FALSE(Tarrows->getLocalTarrowByDeviceId(buyer)->isInsideStation);
    }
}

TEST_CASE("the keys of the seat stay on the sitting player's screen when another player leaves") {
    Party party(2);
    party.sitDown(1);
    // Here the player only sits, with no tree open.
    party.leave(0);
    CHECK(party.viewOf(1)->getPlayerUICanvas()->descendant("StationPopup"));
}

TEST_CASE("the remaining player is still offered hints when the first one leaves") {
    Night night;
    GameWorld->resetTutorials();
    night.startForTwo();
    // Asks for the first Tarrow at each call, so after the leaving it looks at the view of the
    // player who remains.
    auto isOffered = [] {
        return Party::viewOf(Tarrows->first()->deviceId)->getPlayerUICanvas()->descendant("StationTutorial");
    };
    REQUIRE(isOffered());
    // As in leave, the 2 counts the leaver too.
    Lobby->remove(0, 2);
    night.seconds(1);
    CHECK(isOffered());
    GameWorld->resetTutorials();
}
