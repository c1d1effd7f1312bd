// Hints for gadgets that dig: they appear when they are useful, until players have followed them.
#include "content/gadgets/blastMining/MiningStation.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/drillbot/DrillbotStation.h"
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/extractor/ExtractorStation.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/kolv/Kolv.h"
#include "content/tutorials/Tutorial.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "tests/gadgets/Quarry.h"

namespace {
// Starts a quarry with chosen gadgets and asks each hint two questions: is it due now, and has it
// been followed. The fixture empties the list of tutorial stages, adds the gadgets and runs a few
// steps; its helpers look a hint up in the first player's canvas and put the questions to it
// directly. The tests then lead the game from one situation to the next, so each check relies on
// the state that the lines before it have left. The last test uses the same fixture only to hand
// broken events to carried gadgets.
struct Class : Quarry {
    explicit Class(std::initializer_list<const char*> gadgets) {
        GameWorld->tutorialStages.clear(); // the player has seen no hint yet
        Data->apply("team1.monsters.wavecooldown", 1000);
        for (auto id : gadgets) GameWorld->addUpgrade(id, "team1");
        steps(3);
    }
    // GameWorld is global and the constructor has emptied its stages, so they are reset here, also
    // when a failed REQUIRE leaves the test early.
    ~Class() { GameWorld->resetTutorials(); }
    // Walks the whole canvas depth first and returns null if no hint has this id; if several have
    // it, the last one visited wins. The lambda gets itself as an argument because it can't name
    // itself while it is being defined.
    Tutorial* hint(std::string_view id) {
        Tutorial* found = nullptr;
        auto search = [&](auto& search, const Node& node) -> void {
            for (auto& child : node.children()) {
                if (auto each = as<Tutorial>(child.get()); each && each->id == id) found = each;
                search(search, *child);
            }
        };
        search(search, *Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas());
        return found;
    }
    // Asks the trigger directly, so the answer holds for this very moment. A hint that isn't in
    // the canvas doesn't come.
    bool comes(std::string_view id) { return hint(id) && hint(id)->processTrigger(0); }
    // A hint that isn't in the canvas counts as followed, so a test should first see it come, or
    // see this return false.
    bool isFollowed(std::string_view id) {
        Tutorial* shown = hint(id);
        if (shown) shown->processConfirm(0);
        return !shown || shown->confirmed; // a confirmed hint may have gone already
    }
};
} // namespace

TEST_CASE("each hint for a digging gadget appears when it is useful, and goes once it has been followed") {
    Class lesson{"drillbot", "extractor", "drillingrig"};
    Tarrow* tarrow = Tarrows->first();
    auto station = Level->getKolv("team1")->descendant<DrillbotStation>("DrillbotStation*");
    auto nursery = Level->getKolv("team1")->descendant<ExtractorStation>("ExtractorStation*");
    // The inner parentheses are needed: doctest takes an expression apart and doesn't accept a
    // bare && or ||.
    REQUIRE((station && nursery));
    CHECK((lesson.comes("drillbotcarry") && lesson.comes("extractor")));
    // Fails if even one of the two counts as followed before its station has been used.
    CHECK_FALSE((lesson.isFollowed("drillbotcarry") || lesson.isFollowed("extractor")));
    CHECK((station->useHit(tarrow) && nursery->useHit(tarrow)));
    lesson.seconds(0.7);
    CHECK((lesson.isFollowed("drillbotcarry") && lesson.isFollowed("extractor")));

    auto robot = tree().first<Drillbot>("team1-drillbots");
    REQUIRE(robot);
    Data->apply("team1.drillbot.amount", 1), Data->apply("team1.drillbot.drillstrength", 0.01);
    Data->apply("team1.drillbot.sleeptime", 0.9);
    // The robot is out of its station but not at work yet, which isn't enough for this hint.
    CHECK_FALSE(lesson.comes("drillbothandling"));
    robot->teleport(Quarry::at({0, Quarry::DEEP}));
    Quarry::letGo(robot);
    tarrow->teleport(Quarry::at({0, Quarry::DEEP - 1}));
    while (robot->state != Drillbot::WORKING) lesson.steps(1);
    CHECK(lesson.comes("drillbothandling"));
    // The hint about sleeping must not come while the robot still works, and working alone doesn't
    // confirm the one about handling.
    CHECK_FALSE((lesson.comes("drillbotsleeping") || lesson.isFollowed("drillbothandling")));
    while (robot->state != Drillbot::SLEEPING) lesson.steps(1);
    CHECK(lesson.comes("drillbotsleeping"));
    CHECK_FALSE(lesson.isFollowed("drillbotsleeping"));
    CHECK(robot->useHit(tarrow));
    // Waking the robot confirms the hint at once, without a step in between.
    CHECK(lesson.isFollowed("drillbotsleeping"));
    // Only picking the robot up again fulfils the hint about handling, which has stayed open since
    // the robot began to work.
    tarrow->attachCarry(robot);
    lesson.steps(2);
    CHECK(lesson.isFollowed("drillbothandling"));

    auto rig = Level->map->descendant<Drill>("team1-*");
    rig->shafts[0]->head->setMotion({.position = {0, 300}});
    Data->apply("team1.drill.sides", 1);
    // The side driller must exist after these steps, because the lines below take element 0 of the
    // list.
    lesson.steps(3);
    // A side driller alone doesn't bring the hint. The Tarrow has to be near it, as the next lines
    // show.
    CHECK_FALSE(lesson.comes("drillingrigsidedriller"));
    tarrow->teleport(rig->sideDrillers.at(0)->globalPosition());
    CHECK(lesson.comes("drillingrigsidedriller"));
    CHECK_FALSE(lesson.isFollowed("drillingrigsidedriller"));
    // Moving the goal directly takes the place of the player's steering, and the hint is confirmed
    // from the new value without a step.
    rig->sideDrillers.at(0)->goalPos += 24;
    CHECK(lesson.isFollowed("drillingrigsidedriller"));
}

TEST_CASE("the hints for charges and the probe appear once a player has them, until the first use") {
    Class lesson{"blastmining", "player1.probe"};
    Tarrow* tarrow = Tarrows->first();
    // Both gadgets are there from the start, but the hint for the probe waits until the Tarrow is
    // deep in the mine.
    CHECK((lesson.comes("blastmining") && !lesson.comes("probe")));
    CHECK_FALSE(lesson.isFollowed("blastmining"));
    CHECK(Level->getKolv("team1")->descendant<MiningStation>("MiningStation*")->useHit(tarrow));
    lesson.steps(5);
    CHECK(lesson.isFollowed("blastmining"));
    tarrow->teleport(Quarry::at({0, Quarry::DEEP}));
    lesson.steps(5);
    CHECK((lesson.comes("probe") && !lesson.isFollowed("probe")));
    lesson.tap("tarrow_gadget1");
    lesson.steps(5);
    CHECK(lesson.isFollowed("probe"));
}

TEST_CASE("an invalid event of a drillbot or an extractor changes nothing") {
    Class lesson{"drillbot", "extractor"};
    auto robot = lesson.carried<Drillbot>("drillbot", {0, 5});
    auto extractor = lesson.carried<Extractor>("extractor", {0, 5});
    // The list needs its type spelled out, since the two pointers have different types. One event
    // is a single byte; the other, with round brackets, is 40 bytes of 255, where braces would
    // give just the two bytes 40 and 255.
    for (Carryable* each : std::initializer_list<Carryable*>{robot, extractor})
        for (const Bytes& event : {Bytes{1}, Bytes(40, 255)}) each->onDropEvent(event);
    CHECK(robot->state == Drillbot::CARRIED);
    CHECK(extractor->phase == Extractor::Phase::Idle);
}
