// A player needs no second device: a pad alone is enough to play each Tarrow, and a mouse leads through all
// menus.
#include "content/kolv/station/StationInputProcessor.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/TechPanel.h"
#include "engine/render/View.h"
#include "engine/ui/Surface.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/level/UpgradesInputProcessor.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "tests/play/Run.h"
#include "tests/play/robot/Hands.h"
#include <atomic>
#include <thread>

namespace {
// Robots and keys number the pad 1, while connectPad counts pads from 0, hence the PAD - 1 below.
constexpr int PAD = 1;

struct Evening : Run {
    using Run::Run;
    // Clicks the middle of a control: its place on the surface is turned into one in the window,
    // where the pointer moves. A control that wasn't found ends the test here.
    void click(const Control* control, MouseButton button = MOUSE_LEFT) {
        REQUIRE(control);
        View& view = View::of(control);
        Vec2 place = Surface::of(control).placeOf(control).value().toOuter(control->size() / 2);
        click(inWindow(view, place), button);
    }
    void click(Vec2 place, MouseButton button) {
        input().movePointer(place);
        for (bool pressed : {true, false}) {
            input().push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = pressed,
                          .button = button,
                          .position = place});
            // Press and release each get steps of their own, so that the game sees the button down
            // before it is up.
            steps(4);
        }
        seconds(1);
    }
    Control* control(std::string_view name) { return StageManager->currentStage->descendant<Control>(name); }
    void hold(std::string_view action, double time) {
        press(action);
        seconds(time);
        release(action);
    }
    // The last child of InputSystem counts as the processor in charge, which tells which menu has
    // the keys.
    template <class T> bool hasKeys() { return as<T>(InputSystem->getLastChild()); }
};
} // namespace

TEST_CASE("a pad alone is enough to dig, buy and fight with each Tarrow, and to return to the hall") {
    std::vector<std::thread> runs;
    // Atomic, since four threads count here; the checks wait until all have been joined.
    std::atomic<int> bought = 0, returned = 0;
    for (std::string tarrowId : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
        runs.emplace_back([&, tarrowId] {
            Run run(2);
            run.room<Input>().connectPad(PAD - 1, "Xbox");
            Robot robot(Robot::Plan::Win, PAD);
            // The robot with the first Tarrow comes from the title, through the hall.
            if (tarrowId != "tarrow1") run.startRun("regular-small", 1, tarrowId);
            run.until(4 * 60, {&robot});
            robot.stop();
            // Counts a run only if it has both bought something and noted its health after a wave.
            // The check below lets one of four miss that.
            bought += !robot.diary.purchases.empty() && !robot.diary.healthAfterWave.empty();
            // Ends the run at once by losing the Kolv; the seconds after it leave time for the
            // final screen.
            Data->apply("team1.kolv.health", 0);
            run.seconds(14);
            auto focus = [] { return Surface::of(StageManager->currentStage).focused(); };
            // Looks for the button as a player would: up to four times down, then up to four times
            // left. The focus is asked for anew each time, and none at all ends the search.
            for (int presses = 0; presses < 8 && focus() && focus()->name() != "AnotherRunButton"; ++presses)
                run.tap(presses < 4 ? "ui_down" : "ui_left", PAD), run.seconds(0.3);
            run.tap("ui_accept", PAD);
            run.seconds(3);
            returned += StageManager->isInLoadout();
        });
    for (auto& run : runs) run.join();
    CHECK(bought >= 3);
    CHECK(returned == 4);
}

TEST_CASE("a mouse is enough to choose a run, set off, buy an upgrade and leave the seat") {
    Evening evening(1);
    evening.seconds(5);
    evening.tap("ui_accept"); // refuses online services
    evening.seconds(2);
    evening.click(evening.control("NewGameButton"));
    evening.click(evening.control("SingleplayerButton"));
    evening.seconds(2);
    evening.hold("ui_down", 3); // digs down out of the pocket in which new players begin
    evening.seconds(1);
    evening.click(evening.control("relichunt"));
    evening.seconds(2);
    evening.click(evening.control("StartRunChoiceGroup"));
    evening.seconds(3);
    evening.tap("ui_accept");
    for (int patience = 20; patience > 0 && !StageManager->isInLevel(); --patience) evening.seconds(1);
    REQUIRE(StageManager->isInLevel());
    evening.seconds(5);

    Data->apply("team1.inventory.iron", 20);
    evening.hold("ui_left", 0.6);
    evening.hold("ui_down", 0.3);
    evening.tap("ui_select");
    evening.seconds(1);
    evening.tap("kolv_upgrades");
    evening.seconds(1);
    REQUIRE(evening.hasKeys<UpgradesInputProcessor>());
    TechPanel* drill = nullptr;
    // A lambda can't name itself, so it is handed itself as an argument, and needs its return type
    // written out. If no panel has the wanted techId, drill stays null and the first click fails.
    auto search = [&](auto& search, Node* node) -> void {
        if (auto panel = as<TechPanel>(node); panel && panel->techId == "player1.drill1") drill = panel;
        for (auto& child : node->children()) search(search, child.get());
    };
    search(search, StageManager->currentStage);
    for (int clicks = 0; clicks < 2; ++clicks) evening.click(drill); // the first click only selects the panel
    CHECK(holds(GameWorld->boughtUpgrades, std::string("player1.drill1")));
    evening.click(drill, MOUSE_RIGHT); // the right button leads back, even over a panel that takes clicks
    CHECK(evening.hasKeys<StationInputProcessor>());
    // The first right click led from the upgrades to the station; this one leads from there out of
    // the seat.
    evening.click({960, 200}, MOUSE_RIGHT);
    CHECK_FALSE(Tarrows->first()->isInsideStation);
}
