// Mineral trees: their fruit depends on the ore that their roots have reached.
#include "content/drop/seed/Seed.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "tests/ore/Shaft.h"

namespace {
constexpr int TREE = 65535; // the highest number that a seed may have

// A Shaft whose map holds one mineral tree from the start. Calls such as trees() read Level, which
// belongs to the machine chosen last with on(), so a test has to choose the machine before it
// looks at the tree.
struct Orchard : Shaft {
    explicit Orchard(const std::vector<std::string>& rows, int clients = 0) : Shaft(rows, clients) {
        set(".monsters.wavebattle", false);
        // The planted row is the third from the bottom, counted from 0: seven rows give y = 4 and
        // six give y = 3. In both maps below that is the row right under the open shaft, so a new
        // map needs exactly two rows after it.
        trees()->plant(TREE, "team1", {0, int(rows.size()) - 3});
        steps(3);
        on(0);
    }
    static MineralTrees* trees() { return Level->map->child<MineralTrees>(); }
    static MineralTree* tree() { return trees()->treeOf(TREE); }
    // Switches to machine 0 and leaves it chosen, which the tests rely on when they read the tree
    // straight after this call.
    size_t ripe() {
        return on(0), size_t(std::ranges::count_if(tree()->record.fruits, &TreeRecord::Fruit::isRipe));
    }
    // The wave number carries on from call to call: waves(8) and then waves(1) run waves 1 to 8
    // and then wave 9.
    void waves(int count) {
        while (count-- > 0) cycle(++wave);
        seconds(21); // until the stem has grown as well
        on(0);
    }
    int wave = 0;
};
} // namespace

TEST_CASE("a mineral tree bears one lump of iron, and grows and bears more with each seam it reaches") {
    struct Case {
        std::string seams;
        int stage;
        size_t fruits;
    };
    for (auto& [seams, stage, fruits] :
         {Case{"###########", 5, 1}, {"####i#i####", 10, 2}, {"####iwi####", 15, 3}}) {
        CAPTURE(seams);
        Orchard mine({"#####.#####", "####...####", "####...####", "####...####", "###########", seams,
                      "###########"});
        mine.waves(8), mine.waves(1), mine.seconds(100), mine.waves(3);
        REQUIRE(Orchard::tree());
        // Twelve waves have passed by now. Up to eight more are granted, and the loop stops as
        // soon as the fruits are there.
        for (int more = 8; more > 0 && Orchard::tree()->record.fruits.size() < fruits; --more) mine.waves(1);
        CHECK(Orchard::tree()->record.stage == stage);
        CHECK(Orchard::tree()->record.fruits.size() == fruits);
        if (fruits == 1) CHECK(Orchard::tree()->record.fruits[0].type == "iron");
    }
}

TEST_CASE("a mineral tree's fruit goes to one player, and its seed grows again when it is dug out") {
    Orchard mine({"#####.#####", "####...####", "####...####", "####iwi####", "###########", "###########"},
                 1);
    mine.seconds(130);
    for (int i = 0; i < 30 && mine.ripe() == 0; ++i) mine.waves(1);
    REQUIRE(mine.ripe() > 0);
    auto& fruits = Orchard::tree()->record.fruits;
    size_t index = size_t(std::ranges::find_if(fruits, &TreeRecord::Fruit::isRipe) - fruits.begin());
    std::string type = fruits[index].type;
    // Clears the ground, so that the count of loose drops further down finds nothing but the
    // picked fruit.
    for (auto drop : Shaft::loose()) Level->drops->networkFreeDrop(drop->UID);
    mine.steps(10);
    // Both players reach for the same fruit with no step in between, so neither machine can know
    // of the other's attempt yet. The fruit must go to player 0 on both machines, and must not
    // appear twice.
    for (size_t i : {0, 1})
        mine.on(i), Orchard::trees()->use(Crew::tarrow(i), MineralTrees::whatOf(TREE, index));
    mine.steps(10);
    for (size_t i : {0, 1}) {
        mine.on(i);
        CHECK_FALSE(Orchard::tree()->record.fruits[index].isRipe());
        REQUIRE(Shaft::loose(type).size() == 1);
        CHECK(Shaft::loose(type)[0]->isCarriedBy(Crew::tarrow(0)));
        CHECK(Orchard::tree()->record.roots == (mine.on(0), Orchard::tree()->record.roots));
    }
    for (int i = 0; i < 30 && mine.ripe() == 0; ++i) mine.waves(1);
    // Counted before the tree falls, because the record is gone afterwards. With 2 ripe fruits, at
    // least 3 loose drops must lie there: the fruits and the seed.
    size_t ripe = mine.ripe();
    REQUIRE(ripe > 0);
    for (auto drop : Shaft::loose()) Level->drops->networkFreeDrop(drop->UID);
    mine.steps(10);
    mine.on(0);
    Vec2i foot = Orchard::tree()->record.roots[0];
    Level->map->getTile(foot)->emitDestroyed("team1");
    mine.steps(20);
    for (size_t i : {0, 1}) {
        mine.on(i);
        CHECK(Shaft::loose().size() > ripe); // the ripe ore and the seed fall down
        CHECK(Orchard::trees()->all().empty());
        CHECK(Shaft::loose("seed").size() == 1);
    }
    // Nobody touches the seed in this time; it has to take root by itself and still belong to the
    // same team.
    mine.seconds(50);
    mine.on(0);
    REQUIRE(Orchard::trees()->all().size() == 1);
    CHECK(Orchard::trees()->all()[0]->record.teamId == "team1");

    Dict saved = Orchard::trees()->serialize(); // the tree must also come back from a save
    // The new tree's number is read afresh here instead of relying on TREE.
    int uid = Orchard::trees()->all()[0]->record.uid;
    // The tree must be gone before the load, or treeOf() could find the old one and prove nothing.
    Orchard::trees()->all()[0]->freeNow();
    Orchard::trees()->deserialize(saved);
    CHECK(Orchard::trees()->treeOf(uid));
}
