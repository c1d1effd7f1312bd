// Mineral trees: two seeds with the same number, the sound of ripe fruit, and seeds that grow again.
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "systems/audio/Sound.h"
#include "tests/ore/Shaft.h"

TEST_CASE("a seed with the same number as a tree still becomes a tree of its own, on all machines") {
    Shaft mine({"#####.#####", "#.........#", "#.........#", "###########"}, 1);
    // Both seeds carry the number 70. The second between them lets the first tree reach the client
    // before the clash.
    for (int x : {-3, 3})
        Level->map->child<MineralTrees>()->plant(70, "team1", {x, 3}), mine.seconds(1), mine.on(0);
    for (size_t i : {0, 1}) {
        mine.on(i);
        // Two trees on each side: the second seed neither replaced the first tree nor was dropped
        // as a repeat.
        CHECK(Level->map->child<MineralTrees>()->all().size() == 2);
    }
}

TEST_CASE("ripe fruit of a mineral tree is heard on every machine") {
    Shaft mine({"#####.#####", "####...####", "####...####", "####iwi####", "###########", "###########"}, 1);
    mine.set(".monsters.wavebattle", false);
    Level->map->child<MineralTrees>()->plant(70, "team1", {0, 3});
    // The tree has to be grown before waves can ripen its fruit.
    mine.seconds(130);
    bool isHeard[2] = {};
    // Which wave ripens fruit isn't fixed here, so seven are tried. Each machine is asked right
    // after the wave begins, and one sound in any of them is enough.
    for (int wave = 1; wave < 8; ++wave) {
        mine.cycle(wave);
        for (size_t i : {0, 1}) {
            mine.on(i);
            auto tree = Level->map->child<MineralTrees>()->treeOf(70);
            isHeard[i] |= tree->child<Sound>("RipeSound")->shouldPlay;
        }
        mine.seconds(3);
    }
    CHECK(isHeard[0]);
    CHECK(isHeard[1]);
}

TEST_CASE("the seed of a tree that was dug out grows again, even among loose ore") {
    // Four fixed seeds give different falls of ore that can be repeated; CAPTURE names the one
    // that failed.
    for (uint64_t luck : {1, 2, 3, 4}) {
        CAPTURE(luck);
        Shaft mine(
            {"#####.#####", "####...####", "####...####", "#####i#####", "###########", "###########"});
        Program::current->random.setSeed(luck); // decides how much ore falls, and where
        mine.set(".monsters.wavebattle", false);
        auto trees = Level->map->child<MineralTrees>();
        trees->plant(70, "team1", {0, 3});
        mine.seconds(100);
        // Digs again and again until the tile under the tree is gone, since one blow may not be
        // enough. The host is selected again after each pair of steps.
        for (mine.on(0); Level->map->getTile({0, 3}); mine.steps(2), mine.on(0)) Shaft::dig({0, 3});
        mine.seconds(60); // the seed grows after 30 seconds
        mine.on(0);
        // Exactly one tree: the old one is gone, and its seed has grown into a new one.
        CHECK(trees->all().size() == 1);
    }
}
