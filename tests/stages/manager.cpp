// The order in which stages begin and end.
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "stages/title/TitleStage.h"
#include "tests/Game.h"
#include <sanitizer/allocator_interface.h>

namespace {
using Lines = std::vector<std::string>;

// Writes a line for each step of its life, with its own name in front, so that tests can compare
// the exact order across several stages. The lines go to the list behind the program's userData,
// which has to be set before the first stage is made.
struct WitnessStage : Stage {
    NODE(WitnessStage, Stage)
public:
    static Lines& lines() { return *static_cast<Lines*>(Program::current->userData); }
    bool endsAtOnce = false;
    void say(const std::string& what) { lines().push_back(name() + " " + what); }
    void beforeReady() override { say("beforeReady"); }
    void onReady() override { say("ready"); }
    void build(const StageData& data) override { say("build" + data.value(0).text()); }
    void beforeStart() override {
        say("beforeStart");
        // Asks for the end before start() has been called, the earliest moment at which a stage
        // here can give up.
        if (endsAtOnce) requestEnd();
    }
    void start() override { say("start"); }
    void beforeEnd() override {
        Super::beforeEnd();
        say("beforeEnd");
    }
    void end() override { say("end"); }
};
// Makes the field known by name, so that ShyStage.yaml can set it.
REGISTER(WitnessStage, c) { c.field("endsAtOnce", &WitnessStage::endsAtOnce); }

// A game with four small stage files, which differ only in their fade times and in whether they
// end at once. The files are handed to the base class before `lines` exists, which is why files()
// is static; userData is set in the body, when the list is ready.
struct Stages : Game {
    Lines lines;
    Stages() : Game(1, files()) {
        userData = &lines;
        makeServices(*this);
    }
    static Files files() {
        std::string witness = "class: WitnessStage\n";
        return projectWith("stages",
                           {{"teststages/AStage.yaml", witness},
                            {"teststages/BStage.yaml", witness},
                            {"teststages/QuickStage.yaml", witness + "fadeInTime: 0\nfadeOutTime: 0\n"},
                            {"teststages/ShyStage.yaml", witness + "endsAtOnce: true\n"}});
    }
    // Hands over the lines and leaves the list empty, so each check sees only what happened since
    // the last one.
    Lines take() { return std::exchange(lines, {}); }
    Colour overlay() { return getField(*StageManager->child("Canvas/ScreenOverlay"), "colour").colour(); }
};
} // namespace

TEST_CASE("a stage ends before the next one begins, and only the last one asked for begins") {
    Stages game;
    StageManager->startStage("teststages/a", {"!"});
    CHECK(game.take() == Lines{"AStage beforeReady", "AStage ready", "AStage build!", "AStage beforeStart"});
    CHECK(!StageManager->isSwitchingStage());
    // The first stage has no old one to wait for and gets as far as beforeStart within the call.
    // start() follows only once the black sheet has faded away.
    game.seconds(0.3);
    CHECK(game.take() == Lines{"AStage start"});
    CHECK(game.overlay().a == 0);

    StageManager->startStage("teststages/b");
    StageManager->startStage("teststages/b"); // a second call for the same stage is ignored
    CHECK(game.take() == Lines{"AStage beforeEnd"});
    game.seconds(0.1);
    // The wish for another stage tells the old one again that it will end, and its fade begins
    // anew. 0.25 seconds after the call for b nothing has ended; 0.25 seconds after this call it
    // has.
    StageManager->startStage("teststages/quick"); // another stage is wanted now
    CHECK(game.take() == Lines{"AStage beforeEnd"});
    game.seconds(0.15);
    CHECK(game.take().empty());
    game.seconds(0.1);
    CHECK(game.take() == Lines{"AStage end", "QuickStage beforeReady", "QuickStage ready", "QuickStage build",
                               "QuickStage beforeStart", "QuickStage start"});

    StageManager->startStage("teststages/quick"); // starts the same stage again
    // With a fade of 0 the old stage ends within the call itself, but the next one is only made in
    // the following step. That gap is where the call below changes the wish.
    CHECK(game.take() == Lines{"QuickStage beforeEnd", "QuickStage end"});
    StageManager->startStage("teststages/a"); // between the end of one stage and the start of the next
    CHECK(game.take().empty());
    game.steps(1);
    CHECK(game.take().front() == "AStage beforeReady");
    StageManager->startStage("stages/nowhere");
    CHECK(game.takeErrors().size() == 1);
    // A stage that can't be found costs one error and must not leave the manager without a current
    // stage.
    CHECK(StageManager->currentStage);
}

TEST_CASE("a stage waits in the background until it is wanted, or the title comes first") {
    Stages game;
    StageManager->startStage("teststages/a");
    game.seconds(0.3);
    game.take();
    Stage* level = StageManager->startStageInBackground("teststages/b");
    CHECK(level->isResting());
    CHECK(StageManager->currentStage->name() == "AStage");
    StageManager->activateStage(level, {});
    CHECK(game.take() == Lines{"BStage beforeReady", "BStage ready", "BStage build", "AStage beforeEnd"});
    game.seconds(0.5);
    CHECK(game.take() == Lines{"AStage end", "BStage beforeStart", "BStage start"});
    CHECK(!level->isResting());

    // Weak doesn't keep the stage alive, so it becomes empty when the manager lets go of a stage
    // that was prepared but never wanted.
    Weak<Stage> forgotten = StageManager->startStageInBackground("teststages/a");
    StageManager->startStage("stages/title/title");
    game.seconds(0.5);
    CHECK(!forgotten);

    // A stage is queued while the old one still fades: only the queued one may remain.
    Weak<Stage> late = StageManager->startStageInBackground("teststages/a");
    StageManager->activateStage(late, {});
    game.seconds(0.1);
    StageManager->queueStage("teststages/b");
    game.seconds(0.5);
    CHECK(!late);
    CHECK(StageManager->currentStage->name() == "BStage");
}

TEST_CASE("a stage that ends itself before it starts never shows") {
    Stages game;
    StageManager->queueStage("teststages/b");
    StageManager->startStage("teststages/shy");
    StageManager->queueStage("teststages/b");
    game.seconds(1);
    CHECK(std::ranges::count(game.lines, "ShyStage start") == 0);
    CHECK(StageManager->currentStage->name() == "BStage");
}

TEST_CASE("signals come at their moments, and between two stages the picture is black") {
    Stages game;
    // The opacity of the black sheet in tenths, rounded, so that small differences in timing don't
    // matter.
    auto darkness = [&] { return std::lround(game.overlay().a * 10); };
    StageManager->stageStarted.connect(StageManager, [&] {
        game.lines.push_back("started");
        // Connects to the stage that is current when the signal comes, so the manager must have
        // set currentStage before it reports the start.
        StageManager->currentStage->ended.connect(StageManager, [&] { game.lines.push_back("ended"); });
    });
    CHECK(darkness() == 10);
    StageManager->startStage("teststages/a");
    CHECK(game.take() ==
          Lines{"AStage beforeReady", "AStage ready", "AStage build", "started", "AStage beforeStart"});
    game.seconds(0.3);
    CHECK(darkness() == 0);
    Stage* next = StageManager->startStageInBackground("teststages/b");
    StageManager->activateStage(next, {});
    game.take();
    game.seconds(0.1);
    // Half of the 0.2 seconds for fading out. After 0.22 seconds the sheet is fully black, and the
    // change of stages happens behind it.
    CHECK(darkness() == 5);
    game.seconds(0.12);
    CHECK(darkness() == 10);
    // Here "started" follows beforeStart, while for the first stage above it came before it.
    CHECK(game.take() == Lines{"AStage end", "ended", "BStage beforeStart", "started"});
}

TEST_CASE("a hundred changes of stage leave as much behind as one") {
    Stages game;
    // `times` has to be even: the last stage is then "a" in both runs, and the numbers of nodes
    // can be compared.
    auto cycle = [&](int times) {
        for (int i = 0; i < times; ++i) {
            StageManager->startStage(i % 2 ? "teststages/a" : "teststages/quick");
            game.seconds(0.5);
            // The lines would otherwise count as memory left behind.
            game.lines.clear();
        }
        return game.nodes.size();
    };
    // The first four changes fill whatever is made only once, and the memory is read after them.
    // The bound of 4096 bytes for a hundred changes lets less than 41 bytes through for each.
    size_t few = cycle(4), memory = __sanitizer_get_current_allocated_bytes();
    CHECK(cycle(100) == few);
    // Connections and tweens that are left behind don't add nodes, but take up memory.
    CHECK(__sanitizer_get_current_allocated_bytes() < memory + 4096);
}
