// Who may use a panel, by flying to it and with the mouse.
#include "content/view/Viewports.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/CameraBase.h"
#include "stages/loadout/HintContainer.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/ProceedArea.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"
#include "tests/loadout/Flight.h"
#include "tests/loadout/Visit.h"

namespace {
// Clicks panels with the mouse at the place where player1 sees them. The tests below mix it with
// direct calls to a panel and with key presses, and then read the choice from Level, from the
// panel's select signal or from the Tarrow. A click goes from the hall into the view of player1's
// camera, from there to the screen, and ends as input events, so it depends on where that camera
// is at the moment.
struct Pointer : Visit {
    using Visit::Visit;
    // Works out the panel's centre on the screen, rests the pointer there for two steps and then
    // clicks. The panel must be in the view of player1's camera, wherever the Tarrow is.
    void click(const Control& panel) {
        View& view = Level->viewports->getPlayerCam("player1")->view();
        Rect shown = as<Control>(view.parent())->shownArea();
        Vec2 inView = view.toView(panel.globalTransform().toOuter(panel.size() / 2));
        // The view may be drawn at another size than its logical one, so the point is scaled and
        // then shifted. With a logical size of 640 by 360, shown at 1280 by 720 from (0, 0), the
        // view's (100, 50) becomes (200, 100) on the screen.
        Vec2 at = shown.position + inView * shown.size / view.logicalSize();
        input().movePointer(at);
        steps(2);
        clickAt(at);
    }
    // Presses and releases at a screen position without moving the pointer first, which lets a
    // test click where the pointer already rests.
    void clickAt(Vec2 at) {
        for (bool pressed : {true, false}) {
            input().push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = pressed,
                          .button = MOUSE_LEFT,
                          .position = at});
            // Press and release each get steps of their own, so that they don't arrive in the same
            // one.
            steps(2);
        }
    }
};
} // namespace

TEST_CASE("a panel can be used only by the players for whom it is meant, and with their devices") {
    Pointer visit;
    Tarrow* tarrow = visit.tarrow();
    auto panel = makeScene<LoadoutChoice>("stages/loadout/LoadoutChoice");
    // The scale of 0.25 turns 200 by 100 into 50 by 25, and the offset of 25 below is half of that
    // width, which centres the panel on the Tarrow.
    panel->setMinSize({200, 100});
    panel->setScale({0.25, 0.25});
    panel->setPosition(tarrow->position() - Vec2(25, 60));
    Level->viewports->addElement(panel);
    visit.steps(2);
    int chosen = 0;
    panel->select.connect(panel, [&](Tarrow*) { ++chosen; });

    // The first three flags set up the panel and the other five are the expected results. "mouse"
    // is a click while the Tarrow has device 0, "mouseAmongPads" the same click while it has
    // device 1.
    struct Case {
        const char* what;
        std::string team;
        bool isHostOnly, isEnabled, isShown;
        bool host, guest, otherTeam, mouse, mouseAmongPads;
    };
    // Device 1 changes the result of the click for the team's own panel alone: the free one and
    // the host's stay clickable, and the last three can't be clicked in either case.
    for (auto& each : {Case{"free", "", false, true, true, true, true, true, true, true},
                       Case{"the host's", "", true, true, true, true, false, true, true, true},
                       Case{"a team's", "team1", false, true, true, true, true, false, true, false},
                       Case{"the other team's", "team2", false, true, true, false, false, true, false, false},
                       Case{"disabled", "", false, false, true, false, false, false, false, false},
                       Case{"hidden", "", false, true, false, false, false, false, false, false}}) {
        CAPTURE(each.what);
        panel->teamExclusive = each.team;
        panel->hostOnly = each.isHostOnly;
        panel->setEnabled(each.isEnabled);
        panel->setVisible(each.isShown);
        // Asks the panel about the one Tarrow under a borrowed peer and team, then puts back peer
        // 1 and "team1". The clicks further down rely on these, since they are made as the host in
        // the first team.
        auto mayUse = [&](int peerId, const char* teamId) {
            tarrow->peerId = peerId, tarrow->teamId = teamId;
            bool may = panel->canFocusUse(tarrow);
            tarrow->peerId = 1, tarrow->teamId = "team1";
            return may;
        };
        CHECK(mayUse(1, "team1") == each.host);
        CHECK(mayUse(2, "team1") == each.guest);
        CHECK(mayUse(1, "team2") == each.otherTeam);
        auto isClicked = [&] {
            // Counts from 0 for each click, so that a choice from an earlier one isn't taken for a
            // new one.
            chosen = 0;
            visit.click(*panel);
            return chosen == 1;
        };
        CHECK(isClicked() == each.mouse);
        tarrow->deviceId = 1;
        CHECK(isClicked() == each.mouseAmongPads);
        // The next case expects device 0 again for its first click.
        tarrow->deviceId = 0;
    }
}

TEST_CASE("a mode can be clicked from anywhere, and the chosen zoom stays marked") {
    Pointer visit;
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    // Looks the panel up again at each use, so no pointer to a panel is kept while the choices
    // change what the hall shows.
    auto panel = [&](std::string_view id) { return visit.hall()->descendant<LoadoutChoice>(id); };
    visit.click(*panel("prestige"));
    CHECK(Level->loadout->modeId == "prestige");
    CHECK(panel("prestige")->glow() > 0);

    CHECK(panel("zoom4")->selected);
    // The second press on the same zoom must leave it marked and not switch it off.
    for (int press = 0; press < 2; ++press) {
        panel("zoom3")->useHit(visit.tarrow());
        CHECK(GameWorld->goalCameraZoomLoadout == 3);
        CHECK(panel("zoom3")->selected);
        CHECK_FALSE(panel("zoom4")->selected);
    }
}

TEST_CASE("a click sets off when the view has moved another panel under the resting pointer") {
    Pointer visit;
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    auto suit = visit.hall()->descendant<LoadoutChoice>("tarrow2-skin0");
    visit.click(*suit);
    visit.seconds(0.5);
    CHECK(visit.tarrow()->techId == "tarrow2");
    // Kept in screen coordinates. The Tarrow and the camera move from here on, but the pointer
    // stays where the suit was clicked.
    Vec2 pointer = input().pointer();
    visit.tarrow()->teleport(visit.hall()->descendant<Control>("StartRunChoiceGroup")->shownArea().centre());
    // Time for the start area to fill and for the camera to follow the Tarrow there.
    visit.seconds(3);
    CameraBase* camera = visit.hall()->viewports->getPlayerCam("player1");
    camera->setPosition(camera->position() + Vec2(0, 12)); // now the pointer is at another suit, or beside it
    // Uses clickAt() because click() would move the pointer first, and the point of the test is a
    // pointer that hasn't moved since the suit was chosen.
    visit.clickAt(pointer);
    visit.seconds(1);
    CHECK(StageManager->isInLanding());
}

TEST_CASE("two players choose how to go on by standing in the same field") {
    Visit visit;
    auto area = makeScene<ProceedArea>("stages/loadout/ProceedArea");
    // Far from the hall's own content, so that the fields meet just the two signs made below.
    area->setPosition({0, -3000});
    area->show();
    Level->viewports->addElement(area);
    visit.steps(2);
    auto middleOf = [&](std::string_view field) { return area->descendant<Area>(field)->globalPosition(); };
    FixedBody* signs[2];
    // Each sign is a small body that stands in for a player. Both start in the coop field, and the
    // second is moved to the versus field before time passes.
    for (auto& sign : signs) {
        sign = make<FixedBody>();
        sign->setLayers(layerBit(15));
        sign->add(make<Shape>())->setSize({10, 10});
        sign->join("moveable-device");
        sign->setPosition(middleOf("CoopArea"));
        Level->viewports->addElement(sign);
    }
    signs[1]->setPosition(middleOf("VersusArea"));
    visit.seconds(8);
    // One sign in each field is no agreement, so even after 8 seconds no mode may be set. The same
    // wait with both signs in one field must give a result.
    CHECK(area->getMode() == "");
    signs[0]->setPosition(middleOf("VersusArea"));
    visit.seconds(8);
    CHECK(area->getMode() == "versus");
}

TEST_CASE("nothing behind an open menu or popup can be clicked") {
    for (MultiplayerMode mode : {OFFLINE_SINGLEPLAYER, OFFLINE_SPLITSCREEN}) {
        CAPTURE(mode);
        Pointer visit(true, mode);
        GameWorld->unlockEverything();
        visit.enterHall();
        visit.choices()->gameModeSelected("relichunt");
        visit.tap("ui_select"); // a player joins with the first press
        visit.seconds(1);
        auto panel = [&](std::string_view id) { return visit.hall()->descendant<LoadoutChoice>(id); };
        // Expects something to be open already. It waits a second, clicks a mode behind it, checks
        // that the mode is unchanged and closes what is open with escape, which leaves the hall
        // ready for the next round.
        auto clickBehind = [&] {
            visit.seconds(1);
            visit.click(*panel("prestige"));
            CHECK(Level->loadout->modeId == "relichunt");
            visit.tap("escape");
            visit.seconds(1);
        };
        visit.tap("escape");
        clickBehind();
        panel("freegadget0")->useHit(visit.tarrow());
        clickBehind();
        // The same click with nothing open has to work. Without this, the checks above would also
        // pass if the click simply missed the panel.
        visit.click(*panel("prestige"));
        CHECK(Level->loadout->modeId == "prestige");
    }
}

TEST_CASE("panels take any press, short or long, and a short one during a long frame") {
    constexpr double TAP = 0.1, FIRM = 0.5, HITCH = 0.4;
    // A negative value is the length of one frame: -0.4 puts the press before and the release
    // after a single frame of 0.4 seconds, while 0.1 and 0.5 are held over ordinary time.
    for (double held : {TAP, FIRM, -HITCH}) { // below 0: in a single frame
        CAPTURE(held);
        Pointer visit;
        GameWorld->unlockEverything();
        visit.enterHall();
        auto use = [&](const char* panel) {
            flyTo(visit, panel);
            visit.press("ui_select");
            held < 0 ? visit.frame(-held) : visit.seconds(held);
            visit.release("ui_select");
            // Leaves the panel time to act after the release before the choice is checked.
            visit.seconds(0.7);
        };
        use("relichunt");
        CHECK(Level->loadout->modeId == "relichunt");
        use("tarrow1-skin3");
        CHECK(visit.tarrow()->skinId == "skin3");
    }
}

TEST_CASE("a panel is silent when a Tarrow flies past, and lights up and explains itself when one stops") {
    Pointer visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    // Four devices divide the screen into quarters, the smallest view in which the hint has to fit
    // at the end.
    for (int device : {0, 1, 2, 3}) visit.hall()->addNewDevice(device);
    visit.seconds(1);
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(2);
    Tarrow* tarrow = visit.tarrow();
    // finds the first team's panel, as the other team has one of the same name
    auto panel = [&](std::string_view id) {
        auto theirs = visit.hall()->descendant("KolvContainersTeam1")->descendant<LoadoutChoice>(id);
        return theirs ? theirs : visit.hall()->descendant<LoadoutChoice>(id);
    };
    // Counts the players among the direct children of Audio that are sounding on the "UI" bus.
    auto sounds = [] {
        int count = 0;
        for (auto& node : Audio->children())
            if (auto player = as<SoundPlayer>(node.get()))
                count += player->isPlaying() && player->bus() == "UI";
        return count;
    };
    Vec2 start = panel("-2")->shownArea().centre(), end = panel("2")->shownArea().centre();
    // Sweeps along the difficulty panels three times, each row 50 lower than the last. Every row
    // has 60 stops of one step each, from 0/60 to 59/60 of the way, so the Tarrow never rests on a
    // panel long enough to set off a sound.
    for (int row = 0; row < 3; ++row)
        for (int step = 0; step < 60; ++step) {
            tarrow->teleport(start + (end - start) * (float(step) / 60) + Vec2(0, 50 * row));
            visit.steps(1);
            CHECK(sounds() == 0);
        }

    // Both areas are measured before the Tarrow stops, because the lower one is compared again
    // once the hint is open.
    Rect kolv = panel("kolv1")->shownArea(), below = panel("kolv2")->shownArea();
    CHECK(below.position.y > kolv.end().y);
    tarrow->teleport({kolv.centre().x, kolv.end().y - 2}); // the Tarrow's body reaches over the next panel
    visit.seconds(0.3);
    CHECK(panel("kolv1")->glow() == 1);
    CHECK(panel("kolv2")->glow() == 0);
    // Together with the 0.3 seconds above, the Tarrow has now rested for 0.62 seconds, and the
    // hint must be there at full size.
    visit.seconds(0.32);
    auto hintOf = [&](const char* id) { return panel(id)->child<HintContainer>(); };
    CHECK_FALSE(hintOf("kolv2")->isVisible());
    REQUIRE(hintOf("kolv1")->isVisible());
    CHECK(hintOf("kolv1")->scale() == Vec2(1, 1));
    CHECK(panel("kolv2")->shownArea().position == below.position); // players may be on their way there
    visit.seconds(1); // once the view has followed, the whole hint must fit into a quarter of the screen
    CameraBase* camera = visit.hall()->viewports->getPlayerCam("player1");
    // Zooming in shrinks the visible part of the world: a logical size of 640 by 360 at zoom 4
    // shows 160 by 90, so half is 80 by 45.
    Vec2 half = camera->view().logicalSize() / camera->zoom() / 2;
    Rect seen(camera->position() - half, half * 2),
        slate = hintOf("kolv1")->child<Control>("Slate")->shownArea();
    // Two opposite corners are enough, as both rectangles lie parallel to the axes.
    CHECK(seen.contains(slate.position));
    CHECK(seen.contains(slate.end()));
    visit.tap("ui_select");
    visit.steps(3);
    CHECK(panel("kolv1")->child<Control>("SelectedPanel")->opacity() == 1);
}

TEST_CASE("another language shows in the hall at once, and moves no player") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.enterHall();
    visit.choices()->gameModeSelected("assignments");
    visit.seconds(0.7);
    visit.choices()->assignmentSelected("showdown");
    visit.seconds(0.5);
    auto hall = visit.hall();
    Vec2 place = visit.tarrow()->position();
    // Collects five shown texts in a fixed order, so that two calls can be compared entry by
    // entry.
    auto texts = [&] {
        std::vector<std::string> all;
        for (auto name : {"AvailableBadgesLabel", "GoalLabel", "HeadlineTeam1"})
            all.push_back(hall->descendant<Label>(name)->shownText());
        all.push_back(hall->descendant("StartRunChoiceGroup")->descendant<Label>("LabelTitle")->shownText());
        all.push_back(hall->descendant("showdown")->descendant<Label>("LabelTitle")->shownText());
        return all;
    };
    auto english = texts();
    Options->transitionToLocale("de_DE");
    visit.seconds(1);
    auto german = texts();
    // Stops before the last entry, the title of "showdown", which isn't required to differ. Adding
    // 1 to i instead of subtracting from the unsigned size also keeps the loop right for an empty
    // list.
    for (size_t i = 0; i + 1 < english.size(); ++i) {
        CAPTURE(english[i]);
        CHECK(english[i] != german[i]);
    }
    // The same stage object must still be there: the texts change in place, without the hall being
    // entered anew.
    CHECK(visit.hall() == hall);
    CHECK(visit.tarrow()->position().distanceTo(place) < 2);
    Options->transitionToLocale("en_US");
    visit.seconds(1);
    // Here all five texts count, the title of "showdown" included.
    CHECK(texts() == english);
}
