// The order in a frame, and nodes that are added and removed in the middle of it.
#include "engine/scene/Task.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include <doctest/doctest.h>

namespace {
using Lines = std::vector<std::string>;

// Notes everything that happens to it.
struct Witness : Node {
    NODE(Witness, Node)
public:
    // Null until witness() sets it, so say() has to check it.
    Lines* lines = nullptr;
    // Called after the line has been noted, which lets a test add, free or schedule nodes from
    // inside a callback.
    std::function<void(const std::string&)> react = [](auto&) {};

    void say(const std::string& what) {
        if (lines) lines->push_back(name() + " " + what);
        react(what);
    }
    // Runs inside make(), before witness() has set a name or a list. The line therefore goes to
    // the list in the program's userData and names no node; without userData nothing is noted.
    void onBuilt() override {
        if (auto all = static_cast<Lines*>(Program::current->userData)) all->push_back("one is built");
    }
    void onEnter() override { say("enters"); }
    void onReady() override { say("is ready"); }
    void onLeave() override { say("leaves"); }
    void physicsStep(double) override { say("steps"); }
    void frame(double) override { say("frames"); }
    // Runs as far as the first co_await when it is called. In a frame with two steps it wakes in
    // the first of them, then once more after both, when the frame's turn comes.
    Task wait() {
        co_await nextStep();
        say("woke in the step");
        co_await nextFrame();
        say("woke in the frame");
    }
};
REGISTER(Witness, c) { (void)c; }

// The name and the list are set before the node is added, so that its "enters" line already
// carries both.
Witness* witness(std::string name, Lines& lines) {
    auto node = make<Witness>();
    node->setName(name);
    node->lines = &lines;
    return node;
}

// Does no solving or drawing, but marks the moments at which the program asks for them.
struct Solver : Room {
    Lines* lines = nullptr;
    void solve(double) override { lines->push_back("solver"); }
    void draw(double) override { lines->push_back("drawing"); }
};
} // namespace

TEST_CASE("a frame runs its steps, tasks, tweens, timers and deletions in a fixed order") {
    Lines lines;
    Program program;
    program.room<Solver>().lines = &lines;
    program.userData = &lines;
    auto parent = witness("parent", lines), child = witness("child", lines), last = witness("last", lines),
         early = witness("early", lines);
    parent->add(child);
    // A lower priority comes first in steps and frames, although this node is added last. Entering
    // isn't affected: "early enters" still follows "last is ready".
    early->setPriority(-1);
    parent->react = [&](const std::string& what) {
        // The guest enters and becomes ready at once, inside the parent's own onReady, and so
        // before "last" is added.
        if (what == "is ready") parent->add(witness("guest", lines));
    };
    program.root()->add(parent);
    program.root()->add(last);
    program.root()->add(early);
    // Nodes enter from the parent down, but become ready from the children up, so a node's onReady
    // finds its children ready.
    CHECK(lines == Lines{"one is built", "one is built", "one is built", "one is built", "parent enters",
                         "child enters", "child is ready", "parent is ready", "one is built", "guest enters",
                         "guest is ready", "last enters", "last is ready", "early enters", "early is ready"});

    lines.clear();
    parent->wait();
    // Reacts to one step only, as it replaces itself at the end. Otherwise the second step would
    // schedule everything again.
    child->react = [&](const std::string& what) {
        if (what != "steps") return;
        // Scheduled during a step, this runs after that step's solver. What it schedules in turn
        // runs in the same round, not a step later.
        child->later([&] {
            lines.push_back("later");
            child->later([&] { lines.push_back("later still"); });
        });
        // "last" still takes its turn in this step, because free() waits for the deletions. It is
        // missing from the second step.
        last->free();
        child->react = [](auto&) {};
    };
    // The same during the frame: the scheduled call comes after tweens and timers, and "early"
    // leaves after that, just before the drawing.
    early->react = [&](const std::string& what) {
        if (what != "frames") return;
        parent->later([&] { lines.push_back("later, after the frame"); });
        early->free();
    };
    // Both tweens wait equally long, but this one advances with the steps and fires in the first
    // of them. The next advances with the frame and fires after the frame callbacks.
    parent->tween().wait(STEP).call([&] { lines.push_back("tween on steps"); }).onSteps();
    parent->tween().wait(STEP).call([&] { lines.push_back("tween"); });
    parent->after(0, [&] { lines.push_back("timer"); });
    last->deleted.connect(parent, [&] { lines.push_back("last is deleted"); });
    // Two steps' worth of time gives two steps, followed by a single frame.
    program.frame(2 * STEP);
    CHECK(lines == Lines{"parent woke in the step",
                         "early steps",
                         "parent steps",
                         "child steps",
                         "guest steps",
                         "last steps",
                         "tween on steps",
                         "solver",
                         "later",
                         "later still",
                         "last leaves",
                         "last is deleted",
                         "early steps",
                         "parent steps",
                         "child steps",
                         "guest steps",
                         "solver",
                         "parent woke in the frame",
                         "early frames",
                         "parent frames",
                         "child frames",
                         "guest frames",
                         "tween",
                         "timer",
                         "later, after the frame",
                         "early leaves",
                         "drawing"});
}

TEST_CASE("a node that returns to the tree enters it again, but its onReady doesn't run again") {
    Lines lines;
    Program program;
    auto a = witness("a", lines), b = witness("b", lines);
    for (auto node : {a, b}) {
        node->join("watched");
        program.root()->add(node);
    }
    lines.clear();
    // Unlike free(), this keeps the node alive, so it can be added again below.
    a->detach();
    CHECK(tree().group("watched") == std::vector<Node*>{b});
    program.root()->add(a);
    CHECK(lines == Lines{"a leaves", "a enters"});
    // A group lists its nodes in the order of the tree, not in the order of joining: "a" has come
    // back behind "b", and moving it to the front changes the group too.
    CHECK(tree().group("watched") == std::vector<Node*>{b, a});
    a->moveToIndex(0);
    CHECK(tree().group("watched") == std::vector<Node*>{a, b});
    lines.clear();
    program.frame(STEP);
    CHECK(lines == Lines{"a steps", "b steps", "a frames", "b frames"});
}

TEST_CASE("a freed node stays until the deletions, and its name is free once the node is renamed") {
    Lines lines;
    Program program;
    auto old = witness("Map", lines);
    program.root()->add(old);
    old->join("maps");
    Weak<Node> reference = old;
    old->free();
    // A second call must change nothing.
    old->free();
    CHECK(tree().group("maps").size() == 1);
    // Renaming gives "Map" back although the old node is still among its siblings. The next node
    // can take the name, and the one after it becomes "Map2".
    old->setName("Freed");
    auto next = witness("Map", lines);
    program.root()->add(next);
    CHECK(next->name() == "Map");
    CHECK(program.root()->add(witness("Map", lines))->name() == "Map2");
    // All three are started on a node that is already being freed. The deletions come after the
    // step's scheduled calls but before the frame, so the later() call still runs, while the timer
    // and the second half of the task come too late.
    old->wait();
    old->later([&] { lines.push_back("later, before its end"); });
    old->after(0, [&] { lines.push_back("must not come"); });
    lines.clear();
    program.frame(STEP);
    // The second frame would reveal a call that runs twice or arrives after the deletion.
    program.frame(STEP);
    CHECK(!reference);
    CHECK(std::ranges::count(lines, "later, before its end") == 1);
    CHECK(std::ranges::count(lines, "must not come") == 0);
    CHECK(std::ranges::count(lines, "Freed woke in the frame") == 0);
}

TEST_CASE("freeNow leaves tree and groups at once and hears nothing more") {
    Lines lines;
    Program program;
    auto node = witness("gone", lines);
    program.root()->add(node);
    node->join("maps");
    Signal<> news;
    news.connect(node, [&] { lines.push_back("heard"); });
    node->freeNow();
    // The connection has ended with its node, so nobody hears this.
    news();
    CHECK(tree().group("maps").empty());
    CHECK(std::ranges::count(lines, "heard") == 0);
}

TEST_CASE("a resting node stops its callbacks, timers and tweens, but not its tasks") {
    Lines lines;
    Program program;
    auto stage = program.root()->add(witness("stage", lines));
    auto below = stage->add(witness("below", lines));
    auto timer = below->add(make<Timer>());
    int rang = 0, tweened = 0;
    timer->timeout.connect(stage, [&] { ++rang; });
    timer->start(STEP);
    below->tween().wait(STEP).call([&] { ++tweened; }).loop();
    // Resting is set at the top and must reach "below" and the timer under it.
    stage->setResting(true);
    below->wait();
    lines.clear();
    // Three steps are three times what the timer and the tween wait for.
    for (int i = 0; i < 3; ++i) program.frame(STEP);
    CHECK(lines == Lines{"below woke in the step", "below woke in the frame"});
    CHECK(rang + tweened == 0);
    stage->setResting(false);
    // The time spent resting isn't made up: after waking, one step brings one ring and one tween
    // call, not four.
    program.frame(STEP);
    CHECK(rang == 1);
    CHECK(tweened == 1);
}

TEST_CASE("drawing skips a plain node until it has a child") {
    Program program;
    auto mine = program.root()->add(make<Node2D>()), tile = mine->add(make<Node2D>());
    CHECK(mine->picturedChildren().empty());
    auto ore = tile->add(make<Node2D>());
    CHECK(mine->picturedChildren() == std::vector<Node*>{tile});
    // Adding "ore" to the new node takes it away from "tile", so it survives when "tile" is freed.
    mine->add(make<Node2D>())->add(ore);
    tile->freeNow();
    CHECK(mine->picturedChildren() == std::vector<Node*>{ore->parent()});
}
