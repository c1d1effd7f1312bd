// Two programs run in one process while nodes are removed at any moment. The sanitisers report any fault.
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "engine/scene/Tween.h"
#include <doctest/doctest.h>

namespace {
struct Purse : Node {
    NODE(Purse, Node)
public:
    int iron = 0;
};
REGISTER(Purse, c) { c.field("iron", &Purse::iron); }
// One global for all programs, which leads to the purse that the current program has provided.
Service<Purse> TestPurse;

struct Carrier { // an ability that unrelated classes may have
    virtual ~Carrier() = default;
    virtual int strength() = 0;
};

// Carrier is a second base, so a Weak<Carrier> may hold another address than the node's own.
// Calling strength() through it shows whether it still leads to the right object.
struct Digger : Node, Carrier {
    NODE(Digger, Node)
public:
    Signal<std::string, int> pickedUp;
    Weak<Carrier> carriedBy;
    double size = 0;
    int blinks = 0;

    void onBuilt() override { pickedUp.connect(this, &Digger::onPickedUp); }
    void physicsStep(double) override {
        if (Program::current->random.chance(0.0003)) free();
    }
    void frame(double) override {
        // Ends the node at once, inside its own callback, while the program is still going through
        // the frame.
        if (Program::current->random.chance(0.0003)) freeNow();
    }
    int strength() override { return 7; }
    // The word is taken by value because the task outlives the caller's string. One of the words
    // used is short and one long, as strings may store the two differently. With "short" the node
    // frees itself after its second blink and the task is left waiting.
    Task blink(int times, std::string word) {
        for (int i = 0; i < times; ++i) {
            ++blinks;
            co_await seconds(0.05);
            if (word == "short" && i == 1) free();
        }
    }
    // Waits on a signal of another node, and either node may end before it comes.
    Task watch(Digger* other) {
        co_await other->pickedUp.next();
        co_await blink(3, "a word too long for its place");
        freeNow();
    }
    void pickUp(std::string what, int amount) { pickedUp(what, amount); }

private:
    void onPickedUp(std::string, int amount) { TestPurse->iron += amount; }
};
REGISTER(Digger, c) { c.field("size", &Digger::size).remote("pickUp", &Digger::pickUp, FromOwner); }
} // namespace

TEST_CASE("a host and a client in one process share nothing") {
    Program host, client;
    // enter() makes a program the current one, so the client is current after the loop. Both get
    // the same seed.
    for (auto program : {&host, &client}) {
        program->enter();
        program->random.setSeed(5);
        TestPurse.provide(program->root()->add(make<Purse>()))->join("purses");
    }
    auto there = client.root()->add(make<Digger>());
    // Calls by name with plain values, as a remote call would arrive.
    const Value sent[] = {"iron", 3};
    CHECK(callOperation(*there, "pickUp", sent));
    CHECK(TestPurse->iron == 3);
    uint32_t drawn = client.random.whole();
    host.enter();
    CHECK(TestPurse->iron == 0);
    CHECK(tree().group("purses").size() == 1);
    // Equal seeds give equal first numbers, provided that the client's draw hasn't advanced the
    // host's generator.
    CHECK(host.random.whole() == drawn);
}

TEST_CASE("nodes end at random, from any callback, and leave nothing dangling") {
    Program program;
    TestPurse.provide(program.root()->add(make<Purse>()));
    // Separate from the program's own random numbers and with a fixed seed, so the moves are drawn
    // from a repeatable sequence.
    Random dice(7);
    // Walks down from the root and stops at each level with a chance of one in four, or where
    // there are no children.
    auto any = [&] {
        Node* node = program.root();
        while (!node->children().empty() && dice.whole() % 4)
            node = node->children()[dice.whole() % node->children().size()].get();
        return node;
    };
    for (int i = 0; i < 100000; ++i) {
        Node* node = any();
        auto digger = as<Digger>(node);
        auto other = as<Digger>(any());
        uint32_t move = dice.whole() % 12;
        // Moves 0 to 3 add a child, up to a limit of 400 nodes; move 3 then also frees the parent.
        if (move < 4 && program.nodes.size() < 400) node->add(make<Digger>());
        if (!digger || !other) continue;
        switch (move) {
        case 3: digger->free(); break;
        case 4: digger->blink(5, dice.whole() % 2 ? "short" : "a word too long for its place"); break;
        case 5: digger->later([digger] { digger->free(); }); break;
        case 6:
            digger->carriedBy = other;
            // The pickUp below fires this, so the digger ends in the middle of another node's
            // signal, or of its own if both are the same.
            other->pickedUp.connect(digger, [digger] { digger->freeNow(); });
            other->pickUp("iron", 1);
            break;
        case 7: digger->watch(other); break;
        case 8: digger->tween().to(other, "size", 5, 0.1).call([digger] { digger->free(); }); break;
        case 9: digger->after(0.05, [digger] { digger->detach(); }); break;
        case 10:
            // A node can't be given to itself or to one of its own descendants, which would close
            // a circle.
            if (digger != other && !other->isAbove(digger)) other->giveTo(digger);
            break;
        case 11: digger->blink(50, "").cancel(); break;
        }
        if (digger->carriedBy) CHECK(digger->carriedBy->strength() == 7);
        program.frame(STEP);
        for (Node* left : program.nodes.outside()) // nodes outside the tree must be freed as well
            if (i % 50 == 0) left->free();
    }
}
