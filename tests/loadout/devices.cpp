// Friends at one machine join the hall by pressing a key, each with a view of their own.
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/LevelStartData.h"
#include "stages/landing/LandingStage.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/options/Options.h"
#include "tests/Session.h"
#include "tests/loadout/Visit.h"

// Lets pads and the keyboard join the hall and follows which Tarrow belongs to which device. A
// press of ui_accept brings in a device that has no Tarrow yet, and unplugging a pad takes its
// Tarrow away. The device ids are one higher than the pad numbers, as device 0 is the keyboard:
// disconnectPad(1) removes device 2. Joining, leaving and the filling of the start area take
// several frames, so time passes before each check.
TEST_CASE("four pads join the hall with a press each, and a fifth only once another is unplugged") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    for (int pad = 0; pad < 5; ++pad) input().connectPad(pad, "pad");
    for (int device = 1; device <= 5; ++device) {
        visit.tap("ui_accept", device);
        visit.seconds(0.3);
    }
    auto devices = [] {
        std::set<int> all;
        for (Tarrow* tarrow : Tarrows->getAll()) all.insert(tarrow->deviceId);
        return all;
    };
    // Device 5 has pressed as well, but the four places were taken.
    CHECK(devices() == std::set{1, 2, 3, 4});
    std::set<std::string> colours;
    for (Tarrow* tarrow : Tarrows->getAll()) {
        colours.insert(tarrow->colorId);
        CHECK(visit.hall()->viewports->getViewportContainer(tarrow));
    }
    // A set drops duplicates, so four entries mean that no two players share a colour.
    CHECK(colours.size() == 4);

    input().disconnectPad(1);
    visit.seconds(0.5);
    // The earlier press of device 5 isn't kept in a queue: the free place stays empty until that
    // device presses again.
    CHECK(devices() == std::set{1, 3, 4});
    visit.tap("ui_accept", 5);
    visit.seconds(0.5);
    CHECK(devices() == std::set{1, 3, 4, 5});

    // A run can't start while one player is outside the start area.
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    auto area = visit.hall()->descendant<StartRunArea>("StartRunChoiceGroup");
    Vec2 middle = area->shownArea().centre();
    // Places the players side by side: devices 1, 3 and 4 get the offsets -15, 5 and 15. Device 5
    // stays outside.
    for (Tarrow* tarrow : Tarrows->getAll())
        if (tarrow->deviceId != 5) tarrow->teleport(middle + Vec2(tarrow->deviceId * 10 - 25, 0));
    visit.seconds(3);
    // The filling is a percentage of the players inside, here 3 of 4. After another player has
    // left, 2 of 3 give about 67.
    CHECK(area->filling == doctest::Approx(75).epsilon(0.02));
    visit.tap("ui_select", 1);
    // The bar has to be caught while it shakes, so only a few frames pass after the refused press.
    visit.steps(4);
    CHECK(area->descendant<Control>("ProgressBar")->rotation() != 0); // the bar shakes
    visit.seconds(0.5);
    CHECK(StageManager->isInLoadout());
    input().disconnectPad(3); // two of three players are inside
    visit.seconds(3);
    CHECK(area->filling == doctest::Approx(67).epsilon(0.02));
    Tarrows->getLocalTarrowByDeviceId(5)->teleport(middle);
    visit.seconds(3);
    visit.tap("ui_select", 1);
    visit.seconds(1);
    CHECK(StageManager->isInLanding());
}

TEST_CASE("a lone player at a split screen is told how a friend joins, and name tags don't overlap") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    input().connectPad(0, "pad");
    auto tap = [&](int device) {
        visit.tap("ui_accept", device);
        visit.seconds(0.3);
    };
    tap(0);
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(0.3);
    auto area = visit.hall()->descendant<StartRunArea>("StartRunChoiceGroup");
    // Reads the title anew at each call, because it changes from the hint to the start text once a
    // second player has joined.
    auto title = [&] { return area->descendant<Label>("LabelTitle")->text(); };
    CHECK(title() == "loadout.hint.friend");
    tap(1);
    CHECK(title() == "loadout.secondstage.start");

    std::vector<double> heights;
    // Both Tarrows stand at the very same point, so a difference in height can come only from the
    // name tags making room for each other.
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->teleport(area->shownArea().centre());
    visit.steps(3);
    for (Tarrow* tarrow : Tarrows->getAll())
        heights.push_back(tarrow->child<Node2D>("NameTagPositioner")->globalPosition().y);
    REQUIRE(heights.size() == 2);
    CHECK(std::abs(heights[0] - heights[1]) > 5);
}

TEST_CASE("a visitor at an exhibition can use any device, and set off alone into a small mine") {
    Visit visit;
    // Has to be set before init, which decides by the build type what is unlocked.
    GameWorld->buildType = Const::EXHIBITION;
    GameWorld->init(); // unlocks only what an exhibition build offers
    // The visit has already brought in a player. Without the reset and the new entry, the hall
    // wouldn't be empty as it must be for a visitor who has yet to pick a device.
    Lobby->resetState();
    visit.enterHall();
    CHECK(Tarrows->getAll().empty());
    auto shows = [&](const char* sign) { return visit.hall()->descendant<Control>(sign)->isVisible(); };
    CHECK(shows("Both"));
    visit.tap("ui_accept");
    visit.seconds(0.5);
    CHECK(Tarrows->getAll().size() == 1);
    CHECK_FALSE(shows("Both"));
    visit.choices()->gameModeSelected("relichunt");
    CHECK(LoadoutChoices::isOpenMap("regular-small"));
    CHECK_FALSE(LoadoutChoices::isOpenMap("regular-medium"));
    CHECK(visit.hall()->startHint() == "loadout.secondstage.start");
    visit.hall()->startRun();
    visit.seconds(1);
    REQUIRE(StageManager->isInLanding());
    CHECK(as<LandingStage>(StageManager->currentStage)->levelStartData->tileData);
    // Asks once a second and stops at the first success, so the limit of 60 seconds matters only
    // if the level isn't reached.
    for (int second = 0; second < 60 && !StageManager->isInLevel(); ++second) visit.seconds(1);
    REQUIRE(StageManager->isInLevel());
    for (int second = 0; second < 90 && !StageManager->isInTitle(); ++second) visit.seconds(1);
    CHECK(StageManager->isInTitle()); // the game returns to the title, as nobody plays
}

// The guest has switched on its split screen, the host hasn't: then the host keeps a machine's last player.
TEST_CASE("a guest whose only pad is unplugged in the hall goes on with the keyboard") {
    Session session(0, {}, Files::besideProgram("kolv-tests")); // with the real hall
    session.seconds(2);
    // The function prepares the guest's own game, so the split screen is switched on there and not
    // at the host.
    size_t guest = session.join([] {
        GameWorld->init();
        Options->enableSplitScreen = true;
        input().connectPad(0, "pad");
    });
    session.seconds(4);
    auto tap = [&](int device) {
        session[guest].tap("ui_accept", device);
        session.seconds(1);
        // Selecting the guest again makes its Tarrows and input the ones that the following lines
        // reach, since running the session can leave another game selected.
        session[guest];
    };
    tap(1);
    REQUIRE(Tarrows->local.getCount() == 1);
    input().disconnectPad(0);
    session.seconds(1);
    tap(0);
    CHECK(Tarrows->getLocalTarrowByDeviceId(0));
    input().connectPad(0, "pad"); // may bring a second player, but not steer two
    tap(1);
    std::set<int> devices;
    // The insertion fails for an id that is already in the set, which would mean one device
    // steering two Tarrows.
    for (Tarrow* tarrow : Tarrows->local.getAll()) CHECK(devices.insert(tarrow->deviceId).second);
}
