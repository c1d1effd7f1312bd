/*
 * Owns the trees as child nodes and treats their records as the state to save and share. Planting,
 * growth and collapse change a tree or its record first and then call tell(), so that the
 * synchronizer learns of a finished change. Picking goes through one number per fruit, which
 * canUse() and used() split into tree and slot. When keep() reads, it matches the child trees to
 * the records by uid.
 */
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(MineralTrees, c) {}

std::vector<MineralTree*> MineralTrees::all() const {
    std::vector<MineralTree*> trees;
    // The cast skips children that are no trees, such as the synchronizer. A dying tree no longer
    // counts, so its uid is free and its record is not saved.
    for (auto& node : children())
        if (auto tree = as<MineralTree>(node.get()); tree && !tree->isDying()) trees.push_back(tree);
    return trees;
}
MineralTree* MineralTrees::treeOf(int uid) const {
    auto trees = all();
    auto found = std::ranges::find(trees, uid, [](MineralTree* tree) { return int(tree->record.uid); });
    return found == trees.end() ? nullptr : *found;
}

// ---- planting and removing trees, on the host ----

void MineralTrees::plant(int uid, const std::string& teamId, Vec2i cell) {
    while (treeOf(uid)) uid = (uid + 1) % UIDS;
    // The uid is free by now. A taken 65535 goes on at 0, so the number still fits the record's
    // uint16_t.
    place({.uid = uint16_t(uid), .teamId = teamId, .roots = {cell}});
    tell();
}
// The record is set before the tree is added, so treeOf() finds it by the right uid at once. It
// leaves tell() to plant(), because keep() also places trees while it reads.
void MineralTrees::place(const TreeRecord& record) {
    auto tree = makeScene<MineralTree>("content/gadgets/mineraltree/MineralTree");
    tree->set(record);
    add(tree);
}
void MineralTrees::changed(MineralTree& tree) {
    tree.show();
    tell();
}
void MineralTrees::tell() { child<StateSynchronizer>()->changed(); }

void MineralTrees::collapse(MineralTree& tree) {
    auto& [uid, team, roots, stage, cooldown, fruits] = tree.record;
    // The drops need the tree's position and record, so they are spawned before it falls. Unripe
    // fruits are lost.
    Level->drops->networkSpawn({.type = "seed", .position = tree.toGlobal({0, -8}), .team = team});
    for (size_t i = 0; i < fruits.size(); ++i)
        if (fruits[i].isRipe())
            Level->drops->networkSpawn(
                {.type = fruits[i].type, .position = tree.fruitPlace(i), .team = team});
    tree.fall();
    tell();
}

// ---- fruits ----

bool MineralTrees::canUse(Tarrow*, int what) const {
    // This undoes whatOf: fruit 2 of tree 5 is 17, and 17 / 3 is 5 with a remainder of 2.
    MineralTree* tree = treeOf(what / FRUITS);
    size_t fruit = size_t(what % FRUITS);
    return tree && fruit < tree->record.fruits.size() && tree->record.fruits[fruit].isRipe();
}
void MineralTrees::used(Tarrow* tarrow, int what) {
    MineralTree* tree = treeOf(what / FRUITS);
    size_t fruit = size_t(what % FRUITS);
    if (!tree || fruit >= tree->record.fruits.size()) return;
    // The type must be read before pick() empties the slot.
    Level->drops->handOut(tree->record.fruits[fruit].type, tree->fruitPlace(fruit), tarrow);
    tree->child<Sound>("PickSound")->startSound();
    tree->pick(fruit);
}

// ---- saves and peers ----

void MineralTrees::keep(SaveRecord& save) {
    std::vector<TreeRecord> records;
    for (MineralTree* tree : all()) records.push_back(tree->record);
    save.as("generic", 100)("trees", records);
    if (!save.isReading()) return;
    // A tree needs the tile below it as its first root. A fourth fruit would take a number of the
    // next tree: 5 * 3 + 3 is also fruit 0 of tree 6.
    std::erase_if(records,
                  [](auto& record) { return record.roots.empty() || record.fruits.size() > FRUITS; });
    // Trees without a record go; those that stay keep their node and just take over the new
    // record.
    for (MineralTree* tree : all())
        if (std::ranges::find(records, tree->record.uid, &TreeRecord::uid) == records.end()) tree->fall();
    for (auto& record : records)
        if (MineralTree* tree = treeOf(record.uid))
            tree->set(record);
        else
            place(record);
}
