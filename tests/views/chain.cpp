// Input processors, and the way of an event through them.
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/render/Window.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/Stage.h"
#include "systems/input/InputSystem.h"
#include "systems/input/MouseCursorLookController.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
using Lines = std::vector<std::string>;

// Notes the calls that it gets. It only takes an event if the test wants it to.
struct Witness : InputProcessor {
    NODE(Witness, InputProcessor)
public:
    // Heads each noted line and is the key in Desk::known, so processors on one desk need
    // different labels.
    std::string label;
    // takes is what buttonEvent() returns, and stays makes canStop() refuse. Both are read at the
    // time of the call, so a test may change them after open().
    bool takes = false, stays = false;

    // Writes to the list of the current program, so userData must point to a Lines before a
    // witness gets its first call. Desk sets it first thing in its constructor.
    void say(const std::string& what) const {
        static_cast<Lines*>(Program::current->userData)->push_back(label + " " + what);
    }
    bool canStop() override { return !stays; }
    void handleStart() override { say("handleStart"); }
    void handleStop() override { say("handleStop"); }
    void becameLeaf() override { say("leaf"); }
    void notLeaf() override { say("notLeaf"); }
    void onUserTabbedOut() override { say("tabbedOut"); }
    // With true the event ends here; with false it goes on to the predecessor.
    bool buttonEvent(const InputEvent& event) override {
        say(event.pressed ? "pressed" : "released");
        return takes;
    }
};
REGISTER(Witness, c) {}

// A game with one stage whose witnesses share one list, so that a test can check the order of
// calls across processors.
struct Desk : Game {
    Lines lines;
    Stage* stage;
    // Weak, as tests stop and free processors while their labels stay in the map.
    std::map<std::string, Weak<Witness>> known;

    Desk() {
        userData = &lines;
        makeServices(*this);
        InputSystem->doInputLogging = false;
        root()->add(stage = make<Stage>());
    }
    // Hands out the lines so far and leaves the list empty. Tests also call it to drop what their
    // setup has said.
    Lines take() { return std::exchange(lines, {}); }
    // at() throws for a label that was not opened. The processor must still be alive, as the
    // reference is taken from a weak pointer.
    Witness& operator[](const std::string& label) { return *known.at(label); }
    // The witness starts in the next step, so a test can still change or stop it before that.
    // survives and handsOver are two flags turned round: survives clears stopWithPredecessor,
    // handsOver clears stopSuccessors.
    Witness& open(const std::string& label, int device = ANY_DEVICE, bool survives = false,
                  bool handsOver = false) {
        auto made = make<Witness>();
        known[label] = made;
        made->label = label;
        made->deviceId = device;
        made->stopWithPredecessor = !survives;
        made->stopSuccessors = !handsOver;
        // The signals are noted beside the overridden methods, so the cases also fix that onStart
        // comes before handleStart, and onStop before handleStop.
        made->onStart.connect(made, [made] { made->say("onStart"); });
        made->onStop.connect(made, [made] { made->say("onStop"); });
        made->integrate(stage);
        return *made;
    }
    // Gives "root" when the predecessor is no witness.
    std::string under(const std::string& label) {
        auto above = as<Witness>((*this)[label].predecessor);
        return above ? above->label : "root";
    }
};
} // namespace

// Each case starts with "tarrow" of device 1 already running. After one more step, the lines since
// the last take() must match told in their order, and then the predecessors are compared.
TEST_CASE("an input processor that ends takes those below it along, or hands them over") {
    struct Case {
        std::string_view what;
        std::function<void(Desk&)> happens;
        Lines told;
        // the processors at the end, each with the one below it
        std::vector<std::pair<std::string, std::string>> standsUnder;
    };
    const Case cases[] = {
        {"a new processor tells the old leaf first",
         [](Desk& desk) { desk.open("popup"); },
         {"tarrow notLeaf", "popup onStart", "popup handleStart", "popup leaf"},
         {{"popup", "tarrow"}}},
        {"each device has a branch of its own",
         [](Desk& desk) { desk.open("second", 2), desk.open("popup", 2), desk.open("other", 1); },
         {"second onStart", "second handleStart", "second leaf", "second notLeaf", "popup onStart",
          "popup handleStart", "popup leaf", "tarrow notLeaf", "other onStart", "other handleStart",
          "other leaf"},
         {{"second", "root"}, {"popup", "second"}, {"other", "tarrow"}}},
        {"an end takes along what was opened from it; a Tarrow moves up",
         [](Desk& desk) {
             // The chain is tarrow, popup, inner, deep. Only popup is told to stop, yet deep ends
             // too, and before it, although inner between them survives. inner then hears "leaf",
             // as nothing is below it any more.
             desk.open("popup"), desk.open("inner", 1, true), desk.open("deep");
             desk.steps(1);
             desk.take();
             desk["popup"].desintegrate();
         },
         {"deep onStop", "deep handleStop", "popup onStop", "popup handleStop", "inner leaf"},
         {{"inner", "tarrow"}}},
        {"survivors stand in one list only, also one below another",
         [](Desk& desk) {
             desk.open("popup"), desk.open("inner", 1, true), desk.open("deep", 1, true);
             desk.steps(1);
             desk["popup"].desintegrate();
             desk.steps(1);
             desk.take();
             // deep was below inner, and both outlive popup and move to tarrow. inner must have
             // let go of deep, or deep would be listed under two predecessors.
             CHECK(!desk["inner"].hasSuccessors());
         },
         {},
         {{"inner", "tarrow"}, {"deep", "tarrow"}}},
        {"a station hands over what was opened from it",
         [](Desk& desk) {
             // popup still has stopWithPredecessor set, but station has stopSuccessors cleared.
             // That is enough to spare popup, which moves to tarrow without a stop.
             desk.open("station", 1, false, true), desk.open("popup");
             desk.steps(1);
             desk.take();
             desk["station"].desintegrate();
         },
         {"station onStop", "station handleStop", "popup leaf"},
         {{"popup", "tarrow"}}},
        {"a processor that refuses to stop goes on as before",
         [](Desk& desk) {
             desk.open("popup").stays = true;
             desk.steps(1);
             desk.take();
             // canStop() returns false, so both processors must still be on the stage a step
             // later. The release then reaches popup and, as popup doesn't take it, tarrow as
             // well.
             desk["popup"].desintegrate();
             desk.steps(1);
             CHECK(desk.stage->inputs.size() == 2);
             desk.take();
             desk.release("ui_select", 1);
         },
         // the popup is the last processor again, as the new one belongs to another device
         {"popup leaf", "popup released", "tarrow released"},
         {{"popup", "tarrow"}}},
        {"a processor that is stopped before its start still tells its opener",
         [](Desk& desk) { desk.open("popup").desintegrate(); },
         {"popup onStop", "popup handleStop", "tarrow leaf"},
         {}},
        {"a processor that is freed without a stop cuts off no successor",
         [](Desk& desk) {
             desk.open("popup", 1), desk.open("deep", 1);
             desk.steps(1);
             desk.take();
             // free() skips the stop, so neither onStop nor handleStop is noted. deep was the leaf
             // before and remains it, so it hears nothing either.
             desk["popup"].free();
         },
         {},
         {{"deep", "tarrow"}}},
        {"a popup that is freed with its owner gives the keys back",
         [](Desk& desk) {
             desk.open("popup", 1);
             desk.steps(1);
             desk.take();
             desk["popup"].free();
             desk.steps(1);
         },
         {"tarrow leaf"},
         {}},
        {"all processors are cleared, but not those that start in the same frame",
         [](Desk& desk) {
             desk.open("inner", 1, true);
             desk.steps(1);
             desk.take();
             // Clearing goes from the opener down, unlike desintegrate(), and ends inner although
             // it would survive its predecessor. "new" is opened after the call in the same frame.
             // It does start, but at the root, as tarrow is gone.
             InputSystem->clearProcessors();
             desk.open("new", 1);
         },
         {"tarrow onStop", "tarrow handleStop", "inner onStop", "inner handleStop", "new onStart",
          "new handleStart", "new leaf"},
         {{"new", "root"}}},
    };
    for (auto& c : cases) {
        // A desk for each case, so that no processor or line is left over from the case before.
        Desk desk;
        desk.open("tarrow", 1, true);
        desk.steps(1);
        desk.take();
        INFO(c.what);
        c.happens(desk);
        desk.steps(1);
        CHECK(joined(desk.take(), ", ") == joined(c.told, ", "));
        for (auto& [label, above] : c.standsUnder) CHECK(desk.under(label) == above);
    }
}

TEST_CASE("an input processor can stand below a stage, but not below another processor") {
    Desk desk;
    auto& popup = desk.open("popup");
    auto stray = make<Witness>();
    stray->integrate(&popup);
    CHECK(desk.takeErrors().size() == 1);
    // The step would bring up a link that is only made when processors start.
    desk.steps(1);
    CHECK(!popup.hasSuccessors());
    // The stray joined no chain, so the test frees it itself.
    stray->free();
}

TEST_CASE("an input event goes to the global processors, then down its player's chain") {
    Desk desk;
    // pause belongs to device 1, but globalInput lets it hear device 0 too, and ahead of the
    // chain. Setting the flag after open() is early enough, as the processor starts in the next
    // step.
    desk.open("tarrow", 0), desk.open("second", 1), desk.open("popup", 1),
        desk.open("pause", 1).globalInput = true;
    desk.steps(1);
    desk.take();

    desk.press("kolv_battle", 0);
    desk.steps(1);
    CHECK(joined(desk.take(), ", ") == "pause pressed, tarrow pressed");
    // popup now ends the way of a press, so "second" above it hears none. The global processor
    // comes first and hears it anyway.
    desk["popup"].takes = true;
    desk.release("kolv_battle", 0), desk.press("kolv_battle", 1);
    desk.steps(1);
    CHECK(joined(desk.take(), ", ") ==
          "pause released, tarrow released, tarrow leaf, pause pressed, pause pressed, popup pressed");
}

TEST_CASE("while a popup opens, its player's presses are lost but releases arrive, and others play on") {
    Desk desk;
    desk.open("tarrow", 0), desk.open("second", 1);
    for (int device : {0, 1}) desk.press("ui_left", device);
    desk.steps(1);
    desk.take();

    // No step follows, so popup starts in the same step in which the events arrive. Device 1's
    // press of ui_right is missing from the result, but its release of ui_left reaches popup and
    // second, or they could take the key as still held.
    desk.open("popup", 1);
    for (int device : {0, 1}) desk.release("ui_left", device), desk.press("ui_right", device);
    desk.steps(1);
    CHECK(joined(desk.take(), ", ") ==
          "tarrow released, tarrow pressed, second notLeaf, popup onStart, "
          "popup handleStart, popup leaf, tarrow leaf, popup released, second released");
}

TEST_CASE("presses are ignored while the window is out of focus") {
    Desk desk;
    desk.open("tarrow", 0);
    desk.steps(1);
    InputSystem->registerViewport(0, nullptr);
    desk.take();
    desk.room<Window>().focusLost();
    desk.press("ui_left"), desk.release("ui_right");
    // This step must come before focusRegained(), so that both events are handled while the focus
    // is away.
    desk.steps(1);
    desk.room<Window>().focusRegained();
    desk.press("ui_up");
    desk.steps(1);
    CHECK(joined(desk.take(), ", ") == "tarrow tabbedOut, tarrow released, tarrow pressed");
}

TEST_CASE("the device that a single player used last is the one that counts") {
    Desk desk;
    desk.open("tarrow");
    desk.steps(1);
    auto stick = [&](int device, double x) {
        input().moveStick({x, 0}, device);
        desk.steps(1);
        return Options->singleplayerUseGamepad;
    };
    CHECK(!stick(1, 0.1)); // a worn stick that doesn't rest at 0
    CHECK(stick(1, 0.5));
    desk.tap("ui_select", 0);
    desk.steps(1);
    CHECK(!Options->singleplayerUseGamepad);
    // Device 2 is the pad with the id 1, as device 0 stands for keyboard and mouse. So it is the
    // loss of pad 1 that switches back below.
    desk.tap("ui_select", 2);
    desk.steps(1);
    CHECK(Options->lastGamepadDeviceId == 1);
    stick(1, 1); // only one pad counts at a time
    CHECK(Options->lastGamepadDeviceId == 1);
    input().connectPad(1, "pad"), input().disconnectPad(1);
    desk.steps(1);
    CHECK(!Options->singleplayerUseGamepad);
}

TEST_CASE("a trigger counts as pressed only beyond its dead zone") {
    Desk desk;
    InputEvent trigger{.kind = InputEvent::Kind::PadAxis, .axis = AXIS_RT, .value = 0.5};
    CHECK(InputProcessor::pressed(trigger, "kolv1_fire"));
    trigger.value = 0.1;
    CHECK(InputProcessor::released(trigger, "kolv1_fire"));
    // A held key sends repeats. They count as pressed but not as justPressed, so an action that is
    // meant to happen once doesn't run again.
    InputEvent repeated{.pressed = true, .repeat = true, .physical = Key::Space};
    CHECK(InputProcessor::pressed(repeated, "kolv1_fire"));
    CHECK(!InputProcessor::justPressed(repeated, "kolv1_fire"));
}

TEST_CASE("the crosshairs' middle is where the pointer points") {
    Desk desk;
    desk.steps(1);
    auto look = InputSystem->child<MouseCursorLookController>();
    InputSystem->changeCursor("crosshairs");
    CHECK(look->hotspot == Vec2(16.5, 27));
    // The hotspot must go back to the corner, or the ordinary cursor would point beside its tip.
    InputSystem->changeCursor("default");
    CHECK(look->hotspot == Vec2());
}

TEST_CASE("menus ignore a stick within its dead zone, and a player's name keeps only letters") {
    Desk desk;
    input().moveStick({0.6, 0});
    desk.steps(1);
    // The range beyond the dead zone is stretched: with a zone of 0.2, 0.6 becomes (0.6 - 0.2) /
    // (1 - 0.2) = 0.5. So the direction grows from 0 without a jump at the zone's edge.
    CHECK(nearly(InputSystem->getInputDirection(), {0.5, 0}));
    input().moveStick({1, 1});
    desk.steps(1);
    // (1, 1) has a length of about 1.41 and is cut to 1, so a diagonal is no faster.
    CHECK(InputSystem->getInputDirection().length() == doctest::Approx(1));
    // The digit, the hyphen and the exclamation mark go. The space between the words stays, and so
    // do letters outside ASCII.
    CHECK(InputSystem->cleanString("Jörg-3 Ж!") == "Jörg Ж");
}
