// The way from a key to the Tarrow's action.
#include "content/tarrow/Disabler.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/tarrow/tarrow2/Tarrow2Controls.h"
#include "content/tarrow/tarrow3/Tarrow3Controls.h"
#include "content/tarrow/tarrow4/Tarrow4Controls.h"
#include "engine/render/Window.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/Stage.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
// A Tarrow that notes the calls it gets, and when.
struct Puppet : Tarrow, Tarrow2Controls, Tarrow3Controls, Tarrow4Controls {
    // The overrides note their name first and then return a flag that a test can set, which
    // decides whether the key's next action gets its turn. The empty ones stay silent so that the
    // expected lists name only what matters.
    NODE(Puppet, Tarrow)
public:
    std::vector<std::pair<std::string, double>> told;
    bool usable = false, takesHolds = false, held = false;
    Weak<Node> rock;

    void say(const std::string& what) {
        told.emplace_back(what, double(Program::current->milliseconds()) / 1000);
    }
    bool useHit() override { return say("useHit"), usable; }
    bool useHold() override { return say("useHold"), takesHolds; }
    bool pickupHit() override { return say("pickupHit"), true; }
    bool pickupHold() override { return say("pickupHold"), true; }
    void pickupHoldStopped() override { say("pickupHoldStopped"); }
    bool dropHit() override { return say("dropHit"), true; }
    bool dropHold() override { return say("dropHold"), true; }

    void ballHit() override { say("ballHit"); }
    void ballHold() override { say("ballHold"); }
    void ballRelease() override { say("ballRelease"); }
    void collectHit() override { say("collectHit"); }
    void collectHold() override { say("collectHold"); }
    void collectRelease() override { say("collectRelease"); }
    bool wasHolding() const override { return held; }

    void throwHook() override { say("throwHook"); }
    void releaseHookInput() override {}
    void enableHookDetach() override {}
    void disableHookDetach() override {}
    void onThrowPressed() override {}
    void throwShuriken() override { say("throwShuriken"); }
    void startAutoShoot() override { say("startAutoShoot"); }
    bool deploySingleCarrier() override { return say("deploySingleCarrier"), false; }
    // Shares its flag with useHit, so something in focus is also something that can be used.
    bool hasMeaningfulFocus() const override { return usable; }

    void networkStartMining(Vec2 way) override {
        say("networkStartMining");
        // The input processor needs to see that mining is under way, so the puppet keeps this
        // state as a real Tarrow would.
        isMiningMode = true;
        currentMiningDirection = way;
    }
    void networkStopMining() override { say("networkStopMining"), isMiningMode = false; }
    void networkStartHolePunch() override { say("networkStartHolePunch"); }
    void networkStopHolePunch() override { say("networkStopHolePunch"); }
    // Gives the same answer for all directions: null means open space until a test sets a rock.
    Node* getTileInDirectionForStart(Vec2) const override { return rock; }
};
REGISTER(Puppet, c) {}

struct Captor : Node, Disabler {
    NODE(Captor, Node)
public:
    int asked = 0;
    void tarrowWantsToAbort(Tarrow*) override { ++asked; }
};
REGISTER(Captor, c) {}

// One player at one device, with the real input processor between the keys and a Puppet. Tests
// press keys, let steps run and compare the names that the Puppet has noted.
struct Couch : Game {
    Stage* stage;
    Puppet* tarrow;
    TarrowInputProcessor* keys;

    explicit Couch(const std::string& techId = "tarrow1", int deviceId = 0) {
        makeServices(*this);
        InputSystem->doInputLogging = false;
        root()->add(stage = make<Stage>());
        InputSystem->registerViewport(deviceId, nullptr);
        tarrow = sit("player1", techId, deviceId);
        // makeFor is given the finished Tarrow, so its techId and deviceId have to be set by now;
        // sit does that.
        keys = TarrowInputProcessor::makeFor(tarrow);
        keys->integrate(stage);
        steps(2);
        // Calls from the start are thrown away, so the first check sees only its own keys.
        tarrow->told.clear();
    }
    Puppet* sit(const std::string& playerId, const std::string& techId, int deviceId) {
        auto made = make<Puppet>();
        made->techId = techId;
        made->playerId = playerId;
        made->deviceId = deviceId;
        made->setPosition({0, 100});
        root()->add(made);
        Tarrows->registerTarrow(made);
        return made;
    }
    // Empties the list as well, so each check sees what has happened since the last one.
    std::vector<std::string> take() {
        std::vector<std::string> names;
        for (auto& [name, at] : std::exchange(tarrow->told, {})) names.push_back(name);
        return names;
    }
    // The key is down for `time` and one step more. The two steps after the release let actions
    // that wait for it still be noted.
    std::vector<std::string> hold(std::string_view action, double time) {
        press(action);
        steps(1);
        seconds(time);
        release(action);
        steps(2);
        return take();
    }
    // Binds several actions to one key, which has no other use.
    void bindTo(int key, std::initializer_list<std::string_view> actions) {
        // Old bindings go first, so an action listens to this key alone. When actions share a key,
        // pressing one of them by name triggers the others too.
        for (auto action : actions) {
            input().clearBindings(action);
            input().bind(action, {Binding::Kind::Physical, key, 0});
        }
    }
};
using Told = std::vector<std::string>;
} // namespace

TEST_CASE("a held use key acts faster and faster") {
    Couch couch;
    couch.bindTo('u', {"ui_select"});
    double start = double(couch.milliseconds()) / 1000;
    // The long press brings no useHit, and the repeats go on although the Puppet refuses each of
    // them.
    CHECK(couch.hold("ui_select", 1) == Told(8, "useHold"));
    couch.press("ui_select");
    couch.steps(1);
    // One step has run since the key went down, so the start is set back by it.
    start = double(couch.milliseconds()) / 1000 - STEP;
    couch.seconds(1);
    // The first action comes after 0.3 seconds and the next 0.25 later. Each wait is then 0.6 of
    // the one before, 0.15, 0.09 and 0.054, but never below 0.05.
    const double moments[] = {0.3, 0.55, 0.7, 0.79, 0.844, 0.894, 0.944, 0.994};
    // Guards the loop, which reads eight entries.
    REQUIRE(couch.tarrow->told.size() == 8);
    for (size_t i = 0; i < 8; ++i)
        CHECK(std::abs(couch.tarrow->told[i].second - start - moments[i]) < 2 * STEP);
}

TEST_CASE("the first Tarrow's keys pick up, let go and use, also if one key has two actions") {
    Couch couch;
    couch.bindTo('u', {"ui_select"});
    couch.bindTo('p', {"tarrow1_pickup"});
    couch.bindTo('d', {"tarrow1_drop"});
    CHECK(couch.hold("tarrow1_pickup", 0.1) == Told{"pickupHit"});
    CHECK(couch.hold("tarrow1_drop", 0.1) == Told{"dropHit"});
    // No pickupHit comes with the long press, so a tap can't be recognised when the key goes down,
    // only once it is clear that the press stays short.
    CHECK(couch.hold("tarrow1_pickup", 0.4) == Told{"pickupHold", "pickupHoldStopped"});
    CHECK(couch.hold("tarrow1_drop", 0.4) == Told{"dropHold"});

    GameWorld->paused = true;
    CHECK(couch.hold("tarrow1_pickup", 1).empty());
    GameWorld->paused = false;

    auto captor = couch.root()->add(make<Captor>());
    couch.tarrow->disabled = true;
    couch.tarrow->disableSource = captor;
    CHECK(couch.hold("tarrow1_drop", 0.1).empty());
    // A disabled Tarrow gets no calls. The key asks whoever disabled it to let go instead.
    CHECK(captor->asked == 1);
    couch.tarrow->disabled = false;

    // If one key uses and picks up, a press that uses something picks up nothing.
    couch.bindTo('u', {"ui_select", "tarrow1_pickup"});
    // The Puppet has nothing to use yet and refuses useHit, so the press goes on to the pickup.
    CHECK(couch.hold("ui_select", 0.1) == Told{"useHit", "pickupHit"});
    couch.tarrow->usable = couch.tarrow->takesHolds = true;
    CHECK(couch.hold("ui_select", 0.1) == Told{"useHit"});
    // 0.4 seconds lie between the first repeat at 0.3 and the second at 0.55, hence a single
    // useHold. As it is accepted, no pickup follows.
    CHECK(couch.hold("ui_select", 0.4) == Told{"useHold"});

    // If one key picks up and drops, holding it does nothing when there is nothing to pick up.
    couch.bindTo('d', {"tarrow1_pickup", "tarrow1_drop"});
    CHECK(couch.hold("tarrow1_pickup", 0.7) == Told{"pickupHoldStopped"});
    CHECK(couch.hold("tarrow1_pickup", 0.1) == Told{"dropHit"});
}

TEST_CASE("two direction keys steer no faster than one, and a held key still steers after a popup") {
    Couch couch;
    couch.press("ui_right");
    couch.press("ui_down");
    couch.steps(1);
    // Right and down together would have a length of about 1.41 if they were simply added.
    CHECK(couch.tarrow->moveDirectionInput.length() == doctest::Approx(1));
    couch.release("ui_down");
    couch.steps(1);
    CHECK(couch.tarrow->moveDirectionInput == Vec2(1, 0));

    auto popup = make<InputProcessor>();
    popup->integrate(couch.stage);
    couch.steps(1);
    // A popup on the stage takes the keys, and the Tarrow must stop although the key is still
    // down.
    CHECK(couch.tarrow->moveDirectionInput == Vec2());
    popup->desintegrate();
    couch.steps(1);
    CHECK(couch.tarrow->moveDirectionInput == Vec2(1, 0)); // the key is still held

    popup = make<InputProcessor>();
    popup->integrate(couch.stage);
    couch.steps(1);
    // The key goes up while the popup has the input. The Tarrow must not fly on afterwards with a
    // direction remembered from before.
    couch.release("ui_right");
    couch.steps(1);
    popup->desintegrate();
    couch.steps(1);
    CHECK(couch.tarrow->moveDirectionInput == Vec2());

    couch.press("ui_right");
    couch.steps(1);
    // No step follows, so the loss of focus itself has to stop the Tarrow.
    couch.room<Window>().focusLost();
    CHECK(couch.tarrow->moveDirectionInput == Vec2());
}

TEST_CASE("a held direction steers again after another player's popup and after a pause") {
    for (int device : {0, 2}) {
        Couch couch("tarrow1", device);
        Tarrows->isSplitScreen = true;
        Options->enableSplitScreen = true;
        couch.press("ui_left", device);
        couch.steps(1);
        REQUIRE(couch.tarrow->moveDirectionInput == Vec2(-1, 0));

        auto popup = make<InputProcessor>();
        // The popup belongs to a device that is neither of the two tested, so it reaches this
        // player only through globalInput.
        popup->deviceId = 1;
        popup->globalInput = true; // this popup gets the keys of all players
        popup->integrate(couch.stage);
        couch.steps(1);
        CHECK(couch.tarrow->moveDirectionInput == Vec2());
        popup->desintegrate();
        couch.steps(1);
        CHECK(couch.tarrow->moveDirectionInput == Vec2(-1, 0));

        // Pausing and going on both act at once, without a step in between.
        GameWorld->pause(true);
        CHECK(couch.tarrow->moveDirectionInput == Vec2());
        GameWorld->unpause();
        CHECK(couch.tarrow->moveDirectionInput == Vec2(-1, 0));
    }
}

TEST_CASE("one stick steers and aims; a second one aims independently") {
    Couch couch("tarrow1", 1);
    Options->singleplayerUseGamepad = true;
    // The change of the option alone isn't noticed by the Tarrow; it has to be told.
    couch.tarrow->onInputMethodChanged();
    couch.room<Input>().moveStick({1, 1});
    couch.steps(1);
    // The aim keeps the raw values of the stick, while the direction of flight is cut to length 1.
    CHECK(couch.tarrow->aimDirectionInput == Vec2(1, 1)); // the second stick has never been moved
    couch.room<Input>().moveStick({0, -1}, 1, AXIS_RIGHT_X);
    couch.steps(1);
    CHECK(couch.tarrow->moveDirectionInput.length() == doctest::Approx(1));
    // The first stick is still pushed, so from now on it only steers.
    CHECK(couch.tarrow->aimDirectionInput == Vec2(0, -1));
}

TEST_CASE("the keys of the other Tarrows cause the actions of their kind") {
    SUBCASE("the sphere shooter acts once for a long press") {
        Couch couch("tarrow2");
        couch.bindTo('b', {"tarrow2_gravityball"});
        couch.bindTo('c', {"tarrow2_gravitycollect"});
        CHECK(couch.hold("tarrow2_gravityball", 0.1) == Told{"ballHit"});
        // Two seconds bring a single ballHold, unlike the use key, which repeats.
        CHECK(couch.hold("tarrow2_gravityball", 2) == Told{"ballHold", "ballRelease"});
        CHECK(couch.hold("tarrow2_gravitycollect", 0.1) == Told{"collectHit"});
        couch.tarrow->held = true; // the Tarrow's pull hasn't faded yet, so the key continues it at once
        CHECK(couch.hold("tarrow2_gravitycollect", 0.1) == Told{"collectHold", "collectRelease"});
        couch.press("tarrow2_gravityball");
        couch.seconds(0.5);
        couch.take();
        // The key is still down here. Clearing the input has to send the release, or the Tarrow
        // would go on holding the ball.
        couch.keys->clearInput();
        CHECK(couch.take() == Told{"ballRelease"});
    }
    SUBCASE("the jumper's key for throwing tells one tap from two") {
        Couch couch("tarrow3");
        couch.bindTo('t', {"tarrow3_throw"});
        couch.bindTo('r', {"tarrow3_rope"});
        // Nothing yet, as a second tap could still follow. The single tap takes effect only after
        // a short wait.
        CHECK(couch.hold("tarrow3_throw", 0.02).empty());
        couch.seconds(0.1);
        CHECK(couch.take() == Told{"deploySingleCarrier"});
        couch.hold("tarrow3_throw", 0.02);
        // The second tap acts at once, and the check after the pause shows that the first one
        // isn't counted as a single tap as well.
        CHECK(couch.hold("tarrow3_throw", 0.02) == Told{"throwShuriken"});
        couch.seconds(0.2);
        CHECK(couch.take().empty());
        CHECK(couch.hold("tarrow3_throw", 0.5) == Told{"startAutoShoot"});
        CHECK(couch.hold("tarrow3_rope", 0.1) == Told{"throwHook"});
    }
    SUBCASE("the fourth Tarrow digs when it leans against rock") {
        Couch couch("tarrow4");
        auto rock = couch.root()->add(make<Node>());
        // The mark is what makes the node count as rock that can be dug.
        rock->setMark("destructable", Value(true));
        couch.tarrow->rock = rock;
        couch.press("ui_right");
        couch.seconds(0.1);
        // Merely brushing against rock for 0.1 seconds doesn't start the digging; it begins before
        // 0.2 seconds are over.
        CHECK(couch.take().empty());
        couch.seconds(0.1);
        CHECK(couch.take() == Told{"networkStartMining"});
        couch.release("ui_right");
        couch.steps(2);
        CHECK(couch.take() == Told{"networkStopMining"});
        // Even a short press gives both a start and a stop, so the hole is punched just as long as
        // the key is held.
        CHECK(couch.hold("tarrow4_drop", 0.1) == Told{"networkStartHolePunch", "networkStopHolePunch"});
    }
}
