/*
 * Checks the property store behind `Data` and the records it reads from the data files. Each test
 * builds a `Store`, a game with its own small files, and then works through the global `Data`. A
 * write calls the listeners at once, inside `apply`, while `unlisten` waits for the end of the
 * step, so tests run `steps` before they look at its effect. Tests that cause errors on purpose
 * fetch them with `takeErrors`.
 */
#include "systems/data/Data.h"
#include "engine/core/TextForm.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "tests/Game.h"

namespace {
// A game whose data folder holds the given texts; those left out are empty files. The files are
// handed to the base class, as they have to exist before `makeServices` runs in the body.
struct Store : Game {
    Store(std::string properties = "", std::string upgrades = "", std::string assignments = "")
        : Game(1, projectWith("data", {{"properties.yaml", properties},
                                       {"upgrades.yaml", upgrades},
                                       {"assignments.yaml", assignments}})) {
        makeServices(*this);
    }
};

// Notes each write it hears as "key old new" and then calls `react`, so a test can write or stop
// listening in the middle of a notification. The note is made first, so the lines of a nested
// write follow the line of the write that caused it.
struct Ear : Node, PropertyListener {
    NODE(Ear, Node)
public:
    std::vector<std::string> heard;
    // Starts as a function that does nothing, because calling an empty `std::function` throws.
    std::function<void()> react = [] {};
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override {
        heard.push_back(key + " " + toPlain(oldValue) + " " + toPlain(newValue));
        react();
    }
};
REGISTER(Ear, c) {}

// The target for `Data->follow`, which passes the bound label first, then the new value and the
// one before. A "!" shows that the value before wasn't zero.
struct Gauge : Node {
    NODE(Gauge, Node)
public:
    std::string shown;
    int calls = 0;
    void show(const std::string& label, int value, double before) {
        shown = label + std::to_string(value) + (before ? "!" : "");
        ++calls;
    }
};
REGISTER(Gauge, c) {}
using Lines = std::vector<std::string>;
} // namespace

TEST_CASE("a property is found in upper or lower case, and a missing one is logged and gives -1") {
    Store game;
    Data->apply("Team1.Kolv.Health", 100);
    // The two arguments are joined to one key, so the second one brings its own dot.
    CHECK(Data->whole("team1", ".kolv.HEALTH") == 100);
    CHECK(Data->changeByInt("team1.kolv.health", -30) == Value(70));
    CHECK(Data->of("team1.kolv.shield") == Value(-1));
    CHECK(game.takeErrors() == Lines{"Tried to access unknown data team1.kolv.shield Data: "});
    CHECK(Data->ofOr("team1", ".kolv.shield", 5) == Value(5));
}

TEST_CASE("listeners hear every write to their property, also one made by another listener") {
    Store game;
    auto first = game.root()->add(make<Ear>()), second = game.root()->add(make<Ear>());
    Data->apply("a", 1);
    // With `true` the listener is told the present value at once, as a change from null. "absent"
    // has no value, so nothing is reported for it. `second` doesn't ask for this and starts
    // silent.
    Data->listen(first, "A", true);
    Data->listen(first, "absent", true);
    Data->listen(second, "a");
    CHECK(first->heard == Lines{"a null 1"});

    // Lets `first` react only once. Its own write calls it again, and without this flag it would
    // write without end.
    bool reacted = false;
    // `unlisten` only takes effect at the end of the step, so this listener still hears its own write
    first->react = [&] {
        if (std::exchange(reacted, true)) return;
        Data->unlisten(first, "a");
        Data->apply("a", 3);
    };
    // `first` hears 1 to 2 and writes 3 before `second` has been called. So `second` hears 2 to 3
    // and then 1 to 2: the last value a listener hears may be older than the stored one.
    Data->apply("a", 2);
    CHECK(first->heard == Lines{"a null 1", "a 1 2", "a 2 3"});
    // the write by the first listener reaches the second one before the write that caused it
    CHECK(second->heard == Lines{"a 2 3", "a 1 2"});
    // After the step `first` is gone from the list and stays at three lines. `second` gets its
    // third line, although 3 is written over 3: a write counts even if it changes nothing.
    game.steps(1);
    Data->apply("a", 3);
    CHECK(first->heard.size() == 3);
    CHECK(second->heard.size() == 3);

    // A node that moves to another parent hears each write once. A node that is gone hears none.
    Data->listen(second, "b");
    // Gives the node work for later just as it leaves the tree, so it moves while something is
    // still waiting.
    second->leaving.connect(second, [&] { second->later([&] {}); });
    second->detach();
    game.root()->add(second);
    Data->listen(second, "b");
    game.steps(1);
    second->heard.clear();
    Data->apply("b", 1);
    CHECK(second->heard == Lines{"b null 1"});
    Data->listen(second, "b");
    Data->unlisten(second, "b"); // removes one of two equal entries
    game.steps(1);
    CHECK(Data->isListening(second, "b"));
    // One write comes right after `free` and one a step later, when the node is gone. Neither may
    // call a dead node.
    second->free();
    Data->apply("b", 2);
    game.steps(1);
    Data->apply("b", 3);
    Data->clearListeners();
}

TEST_CASE("a node that listens twice to a property is reported in debug mode") {
    Store game;
    // Has to be set before the calls of `listen`, as these make the report. The write is still
    // heard only once.
    GameWorld->dataDebug = true;
    auto ear = game.root()->add(make<Ear>());
    for (int i = 0; i < 2; ++i) Data->listen(ear, "a");
    Data->apply("a", 1);
    CHECK(ear->heard.size() == 1);
    CHECK(
        game.takeErrors() ==
        Lines{
            R"(Data.listen: adding listener who is already listening Data: {"listener":"Ear","property":"a"})"});
}

TEST_CASE("a node that follows a property has its value, also after some time outside the tree") {
    Store game;
    auto gauge = game.root()->add(make<Gauge>());
    // Following twice with the same method must not double the calls, as the count of 1 below
    // shows.
    for (int i = 0; i < 2; ++i) Data->follow(gauge, "team1.Ore", &Gauge::show, std::string("ore "));
    CHECK(gauge->calls == 0); // a property that doesn't exist yet isn't reported
    // 2.0 arrives as the whole number 2, as `show` takes an int. There was no value before, which
    // counts as 0, so there is no "!".
    Data->apply("team1.ore", 2.0);
    CHECK(gauge->shown == "ore 2");
    CHECK(gauge->calls == 1);
    // Writing the same value again still calls `show`, now with 2 as the value before, hence the
    // "!".
    Data->apply("team1.ore", Data->of("team1.ore"));
    CHECK(gauge->shown == "ore 2!");

    gauge->detach();
    game.steps(3);
    Data->apply("team1.ore", 3);
    CHECK(gauge->shown == "ore 2!");
    // The gauge missed the write of 3 outside the tree and gets the present value on its return.
    // The value before is then 0, so no "!" appears.
    game.root()->add(gauge);
    CHECK(gauge->shown == "ore 3");
    Data->replaceAll({{"team1.ore", 4}});
    CHECK(gauge->shown == "ore 4");
    gauge->free();
    Data->apply("team1.ore", 5);
    game.steps(1);
    Data->apply("team1.ore", 6);
}

TEST_CASE("a data event is heard only if its name is in lower case, and it is stored nowhere") {
    Store game;
    auto ear = game.root()->add(make<Ear>());
    Data->listen(ear, "Wave.Over");
    Data->event("wave.over", 1, 2);
    // `listen` turns its key into lower case, but `event` takes the name as it is. So the first
    // event is heard and this one finds nobody.
    Data->event("Wave.Over");
    CHECK(ear->heard == Lines{"wave.over 1 2"});
    CHECK(!Data->has("wave.over"));
    ear->free();
    // an event right after the listener's end logs no error
    game.root()->after(0, [] { Data->event("wave.over"); });
    game.steps(1);
    CHECK(game.takeErrors().empty());
}

TEST_CASE("loading saved properties doesn't repair the Kolv again") {
    Store game("map:\n  hardness: 3, 5\n");
    Data->reset();
    CHECK(Data->whole("map.hardness") == 3);
    // The file gives two values: `reset` sets the first one, 3, and this call adds the one at
    // index 1, so 3 + 5 = 8.
    Data->applyAdditionalFromGamedata("map.hardness", 1);
    CHECK(Data->whole("map.hardness") == 8);
    Data->apply("team1.kolv.baserepair", 200);
    Dict saved = Data->serialize();
    auto ear = game.root()->add(make<Ear>());
    Data->listen(ear, "team1.kolv.baserepair");
    Data->listen(ear, "map.hardness");
    Data->deserialize(saved);
    // Loading reports the hardness even though it is still 8, but leaves out the listener of the
    // base repair. The list of changes below names both keys, and taking it empties it.
    CHECK(ear->heard == Lines{"map.hardness 8 8"});
    CHECK(Data->takeChanges() == Lines{"map.hardness", "team1.kolv.baserepair"});
    CHECK(Data->takeChanges().empty());
}

TEST_CASE("each line of a property change is read and applied as it is written") {
    // `before` is the value that a change starts from and `after` the result. "/h" hides a change,
    // while another letter behind the slash is dropped without effect. "[]" gives a list with one
    // empty text, not an empty list, and "null" is a plain text. A null start counts as 0 here, so
    // += 2 gives 2.
    struct {
        const char* line;
        Value before, after;
        bool hidden;
    } cases[] = {
        {"a.b-=5", 10, 5, false},
        {"a.b*=1.5", 4, 6.0, false},
        {"a.b=[1, 2]", 0, List{1, 2}, false},
        {"a.b=[]", 0, List{""}, false},
        {"a.b+=3/h", 1, 4, true},
        {"a.b=3/x", 1, 3, false},
        {"a.b=null", 1, "null", false},
        {" A.B =iron", 1, "iron", false},
        {"a.b+=2", {}, 2, false},
    };
    Store game;
    for (auto& test : cases) {
        PropertyChange change(test.line);
        CHECK_MESSAGE(change.getChangedValue(test.before) == test.after, test.line);
        CHECK(change.hidden == test.hidden);
        CHECK(change.key == "a.b");
    }
    // `instanced` puts the team in front of the key, while `keyClass` keeps the class without the
    // team.
    PropertyChange owned = PropertyChange("kolv.health+=5").instanced("team2");
    CHECK(owned.key == "team2.kolv.health");
    CHECK(owned.keyClass == "kolv");
    Data->apply("kolv.health", 20);
    Data->applyPropertyChange(owned); // a team without a value of its own starts from the common one
    CHECK(Data->whole("team2.kolv.health") == 25);
    CHECK(PropertyChange::fromDict(owned.toDict()).key == owned.key);

    // The change for team2 went into a value of its own and left the shared one at 20, so this
    // makes it 25.
    PropertyChange("kolv.health+=5").apply("team1"); // a property that all teams share stays shared
    CHECK(Data->whole("kolv.health") == 25);
    CHECK(!Data->has("team1.kolv.health"));
    PropertyChange("kolv.heat-=5").apply("team1"); // a missing value counts as -1, and is logged
    // -1 - 5 = -6, stored under the team's own key.
    CHECK(Data->whole("team1.kolv.heat") == -6);
    CHECK(game.takeErrors().size() == 1);

    // Blanks around the comparison are allowed. With a team, its own value counts: 25 isn't <= 24.
    // A missing property or a text without a comparison isn't fulfilled.
    CHECK(PropertyCheck("kolv.health>=20").fulfilled());
    CHECK(PropertyCheck("kolv.health <= 24").fulfilled("team2") == false);
    CHECK(!PropertyCheck("kolv.shield==1").fulfilled());
    CHECK(!PropertyCheck("nothing").fulfilled());
}

TEST_CASE("the upgrades file gives each upgrade its tier, root, locks and costs, and drops broken ones") {
    // The text holds what the reader has to cope with: comments behind values and on lines of
    // their own, comments inside a list, a block that follows another without a blank line
    // (`suitspeed`), and a last block without a blank line behind it (`unfinished`), which is
    // dropped.
    Store game("", R"(laser:
  type: weapon
  scenes:
    kolv: content/weapons/laser/Laser

suit:
  type: gadget
  takeslots: [tarrowsuit]
  addslots: [suitplace]
  scenes:
    tarrowsuit: content/gadgets/Suit

strength1: # the first
  predecessors: [laser] # behind a list
  limit: [primaryweapon, OTHER]
# a line of its own
  cost: iron=4, water=1
  propertychanges:
    # indented
    - laser.dps+=10   # behind a change
    - laser.stun+=5/h

strength2:
  predecessors: [strength1, nobody]
  locks: [late]

late:
  predecessors: [strength2]

late2:
  predecessors: [late]
suitspeed:
  predecessors: [suit]

lost1:
  predecessors: [nobody]

lost2:
  predecessors: [lost1]

mending:
  type: reward
  cost: 7

unfinished:
  predecessors: [laser])");
    // Tiers count the steps from the root. By that `strength2` would be 2 and `late` 3, but
    // `strength2` also locks `late` and ends at 3 as well. `late2` follows `late` with 4.
    struct {
        const char *id, *root;
        int tier;
    } cases[] = {{"laser", "", 0},     {"strength1", "laser", 1}, {"strength2", "laser", 3},
                 {"late", "laser", 3}, {"late2", "laser", 4},     {"suitspeed", "suit", 1}};
    for (auto& test : cases) {
        auto record = Data->find(Data->upgrades, test.id);
        REQUIRE_MESSAGE(record, test.id);
        CHECK_MESSAGE(record->tier == test.tier, test.id);
        CHECK_MESSAGE(record->root == test.root, test.id);
    }
    auto strength = Data->find(Data->upgrades, "strength1");
    CHECK(strength->limit == Ids{"primaryweapon", "other"});
    CHECK(*strength->costOf("iron") == 4);
    CHECK(strength->propertychanges.size() == 2);
    CHECK(strength->propertychanges[1].hidden);
    // The unknown name is taken out and the record stays, as one known predecessor is left.
    // `lost1` has none left and is dropped, and `lost2` goes with it.
    CHECK(Data->find(Data->upgrades, "strength2")->predecessors == Ids{"strength1"});
    CHECK(Data->find(Data->upgrades, "suitspeed")->followstarrowgadget);
    CHECK(Data->find(Data->upgrades, "laser") == Data->find(Data->gadgets, "laser"));
    // A cost without a material is read as badges.
    CHECK(Data->find(Data->rewards, "mending")->badges == 7);
    CHECK(Data->tarrowSupplementSlots == Ids{"suitplace"});
    for (auto id : {"lost1", "lost2", "unfinished"}) CHECK_MESSAGE(!Data->find(Data->upgrades, id), id);
    CHECK(Upgrade::fromDict(strength->toDict()).toDict() == strength->toDict());
}

TEST_CASE("an assignment's goal is only checked if its type stands before its value") {
    // Fields take effect in the order of their lines. In `maze` the type is known when the value
    // comes, so the value becomes a check with the key team1.iron. In `late` the value comes first
    // and is kept as text.
    Store game("", "", R"(maze:
  tier: 2
  worldmodifiers: walls,, dark
  goaltype: property
  goalvalue: team1.iron>=5
  propertychanges:
    - kolv.health=50
  worldid: World2

late:
  goalvalue: iron>=5
  goaltype: property

)");
    auto maze = Data->find(Data->assignments, "maze"), late = Data->find(Data->assignments, "late");
    CHECK(maze->tier == 2);
    // The empty piece between the two commas is left out, and blanks are cut off.
    CHECK(maze->worldModifiers == Ids{"walls", "dark"});
    CHECK(maze->goalCheck.propertyKey == "team1.iron");
    CHECK(maze->propertyChanges.size() == 1);
    CHECK(maze->worldId == "World2");
    CHECK(late->goalvalue == "iron>=5");
}

TEST_CASE("a property written to itself stays as it is") {
    Store store;
    // `of` may give the stored value itself, so `apply` must not destroy it before reading it. A
    // long text lives outside the string object, where such a mistake would show.
    std::string words = "words that are too long for the string itself";
    Data->apply("a.text", words);
    Data->apply("a.text", Data->of("a.text"));
    CHECK(Data->text("a.text") == words);
    Data->apply("a.list", List{1, 2, 3});
    Data->apply("a.list", Data->of("a.list"));
    CHECK(Data->of("a.list").list().size() == 3);
}
